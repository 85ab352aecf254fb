/*
 * Shows one hero in a window made of an equipment panel and three pages, of which at most one is
 * out beside it. LoadUI builds the parts once, and every later change of hero goes through Show,
 * which hands the hero to the panel and to the pages. SetRoleInfo slides the pages, and m_slides
 * and m_maySwitch keep taps from disturbing a movement or an action. The hero is stored as a
 * roster place or an object id and looked up for each use, so deferred calls never hold a stale
 * pointer.
 */
#include "client/ui/hero/detail/role_layer.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/systems/hero_client.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/ui_constants.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/lv_up_layer.h"
#include "client/ui/hero/detail/property_layer.h"
#include "client/ui/hero/detail/skill_layer.h"
#include "client/ui/hero/detail/talent_layer.h"
#include "client/ui/hero/equip/equip_layer.h"
#include "client/ui/hero/roster/hero_data.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/reward_popup.h"
#include "common/data/npc_table.h"
#include "common/expr/interface_state.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

constexpr int kEquipmentZ = 100;
constexpr int kArrowZ = 201;
// SetRoleInfo clears m_slides after this time, so it has to match the duration of the movement
// itself.
constexpr float kSlideSeconds = 0.3f;  // of MoveByLayer
constexpr float kPauseSeconds = 0.5f;  // between two heroes, and before an advance is celebrated

const RegisterWindow<CGameRoleLayer> ownHeroes(kFuncHero);
const RegisterWindow<CGameRoleLayer> otherHeroes(kFuncOtherHero);

void PlayVoice(const CGameNpc& hero) {
    const SNpc* npc = hero.GetNpcInfo();
    if (npc && !npc->sound.empty()) App()->Sound().PlayEffectMusic(npc->sound);
}

}  // namespace

CGameRoleLayer* ShowHeroDetail(int heroIndex) {
    auto* window = OpenWindow<CGameRoleLayer>(kFuncHero);
    return window && window->LoadUI(heroIndex) ? window : nullptr;
}

CGameRoleLayer* ShowOtherHero(CGameNpc& hero) {
    auto* window = OpenWindow<CGameRoleLayer>(kFuncOtherHero);
    // With -1 the pages are built without a hero; the RefreshInfo below supplies it.
    if (!window || !window->LoadUI(-1)) return nullptr;
    window->RefreshInfo(hero);
    return window;
}

bool CGameRoleLayer::init() {
    LoadPlist({"res/plist/herorole.plist"});
    CloseUnlessFilled();
    return true;
}

std::function<bool(CGameBaseLayer&)> CGameRoleLayer::Bookmark() const {
    // Copies the place and the page instead of capturing this window, which may be gone when the
    // bookmark is used.
    return [heroIndex = m_heroIndex, page = m_page](CGameBaseLayer& opened) {
        auto& detail = dynamic_cast<CGameRoleLayer&>(opened);
        if (!detail.LoadUI(heroIndex)) return false;
        // A newly built window already shows the attributes, and asking for the page that is out
        // would hide it.
        if (page != kRoleAttributes) detail.SetRoleInfo(page);
        return true;
    };
}

bool CGameRoleLayer::LoadUI(int heroIndex) {
    const bool isOwn = heroIndex >= 0;
    g_showHeroGrid = heroIndex;
    // A second call for the same window keeps its pages and only changes the hero.
    if (!m_holder && !MakePages(isOwn)) {
        CloseUI();
        return false;
    }
    if (isOwn) RefreshInfo(heroIndex);
    // An own hero must exist by now, while another hero is only set after this call.
    if (!isOwn || Hero()) return true;
    CloseUI();
    return false;
}

bool CGameRoleLayer::MakePages(bool isOwn) {
    const Ref<CGameEquipLayer> equipment =
        CGameEquipLayer::Make(isOwn, [this](ERoleInfoType page) { SetRoleInfo(page); });
    const Ref<CGameSkillLayer> skills = create<CGameSkillLayer>();
    const Ref<CHeroPage> pages[] = {create<CGamePropertyLayer>(), skills, create<CGameTalentLayer>()};
    // Tested before anything is added, so a failure leaves m_holder null and no half-built window.
    if (!equipment || !pages[0] || !pages[1] || !pages[2]) return false;

    const Size page = equipment->GetSize();
    // Two pages wide: with pages of 430 the holder is 860, the equipment's centre stands at 645
    // and the open page's at 215.
    m_holder = Add(create<Node>(Size{2 * page.width, page.height}), At(Middle()).Anchor(kMiddle));
    m_equipment = m_holder->Add(equipment, At(1.5f * page.width, page.height / 2).Z(kEquipmentZ));
    m_skills = skills.Get();
    for (int type = kRoleAttributes; type <= kRoleTalent; ++type) {
        // The list begins with the attributes, hence type - 1. m_pages[kRoleNothing] stays null,
        // which SetRoleInfo relies on.
        m_pages[type] = m_holder->Add(pages[type - 1], At(page.width / 2, page.height / 2));
        m_pages[type]->SetVisible(type == kRoleAttributes);
    }
    m_page = kRoleAttributes;
    g_RolePanelNum = m_page;

    // Hangs on the equipment and so travels with it when a page opens or closes.
    ImageView& close = equipment->Put<ImageView>(At(page.width - 14, page.height - 14).Z(kEquipmentZ), "button_23.png");
    SetReturn(&close);
    if (isOwn) LoadBackAndNext();
    return true;
}

void CGameRoleLayer::LoadBackAndNext() {
    constexpr float kWay = 12;
    for (const bool next : {false, true}) {
        const float side = next ? 1.f : -1.f;
        auto& arrow =
            m_holder->Put<Sprite>(At(next ? m_holder->Width() : 0, m_holder->Height() / 2).Z(kArrowZ), "button_17.png");
        // Moves the arrow by half its width, so that it stands just outside the holder's edge. The
        // picture is mirrored for the next hero and drawn as it is for the previous one.
        arrow.SetX(arrow.Position().x + side * arrow.Width() / 2);
        arrow.SetScale({-side, 1});
        MoveByFade(arrow, {side * kWay, 0}, true);
        MakeButton(arrow, [this, next] { ShowNeighbour(next); }, {1.1f, 8});
    }
}

void CGameRoleLayer::ShowNeighbour(bool next) {
    // Refuses taps during a slide and for half a second after the last switch, which also keeps
    // the voices of two heroes apart.
    if (!m_maySwitch || m_slides) return;
    m_maySwitch = false;
    After(kPauseSeconds, [this] { m_maySwitch = true; });
    RefreshInfo(HeroBeside(m_heroIndex, next));
}

CGameNpc* CGameRoleLayer::Hero() const {
    // The id wins over the roster place once another hero has been shown. Either lookup may give
    // null, which callers must test.
    if (m_otherHeroId != 0) return FindNpc(m_otherHeroId);
    return HeroAt(m_heroIndex);
}

void CGameRoleLayer::RefreshInfo(int heroIndex) {
    const bool isAnother = heroIndex >= 0;
    // The global follows the shown hero, so it changes with the arrows too and not only in LoadUI.
    if (isAnother) m_heroIndex = g_showHeroGrid = heroIndex;
    if (CGameNpc* hero = Hero()) Show(*hero, isAnother);
}

void CGameRoleLayer::RefreshInfo(CGameNpc& hero) {
    m_otherHeroId = hero.GetObjId();
    Show(hero, true);
}

void CGameRoleLayer::Show(CGameNpc& hero, bool isAnother) {
    if (!m_holder) return;
    m_equipment->RefreshInfo(hero, isAnother);
    for (int type = kRoleAttributes; type <= kRoleTalent; ++type) {
        // Hidden pages are refreshed as well, so they are current when they slide out. A refusal
        // matters only for the talent page while it is out: the player gets a tip and is taken
        // back to the attributes.
        if (m_pages[type]->RefreshInfo(hero) || type != kRoleTalent || m_page != kRoleTalent) continue;
        ShowTip(LanStringFind("TALENT_NO_OPEN"));
        SetRoleInfo(kRoleAttributes);
    }
    if (isAnother) PlayVoice(hero);
}

// A page comes out from under the equipment, wherever that is, and returns there.
void CGameRoleLayer::SetRoleInfo(ERoleInfoType type) {
    if (m_slides || !m_holder) return;
    if (type < kRoleAttributes || type > kRoleTalent) type = kRoleAttributes;
    // Asking for the page that is out closes it. The entry for kRoleNothing is null, so closing
    // has no wanted page and opening from the closed state has no shown one.
    if (type == m_page) type = kRoleNothing;
    CHeroPage* shown = m_pages[m_page];
    CHeroPage* wanted = m_pages[type];
    const float width = m_equipment->Width();
    // With a width of 430 the equipment goes to 645 beside a page, and to 430, the middle of the
    // holder, when it stands alone.
    const float equipmentX = wanted ? 1.5f * width : width;

    if (wanted) {
        wanted->SetVisible(true);
        // Starts hidden behind the equipment. The lower Z also puts it beneath the page that is
        // leaving at the same time.
        wanted->SetX(m_equipment->Position().x);
        wanted->SetZ(0);
        MoveByLayer(*wanted, {width / 2 - wanted->Position().x, 0});
        if (!shown) PauseTaps(*wanted);  // it comes to where the tapped button was
    }
    if (shown) {
        shown->SetZ(1);
        // Goes to where the equipment will be, not where it is now, so it ends up covered before
        // it is hidden.
        MoveByLayer(*shown, {equipmentX - shown->Position().x, 0}, false, act::Hide());
    }
    MoveByLayer(*m_equipment, {equipmentX - m_equipment->Position().x, 0});
    m_slides = true;
    After(kSlideSeconds, [this] { m_slides = false; });
    m_page = type;
    g_RolePanelNum = type;
}

// A piece or soul stones may have come for the player's own hero.
void CGameRoleLayer::OnPlayerChanged() {
    if (m_equipment && m_heroIndex >= 0) m_equipment->RefreshEquip(-1);
}

void CGameRoleLayer::RefreshEquip(int slot) {
    // The equipment changes the attributes, so that page is refreshed along with the slot.
    if (CGameNpc* hero = Hero()) m_pages[kRoleAttributes]->RefreshInfo(*hero);
    m_equipment->RefreshEquip(slot);
}

void CGameRoleLayer::RefreshSkill() {
    m_equipment->RefreshCombat();
    if (CGameNpc* hero = Hero()) m_pages[kRoleAttributes]->RefreshInfo(*hero);
    // Only redraws the rows. The skill page's RefreshInfo would send the collected levels, and
    // since each tap on a skill leads here, each would then cost a request.
    m_skills->UpdateSkillView();
}

void CGameRoleLayer::NoteNewSkill(uint32_t skillId) {
    m_newSkillId = skillId;
    // Forgets the id if no advance picks it up at once, so that it cannot turn up in a later one.
    After(0, [this] { m_newSkillId = 0; });
}

void CGameRoleLayer::runAdvancedAction(int oldColor, int newColor) {
    m_equipment->runAdvancedAction(oldColor, newColor, [this] { RefreshInfo(-1); });
    // Takes the id now, because the timer of NoteNewSkill clears it before the hold ends.
    HoldTouches([this, oldColor, newColor, skillId = std::exchange(m_newSkillId, 0)] {
        ShowResult([oldColor, newColor, skillId](CGameNpc& hero) {
            return CGameLvUpLayer::OfAdvance(hero, oldColor, newColor, skillId);
        });
    });
}

void CGameRoleLayer::runEvolutionAction(int oldStars, int newStars) {
    m_equipment->runEvolutionAction(oldStars, newStars, [this] { RefreshInfo(-1); });
    HoldTouches([this, oldStars, newStars] {
        ShowResult(
            [oldStars, newStars](CGameNpc& hero) { return CGameLvUpLayer::OfEvolution(hero, oldStars, newStars); });
    });
}

// One popup at a time: the player first reads what the advance has returned.
void CGameRoleLayer::ShowResult(std::function<Ref<CGameBaseLayer>(CGameNpc& hero)> make) {
    constexpr float kSeconds = 0.1f;
    if (!Windows()) return;
    // Looks again every 0.1 seconds while a reward popup is open.
    if (Windows()->Child(CGameCardTypeReward::kZ)) {
        return After(kSeconds, [this, make = std::move(make)] { ShowResult(make); });
    }
    // Looked up only now: a hero that vanished during the wait gets no celebration.
    if (CGameNpc* hero = Hero()) Windows()->Add(make(*hero), CGameLvUpLayer::kZ);
}

// For as long as the figure needs to begin its cheer. The hold belongs to the window, so it cannot outlast it. A finger
// that was down before may still be lifted, but from an arrow it must not lead to another hero.
void CGameRoleLayer::HoldTouches(std::function<void()> then) {
    m_maySwitch = false;
    TouchListener& blocker = ListenToTouches(kAheadOfWindows);
    blocker.swallows = true;
    // The reference keeps the listener alive until the timer removes it. Touches are free again
    // before the next step runs.
    After(kPauseSeconds, [this, blocker = Ref<TouchListener>(&blocker), then = std::move(then)] {
        m_maySwitch = true;
        blocker->Remove();
        then();
    });
}
