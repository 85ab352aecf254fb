/*
 * Fills a window with the places that yield one hero's souls, and keeps a fully raised copy of
 * that hero to show on request. ShowHeroSource opens the window and closes it again when setHero
 * refuses the id. The panel is built from the soul id of the hero's call entry, and its button
 * hands the preview to ShowOtherHero. A bookmark holds just the npc id, so going back runs setHero
 * again.
 */
#include "client/ui/hero/roster/hero_source.h"

#include "client/systems/hero_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/role_layer.h"
#include "client/ui/item/detail/source_panel.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/resources.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

const RegisterWindow<CGameHeroSource> window(kFuncHeroSource);

CGameNpc* MakePreview(uint32_t npcId) {
    CGameNpc* hero = HeroSystem()->CreateNpc(npcId);
    if (!hero) return nullptr;
    hero->data.level = GetRoleMaxLevel();
    hero->data.colorLevel = CGsCfg::maxcolorlevel;
    hero->CheckSkills();
    hero->Skills().addAllSkillMaxLevel();
    // Comes last, so that what it works out rests on the level, colour and skills set above.
    hero->data.Recompute();
    return hero;
}

}  // namespace

void ShowHeroSource(uint32_t npcId) {
    auto* source = OpenWindow<CGameHeroSource>(kFuncHeroSource);
    if (source && !source->setHero(npcId)) source->CloseUI();
}

bool CGameHeroSource::init() {
    CloseUnlessFilled();
    return true;
}

bool CGameHeroSource::setHero(uint32_t npcId) {
    if (npcId == m_npcId) return true;
    const SCallHero* call = HeroSystem() ? HeroSystem()->FindCallHero(npcId) : nullptr;
    // The lookup comes before the old panel goes, so a refused id leaves the present hero in
    // place.
    if (!call) return false;
    if (m_panel) m_panel->Remove();
    m_npcId = npcId;
    m_preview.Reset(MakePreview(npcId));
    m_panel = Add(CGameSource::Create(
                      call->soulId, [this] { openNpcPro(); }, "UI_LOOK_PRO"),
                  At(Middle()));
    if (!m_panel) return false;

    const Placement corner = At(m_panel->Width() - 14, m_panel->Height() - 14).Z(100);
    SetReturn(&m_panel->Put<Sprite>(corner, "button_23.png"));
    return true;
}

void CGameHeroSource::OnPlayerChanged() {
    if (m_panel) m_panel->ShowSouls();
}

std::function<bool(CGameBaseLayer&)> CGameHeroSource::Bookmark() const {
    return [npcId = m_npcId](CGameBaseLayer& opened) { return dynamic_cast<CGameHeroSource&>(opened).setHero(npcId); };
}

void CGameHeroSource::openNpcPro() {
    // Empty when the hero couldn't be created; the tap then does nothing.
    if (CGameNpc* hero = m_preview.Get()) ShowOtherHero(*hero);
}
