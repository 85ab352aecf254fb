/*
 * Runs the window in which a talent's type or value is drawn anew for diamonds. OverLoad remembers
 * the hero's id and shows the present bonus with its limit. Both buttons lead to Draw, which
 * checks the request, works out the price and leaves payment and sending to Spend. It doesn't
 * change the hero itself; new values appear when OverLoad is called again.
 */
#include "client/ui/hero/detail/talent_up_data_layer.h"

#include "client/systems/hero_client.h"
#include "client/ui/framework/spending.h"
#include "client/ui/hero/detail/talent_texts.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

namespace {

// clang-format off
enum WidgetTag {
    kClose = 24,
    kType = 11, kValue = 12, kHighest = 25,
    kNewType = 14, kTypePrice = 20, kNewValue = 16, kValuePrice = 23,
};
// clang-format on

std::optional<int64_t> PriceOf(ETalentRefresh mode, const CGameUser& user, uint32_t npcId) {
    // Another type has a fixed price whatever the hero's value is. Another value costs something
    // only while the best hasn't been reached; after that the empty result means that there is
    // nothing to buy.
    if (mode == kRefreshTalentType) return CGsCfg::UpTalentTypeNeed;
    const CGameNpc* hero = user.GetHeroes().FindHeroByIndex(npcId);
    const bool canRise = hero && !CGameSystemHero::HasBestTalentValue(*hero);
    return canRise ? std::optional<int64_t>(CGsCfg::UpTalentValueNeed) : std::nullopt;
}

}  // namespace

bool CGameTalentUpDataLayer::init() {
    LoadPlist({"res/plist/magic.plist"});
    if (!LoadLayout("res/magic_Succinct.ExportJson")) return false;
    // Both prices come from the configuration and don't depend on the hero, so they are written
    // once here and not in OverLoad.
    SetText(kTypePrice, std::to_string(CGsCfg::UpTalentTypeNeed));
    SetText(kValuePrice, std::to_string(CGsCfg::UpTalentValueNeed));
    OnTap(kNewType, [this] { Draw(kRefreshTalentType); });
    OnTap(kNewValue, [this] { Draw(kRefreshTalentValue); });
    OnTap(kClose, [this] { CloseSoon(); }, {1.1f});
    return HasAllWidgets();
}

bool CGameTalentUpDataLayer::OverLoad(const CGameNpc& hero) {
    m_npcId = hero.GetNpcId();
    if (hero.talent.type == 0) return false;
    SetText(kType, GetTalentTypeName(hero.talent.type));
    SetText(kValue, FormatText("+%d", hero.talent.value));
    // The limit depends on the talent's level and its type, so it has to be shown again after
    // either changes.
    Format(kHighest, CSkillContainer::GetMaxTalentAttribute(GetTalentLevel(hero), hero.talent.type));
    Allow(kNewValue, !CGameSystemHero::HasBestTalentValue(hero));
    return true;
}

void CGameTalentUpDataLayer::Draw(ETalentRefresh mode) {
    // The window keeps an id and searches the hero at each tap, so a hero that has gone meanwhile
    // ends the tap quietly.
    CGameNpc* hero = GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(m_npcId) : nullptr;
    if (!hero || !HeroSystem()) return;
    if (const ETalentError error = HeroSystem()->CheckRefresh(GetUser(), hero, mode)) {
        return ShowTalentError(error, *hero);
    }
    const std::optional<int64_t> price = PriceOf(mode, *GetUser(), m_npcId);
    if (!price) return;
    // The id and the mode are copied, so neither callback depends on this window still existing
    // when it runs.
    const auto priceNow = [npcId = m_npcId, mode](const CGameUser& user) { return PriceOf(mode, user, npcId); };
    const auto send = [npcId = m_npcId, mode] {
        if (HeroSystem()) HeroSystem()->SendTalentRefresh(npcId, mode);
    };
    Spend(this, {{ECoin::kDiamonds, *price}, priceNow, send});
}
