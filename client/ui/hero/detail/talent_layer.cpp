/*
 * Fills the talent page for one hero and starts the two things a player can do there: raise the
 * talent's level and open the window that refines its bonus. RefreshInfo looks up the talent,
 * keeps the hero and redraws the page from top to bottom, with one "awake" flag worked out once
 * and passed to the parts that need it. The taps fetch the hero again through Hero() when they
 * happen. Raising runs through a check, then Spend, and only the callback given to Spend sends the
 * request, so nothing on the page changes here until RefreshInfo is called again.
 */
#include "client/ui/hero/detail/talent_layer.h"

#include "client/data/talent_table.h"
#include "client/systems/hero_client.h"
#include "client/ui/framework/held_tip.h"
#include "client/ui/framework/spending.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/skill_info.h"
#include "client/ui/hero/detail/talent_texts.h"
#include "client/ui/hero/detail/talent_up_data_layer.h"
#include "client/ui/kit/text_tools.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/item/item_system.h"
#include "common/world/game_host.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // Numbers repeat across panels, for example 26 for the talent panel and for the lock inside
    // it. Widgets in a panel are therefore addressed by a path such as {kTalentPanel, kLock},
    // never by their own tag alone.
    kTalentPanel = 26, kName = 5, kPicture = 25, kLock = 26, kTypePicture = 9, kTypeName = 10,
    kBonusPanel = 28, kBonus = 29, kRefine = 30,
    kSkillPanel = 12, kAsleep = 28, kIcon = 15, kSkillName = 19, kLevel = 20, kItem = 21, kItemCount = 22, kNeeds = 23,
    kRaise = 18, kStatus = 24,
};
// clang-format on

constexpr Color kAsleepTint{125, 125, 125};

// All three must hold: the colour reaches the configured minimum, the hero has the talent skill,
// and it has a master. A hero without a master thus counts as asleep on this page even when its
// skill exists.
bool IsOpenTalentSkill(const CGameNpc& hero) {
    return hero.GetColor() >= CGsCfg::talentOpenColor && hero.Skills().GetTalentSkill() && hero.GetMaster();
}

// The pieces that the hero's next talent level needs, or nothing when there is none.
std::optional<int64_t> PriceOfNextLevel(const CGameUser& user, uint32_t npcId) {
    // The hero is searched by id on each call, because this also runs later from a callback. If
    // the hero is gone or there is no item for its level, itemId stays 0 and the result is empty,
    // which differs from a price of 0.
    const CGameNpc* hero = user.GetHeroes().FindHeroByIndex(npcId);
    uint32_t itemId = 0;
    int count = 0;
    if (hero) CSkillContainer::GetTalentItem(npcId, static_cast<uint8_t>(GetTalentLevel(*hero)), itemId, count);
    return itemId != 0 ? std::optional<int64_t>(count) : std::nullopt;
}

}  // namespace

bool CGameTalentLayer::init() {
    if (!LoadPage("res/HeroSkill_magic.ExportJson")) return false;
    // Taken once, before any refresh moves the panel. UpdataMiddle always starts from this value,
    // so repeated refreshes don't add up their shifts.
    m_talentY = Get(kTalentPanel).Position().y;
    OnTap({kBonusPanel, kRefine}, [this] { OpenRefining(); });
    OnTap({kSkillPanel, kRaise}, [this] { RaiseTalent(); });
    ShowTipOnHold(Get({kSkillPanel, kIcon}), [this]() -> Ref<Node> {
        // Asked when the icon is held, not when the page is built, so the tip belongs to the hero
        // shown at that moment.
        CGameNpc* hero = Hero();
        return hero ? CGameSkillInfo::Of(hero, CSkillContainer::GetTalentID(hero->GetNpcId())) : nullptr;
    });
    return HasAllWidgets();
}

// The talent is looked up before the hero is kept or anything is drawn. On false, the page and its
// taps still belong to the previous hero.
bool CGameTalentLayer::RefreshInfo(CGameNpc& hero) {
    const STalentData* talent = ResFindTalentData(CSkillContainer::GetTalentID(hero.GetNpcId()));
    if (!talent) return false;
    KeepHero(hero);
    const bool isAwake = IsOpenTalentSkill(hero);
    ShowTalent(hero, *talent);
    UpdataMiddle(hero, isAwake);
    UpdataDown(hero, *talent, isAwake);
    return true;
}

void CGameTalentLayer::ShowTalent(const CGameNpc& hero, const STalentData& talent) {
    SetText({kTalentPanel, kName}, talent.name);
    Get<ImageView>({kTalentPanel, kPicture}).SetFrame(talent.image);
    // The lock depends on the skill alone, not on isAwake: another player's hero that has the
    // skill is shown without a lock.
    Show({kTalentPanel, kLock}, !hero.Skills().GetTalentSkill());
    Get<ImageView>({kTalentPanel, kTypePicture}).SetFrame(talent.typeImage);
    SetText({kTalentPanel, kTypeName}, talent.typeText);
}

void CGameTalentLayer::UpdataMiddle(const CGameNpc& hero, bool isAwake) {
    Show(kBonusPanel, isAwake);
    // With the bonus hidden, the talent moves down by half the height of that panel. If it
    // normally stands at 300 and the bonus is 80 high, it goes to 260, and returns to 300 once
    // awake.
    Get(kTalentPanel).SetY(m_talentY - (isAwake ? 0 : Get(kBonusPanel).Height() / 2));
    SetText({kBonusPanel, kBonus}, GetTalentBonusText(hero.talent.type, hero.talent.value));
    Show({kBonusPanel, kRefine}, GetTalentLevel(hero) >= CGsCfg::OpenTalentLv);
}

void CGameTalentLayer::UpdataDown(const CGameNpc& hero, const STalentData& talent, bool isAwake) {
    // Narrower than the grey tint on the next line: a hero that has the skill but isn't awake
    // here, such as one without a master, gets the grey icon without this label.
    Show({kSkillPanel, kAsleep}, !isAwake && !hero.Skills().GetTalentSkill());
    Get({kSkillPanel, kIcon}).SetColor(isAwake ? kWhite : kAsleepTint);
    SetText({kSkillPanel, kLevel}, LevelText(GetTalentLevel(hero)));
    if (const CSkillClass* skill = SkillSystem_Shared()->GetSkillClass(talent.skillId)) {
        Get<ImageView>({kSkillPanel, kIcon}).SetFrame(skill->icon);
        SetText({kSkillPanel, kSkillName}, skill->name);
    }
    ShowNextLevel(hero, isAwake);
}

// Shows the price of the next level, the reason why it can't be bought yet, and the button. The
// item decides whether there is a next level to pay for; the hero's own level decides whether the
// button works.
void CGameTalentLayer::ShowNextLevel(const CGameNpc& hero, bool isAwake) {
    const int level = GetTalentLevel(hero);
    uint32_t itemId = 0;
    int count = 0;
    CSkillContainer::GetTalentItem(hero.GetNpcId(), static_cast<uint8_t>(level), itemId, count);
    const CItemBaseClass* item = ItemSystem_Shared()->GetItemBaseClass(itemId);
    const bool canGrow = hero.GetMaster() || !hero.Skills().GetTalentSkill();  // a stranger's is not raised here
    for (const int part : {kNeeds, kItem, kItemCount}) Show({kSkillPanel, part}, item && canGrow);
    Show({kSkillPanel, kStatus}, canGrow);
    if (item) Get<ImageView>({kSkillPanel, kItem}).SetFrame(item->icon);
    SetText({kSkillPanel, kItemCount}, FormatText("x%d", count));

    int neededLevel = 0;
    // neededLevel is filled only when the hero is awake, since the check is skipped otherwise. The
    // status below uses it only in a branch that an asleep hero can't reach.
    const bool isAllowed = isAwake && CSkillContainer::CheckTalentLv(hero.GetLevel(), level, &neededLevel);
    std::string status;
    // The first obstacle wins: asleep, then no item for a further level, then a hero level that is
    // too low. If none applies the text is empty, which also clears the one from the previous
    // refresh.
    if (!isAwake) {
        status = LanStringFind("TALENT_SKILL_OPEN");
    } else if (!item) {
        status = LanStringFind("TALENT_ERROR_ITEM");
    } else if (!isAllowed) {
        status = FormatText(LanStringFind("TALENT_SKILL_NEED_LV"), neededLevel);
    }
    SetText({kSkillPanel, kStatus}, status);
    Widget& raise = Get({kSkillPanel, kRaise});
    raise.SetVisible(hero.GetMaster());
    // Too few pieces don't disable the button. That is found out by the check in RaiseTalent,
    // which then shows the error.
    raise.SetEnabled(isAllowed);
    raise.SetBright(isAllowed);
}

void CGameTalentLayer::RaiseTalent() {
    CGameNpc* hero = Hero();
    if (!hero || !GetUser() || !HeroSystem()) return;
    // An error is any value other than zero, so kTalentOk passes on to the spending.
    if (const ETalentError error = HeroSystem()->CheckTalent(GetUser(), hero)) return ShowTalentError(error, *hero);

    // The callbacks hold the id, not the pointer, because they may run after the hero's object is
    // gone. Both look up what they need again.
    const uint32_t npcId = hero->GetNpcId();
    const auto priceNow = [npcId](const CGameUser& user) { return PriceOfNextLevel(user, npcId); };
    const auto send = [npcId] {
        if (HeroSystem()) HeroSystem()->SendTalentLvUp(npcId);
    };
    Spend(Windows(), {{ECoin::kOther, PriceOfNextLevel(*GetUser(), npcId).value_or(0)}, priceNow, send});
}

void CGameTalentLayer::OpenRefining() {
    CGameBaseLayer* window = FindWindow(kFuncHero);
    CGameNpc* hero = Hero();
    // The tag marks the refining window, so a second tap while it is open adds no other one.
    if (!window || !hero || window->Child(CGameTalentUpDataLayer::kTag)) return;
    constexpr int kAbovePages = 10;
    // It is put on the surrounding window instead of this page, and above the pages. The hero is
    // loaded only after it has been added.
    auto* refining = window->Add(create<CGameTalentUpDataLayer>(), kAbovePages, CGameTalentUpDataLayer::kTag);
    if (refining) refining->OverLoad(*hero);
}
