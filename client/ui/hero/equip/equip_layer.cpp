/*
 * Shows a hero's figure, equipment, level, combat value and souls, and plays the effects after
 * equipping, advancing and evolving. RefreshInfo draws everything for a hero, while RefreshEquip
 * redraws only what a change of equipment touches. For the texts about gains, RecordOldCreData
 * must run before the change and runEquipAction after it. When all slots are filled at once, a
 * flag holds back the steps for single pieces until EndKeyEquip. The page keeps the hero's id and
 * looks up the object each time.
 */
#include "client/ui/hero/equip/equip_layer.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <optional>

#include "client/systems/hero_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/widgets.h"
#include "client/ui/hero/equip/attribute_gains.h"
#include "client/ui/hero/equip/equip_icon.h"
#include "client/ui/hero/equip/hero_figure.h"
#include "client/ui/hero/equip/hero_growth.h"
#include "client/ui/hero/groups/groups.h"
#include "client/ui/item/detail/equip_detail.h"
#include "client/ui/item/detail/source_panel.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/text_tools.h"
#include "common/battle/skill/skill_container.h"
#include "common/data/level_tables.h"
#include "common/data/npc_table.h"
#include "common/data/script_config.h"
#include "common/model/creature/npc.h"
#include "common/model/item/bags.h"
#include "common/model/item/equipment.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    // Some numbers occur twice, such as 2 for the grow button and for the price inside the evolve
    // button, so inner widgets are addressed by a path through their parent.
    kGrow = 2, kCaption = 1, kEvolve = 3, kAttributes = 4, kSkills = 5, kTalent = 6, kFindSouls = 7, kGroups = 4262,
    // The slots have consecutive tags from here: slot 2 is widget 14.
    kFirstSlot = 12, kAlcove = 19, kPlate = 31, kJob = 34, kStars = 20,
    kLevel = 9, kCombat = 10, kExp = 11,
    kEvolvePrice = 2, kSouls = 27, kSoulsRim = 8, kSoulsBar = 1, kSoulsCount = 4,
};
// clang-format on
constexpr char kPages[] = "pages";

constexpr int kSlotCount = CEquipContainer::kSlotCount;
// Each refresh removes the child with this tag before adding the new one, so contents don't pile
// up.
constexpr int kContentTag = 100;  // of what the code puts on a widget
// Keeps flying pieces and rising texts above the rest of the page.
constexpr int kFlightZ = 1000;

constexpr const char* kPlates[] = {"decorate_218.png", "decorate_219.png", "decorate_220.png", "decorate_221.png",
                                   "decorate_222.png"};

class CEquipPage : public CGameEquipLayer, private CWidgets {
public:
    // onPage is called without a check when a page button is tapped, so it must not be empty.
    CEquipPage(bool isOwn, std::function<void(ERoleInfoType)> onPage) : m_isOwn(isOwn), m_onPage(std::move(onPage)) {}

    bool init() override;

    void RefreshInfo(CGameNpc& hero, bool rebuildsFigure) override;
    void RefreshEquip(int slot) override;
    void RefreshCombat() override;

    void RecordOldCreData() override;
    void runEquipAction() override;
    void EndKeyEquip() override;
    void runAdvancedAction(int oldColor, int newColor, std::function<void()> then) override;
    void runEvolutionAction(int oldStars, int newStars, std::function<void()> then) override;

private:
    CGameNpc* Hero() const;
    CGameBaseLayer* Window() const;

    void ShowValue(int value, const std::string& text);
    void ShowName(const CGameNpc& hero);
    void ShowFigure(const CGameNpc& hero);
    void ShowSouls(const CGameNpc& hero);
    void ShowSlot(CGameNpc& hero, int slot);
    void ShowGrowButton(const CGameNpc& hero);

    void TouchSlot(int slot);
    void TouchGrow();
    void TouchTalent();
    void TouchSouls();

    void ForgetChanges();
    void LaunchPiece(float seconds);

    const bool m_isOwn;
    const std::function<void(ERoleInfoType)> m_onPage;
    const SheetHold m_sheet{"res/plist/hero_equip.plist"};
    // Zero until the first refresh. The object id, while talents and groups are asked for by the
    // npc id.
    uint32_t m_heroId = 0;
    // Written by ShowSlot and read by ShowGrowButton and TouchSlot, so the slots have to be shown
    // before the button.
    std::array<EEquipState, kSlotCount> m_states{};
    CGameRoleNpc* m_figure = nullptr;  // a child of the alcove
    CRisingTexts* m_gains = nullptr;

    std::optional<AttributeValues> m_before;  // an expected change of equipment
    // While set, RefreshEquip, RecordOldCreData and runEquipAction do nothing, so the pieces that
    // arrive one by one appear as a single change.
    bool m_awaitsAllPieces = false;
    // Item ids by slot. LaunchPiece sets each to 0 as it takes it.
    std::array<uint32_t, kSlotCount> m_spentPieces{};  // for the advance that the player has agreed to
    int m_launchedPieces = 0;
};

bool CEquipPage::init() {
    const Ref<Widget> layout = LoadGameLayout("res/HeroEquip.ExportJson");
    if (!layout) return false;
    SetRoot(Add(layout, At(0, 0).Anchor(kBottomLeft)));
    SetSize(layout->GetSize());
    SetAnchor(kMiddle);

    for (int slot = 0; slot < kSlotCount; ++slot) OnTap(kFirstSlot + slot, [this, slot] { TouchSlot(slot); });
    OnTap(kAttributes, [this] { m_onPage(kRoleAttributes); });
    OnTap(kSkills, [this] { m_onPage(kRoleSkills); });
    OnTap(kTalent, [this] { TouchTalent(); });
    OnTap(kGroups, [this] {
        if (const CGameNpc* hero = Hero()) ShowGroups(hero->GetNpcId());
    });
    OnTap(kAlcove,
          [this] {
              if (m_figure) m_figure->Act();
          },
          {1});
    OnTap(kGrow, [this] { TouchGrow(); });
    OnTap(kEvolve, [this] {
        if (Window()) Evolve(*Window(), m_heroId);
    });
    OnTap(kFindSouls, [this] { TouchSouls(); });
    if (!IsGateOpen(kFuncGroups)) Get(kGroups).SetColor({100, 100, 100});
    // Another player's hero can't be improved from here, so these controls go and the page buttons
    // are centred and moved up by 45.
    if (!m_isOwn) {
        Show(kGrow, false);
        Show(kSouls, false);
        Node& pages = Get(kPages);  // they take the room of what is not there
        pages.SetPosition({(Width() - pages.Width()) / 2, pages.Position().y + 45});
    }

    const Node& alcove = Get(kAlcove);
    // Has to exist before the first RefreshInfo, because the change of hero recognised there
    // clears these texts.
    m_gains = &Put<CRisingTexts>(At(alcove.Position()).Z(kFlightZ), alcove.GetSize());

    // The other pages slide below this one, and must not get its touches.
    TouchListener& ground = ListenToTouches();
    ground.swallows = true;
    // Touches are taken only while the page is shown and only within its area, so the other pages
    // stay usable around it.
    ground.began = [this](Touch& touch) { return IsShown() && IsHit(touch.point); };
    return HasAllWidgets();
}

// Own heroes come from the user's collection, others from the npcs known to the client. Null when
// the hero is gone, which every caller has to check.
CGameNpc* CEquipPage::Hero() const {
    if (!m_isOwn) return FindNpc(m_heroId);
    return GetUser() ? GetUser()->GetHeroes().FindHero(m_heroId) : nullptr;
}

// Climbs the parents to the nearest window. Null while the page isn't attached to one.
CGameBaseLayer* CEquipPage::Window() const {
    for (Node* node = Parent(); node; node = node->Parent()) {
        if (auto* window = dynamic_cast<CGameBaseLayer*>(node)) return window;
    }
    return nullptr;
}

void CEquipPage::RefreshInfo(CGameNpc& hero, bool rebuildsFigure) {
    const SNpc* npc = hero.GetNpcInfo();
    if (!npc) return;
    // Stores the new id and compares the old one in a single step. Going from hero 7 to 9 drops
    // the expected changes; refreshing hero 9 again keeps them.
    if (std::exchange(m_heroId, hero.GetObjId()) != hero.GetObjId()) ForgetChanges();
    // Values and the index of wearable pieces are brought up to date first, because everything
    // drawn below reads them.
    hero.data.Recompute();
    hero.Equipment().loadCanEquipIndex();

    Get<ImageView>(kJob).SetFrame(GetRoleJobIcon(npc->job));
    ShowName(hero);
    // An ordinary refresh keeps the figure, so a movement it is playing isn't cut off.
    if (rebuildsFigure || !m_figure) ShowFigure(hero);
    ShowValue(kLevel, std::to_string(hero.GetLevel()));
    const SHeroUpLevelInfo* level = ResFindHeroUpLevelInfo(hero.GetLevel());
    // Without a table row for this level only the experience itself is shown, with no amount to
    // reach.
    ShowValue(kExp, level ? FormatText("%'d/%'d", hero.data.exp, level->needExp) : numToThreeString(hero.data.exp));
    if (m_isOwn) ShowSouls(hero);
    for (int slot = 0; slot < kSlotCount; ++slot) ShowSlot(hero, slot);
    ShowGrowButton(hero);
    RefreshCombat();
}

// They were another hero's.
void CEquipPage::ForgetChanges() {
    m_before.reset();
    m_awaitsAllPieces = false;
    m_spentPieces = {};
    // Clears the texts that still wait. Those already rising finish their way.
    m_gains->Show({});
}

// A negative slot means all slots. Nothing is redrawn while the pieces of a collective change are
// still arriving.
void CEquipPage::RefreshEquip(int slot) {
    CGameNpc* hero = m_awaitsAllPieces ? nullptr : Hero();
    if (!hero) return;
    hero->Equipment().loadCanEquipIndex();
    for (int i = 0; i < kSlotCount; ++i) {
        if (slot < 0 || slot == i) ShowSlot(*hero, i);
    }
    // Equipping can change what is in the bags, and the souls are counted from there.
    if (m_isOwn) ShowSouls(*hero);
    ShowGrowButton(*hero);
    RefreshCombat();
}

void CEquipPage::RefreshCombat() {
    const CGameNpc* hero = Hero();
    if (!hero) return;
    ShowValue(kCombat, FormatText("%'d", hero->GetHeroCombat()));
    const Node& value = Get(kCombat);
    Node& caption = *value.Parent();
    // Centres caption and value as one. The value is the caption's child, so its right edge is the
    // width of both: in a parent 200 wide, with a right edge at 120, the caption goes to 40.
    caption.SetX((caption.Parent()->Width() - value.Box().Right()) / 2);
}

// A value is its caption's child, and stands right behind it in any language.
void CEquipPage::ShowValue(int value, const std::string& text) {
    constexpr float kGap = 8;
    SetText(value, text);
    // Must follow every change of the caption's width. A caption 60 wide puts the value at 68.
    Get(value).SetX(Get(value).Parent()->Width() + kGap);
}

void CEquipPage::ShowName(const CGameNpc& hero) {
    constexpr float kRoomOnPlate = 178;
    auto& plate = Get<ImageView>(kPlate);
    // Colours beyond the table use its nearest end, so with five plates a colour of 7 gets the
    // last one.
    plate.SetFrame(kPlates[std::clamp(hero.GetColor(), 0, static_cast<int>(std::size(kPlates)) - 1)]);
    plate.RemoveChild(kContentTag);
    if (Node* name = plate.Add(CreateNameNode(hero, 24), At(plate.Middle() + Vec2{0, 5}).Tag(kContentTag))) {
        FitWidth(*name, kRoomOnPlate);
    }
    Node& stars = Get(kStars);
    stars.RemoveChild(kContentTag);
    stars.Add(CreateStartNode(hero.data.starLevel, 0), At(stars.Middle()).Tag(kContentTag));
}

void CEquipPage::ShowFigure(const CGameNpc& hero) {
    constexpr float kPedestal = 28;
    Node& alcove = Get(kAlcove);
    // The old figure is removed before the pointer is replaced, since nothing else here refers to
    // it. The npc's record is used unchecked, because RefreshInfo has returned already when there
    // is none.
    if (m_figure) m_figure->Remove();
    m_figure = alcove.Add(CGameRoleNpc::Create(hero.GetNpcInfo()->avatar), At(alcove.Width() / 2, kPedestal));
}

// Three cases: at the highest star the bar is full and a text replaces the count; without an
// evolution record the bar is empty; otherwise it shows the share of souls owned.
void CEquipPage::ShowSouls(const CGameNpc& hero) {
    const SEvolution* evolution = HeroSystem() ? HeroSystem()->FindEvolution(hero.GetNpcId()) : nullptr;
    const bool canRise = hero.data.starLevel < CGsCfg::maxstarlevel;
    const int owned = evolution && GetUser() ? GetUser()->GetBags().GetItemCount(evolution->soulId) : 0;
    const int needed = evolution ? HeroSystem()->CountSoulsForNextStar(hero) : 0;
    // Comparing first also avoids a division by zero when nothing is needed. With 30 of 80 souls
    // the bar stands at 37.5.
    const float fill =
        !canRise || owned >= needed ? 100.f : 100.f * static_cast<float>(owned) / static_cast<float>(needed);
    Get<LoadingBar>({kSoulsRim, kSoulsBar}).SetPercent(canRise && !evolution ? 0 : fill);
    SetText({kSoulsRim, kSoulsCount}, canRise ? FormatText("%d/%d", owned, needed) : LanStringFind("HERO_MAX_STAR"));
    const std::optional<int64_t> price = EvolutionPrice(m_heroId);
    Show(kEvolve, canRise);
    // Only the look changes. A dim button still takes taps, and Evolve gets them.
    Get(kEvolve).SetBright(evolution && owned >= needed);
    SetText({kEvolve, kEvolvePrice}, FormatText("%'d", price.value_or(0)));
}

void CEquipPage::ShowSlot(CGameNpc& hero, int slot) {
    CEquipContainer& equipment = hero.Equipment();
    const bool isWorn = equipment.GetEquip(slot) != nullptr;
    // A worn piece comes first. Only the user's own hero is compared with the user's possessions;
    // an empty slot of anyone else's counts as lacking.
    m_states[slot] = isWorn ? kSlotWorn : m_isOwn && GetUser() ? SlotState(*GetUser(), hero, slot) : kSlotLacking;
    uint32_t itemId = 0;
    // Gives the item that belongs in the slot, also when nothing is worn there, so an empty slot
    // can show its grey piece.
    equipment.FindEquip(slot, &itemId);

    Widget& widget = Get(kFirstSlot + slot);
    // An empty slot on another player's hero has nothing to offer and takes no touches.
    widget.SetTouchable(isWorn || m_isOwn);
    widget.RemoveChild(kContentTag);
    widget.Add(CGameEquipIcon::Create(itemId, m_states[slot]), At(widget.Middle()).Tag(kContentTag));
}

// One button with two jobs: it advances the hero when all pieces are worn, and otherwise equips
// what it can. It disappears only when all are worn at the highest colour, as a hero at that
// colour may still have empty slots.
void CEquipPage::ShowGrowButton(const CGameNpc& hero) {
    const bool isReady = hero.Equipment().CheckAllEquip();
    Show(kGrow, m_isOwn && !(isReady && hero.data.colorLevel >= CGsCfg::maxcolorlevel));
    const auto canFill = [](EEquipState state) { return state == kSlotReady || state == kSlotCanBeMade; };
    // Reads the states stored by ShowSlot, so a slot that changed has to be shown first.
    Get(kGrow).SetBright(isReady || std::any_of(m_states.begin(), m_states.end(), canFill));
    SetText({kGrow, kCaption}, LanStringFind(isReady ? "HeroEquip_jinjie_1" : "HERO_ONEKEY_EQUIP"));
}

void CEquipPage::TouchSlot(int slot) {
    CGameNpc* hero = Hero();
    if (!hero) return;
    uint32_t itemId = 0;
    hero->Equipment().FindEquip(slot, &itemId);
    if (itemId != 0) ShowEquipDetail(itemId, slot, *hero, m_states[slot], m_isOwn);
}

void CEquipPage::TouchGrow() {
    const CGameNpc* hero = Hero();
    if (!hero || !Window()) return;
    // An incomplete set means equipping, a complete one advancing, the same division that
    // ShowGrowButton uses for the caption.
    if (!hero->Equipment().CheckAllEquip()) {
        return AskToEquipAll(*Window(), m_heroId, [this] {
            // The values must be recorded before the flag is set, because RecordOldCreData returns
            // at once while it is.
            RecordOldCreData();
            m_awaitsAllPieces = true;
        });
    }
    std::array<uint32_t, kSlotCount> pieces{};
    // Each slot is known to hold a piece here, since CheckAllEquip has passed. The ids are noted
    // now because an advance takes the pieces off the hero.
    for (int slot = 0; slot < kSlotCount; ++slot) pieces[slot] = hero->Equipment().GetEquip(slot)->itemId;
    // The ids become the spent pieces only when the callback runs; merely opening the question
    // changes nothing.
    AskToAdvance(*Window(), m_heroId, [this, pieces] { m_spentPieces = pieces; });
}

void CEquipPage::TouchTalent() {
    const CGameNpc* hero = Hero();
    if (!hero) return;
    // An id of 0 means that this kind of hero has no talent, so a tip takes the place of the page.
    if (CSkillContainer::GetTalentID(hero->GetNpcId()) == 0) return ShowTip(LanStringFind("TALENT_NO_OPEN"));
    m_onPage(kRoleTalent);
}

void CEquipPage::TouchSouls() {
    const CGameNpc* hero = Hero();
    const SCallHero* call = hero && HeroSystem() ? HeroSystem()->FindCallHero(hero->GetNpcId()) : nullptr;
    if (call) ShowGetWay(call->soulId);
}

void CEquipPage::RecordOldCreData() {
    // During a collective change the first record is kept, so the gains cover all pieces together
    // and not just the last.
    CGameNpc* hero = m_awaitsAllPieces ? nullptr : Hero();
    if (!hero) return;
    hero->data.RecomputeAttrTemp();
    m_before = TotalsOf(hero->data);
}

void CEquipPage::runEquipAction() {
    CGameNpc* hero = m_awaitsAllPieces ? nullptr : Hero();
    // Without a record there is nothing to compare, so a change that wasn't announced shows no
    // texts.
    if (!hero || !m_before) return;
    hero->data.RecomputeAttrTemp();
    m_gains->Show(GainTexts(*m_before, TotalsOf(hero->data)));
    // A record serves one comparison. Otherwise the next change would count the same gains again.
    m_before.reset();
}

void CEquipPage::EndKeyEquip() {
    // The flag is cleared before the two calls below, which would both return at once if it were
    // still set. A call without a collective change does nothing.
    if (!std::exchange(m_awaitsAllPieces, false)) return;
    RefreshEquip(-1);
    runEquipAction();
}

void CEquipPage::runAdvancedAction(int oldColor, int newColor, std::function<void()> then) {
    if (CGameNpc* hero = Hero()) {
        // An advance takes the pieces but raises the bases, so the old side is the old base plus
        // the bonuses of the pieces. With a base of 100, pieces worth 30 and a new base of 150,
        // the text says 20 and not 50.
        AttributeValues before = BasesWithColor(*hero, oldColor);
        for (const uint32_t itemId : m_spentPieces) AddPiece(before, itemId);
        m_gains->Show(GainTexts(before, BasesWithColor(*hero, newColor)));
        // The count restarts for each advance. The gains are worked out above, before LaunchPiece
        // begins to clear the ids.
        m_launchedPieces = 0;
        Every(0.1f, &CEquipPage::LaunchPiece);
    }
    if (m_figure) m_figure->Cheer();
    // Called at once, without waiting for the effects, and also when the hero is gone.
    if (then) then();
}

void CEquipPage::runEvolutionAction(int oldStars, int newStars, std::function<void()> then) {
    // Both sides are computed from the same record with only the stars replaced, so it doesn't
    // matter whether the record already holds the new star.
    if (CGameNpc* hero = Hero())
        m_gains->Show(GainTexts(TotalsWithStars(*hero, oldStars), TotalsWithStars(*hero, newStars)));
    if (m_figure) m_figure->Cheer();
    if (then) then();
}

// The pieces that an advance has taken fly from their slots into the hero.
void CEquipPage::LaunchPiece(float) {
    constexpr float kSeconds = 0.5f;
    // Tested before a slot is taken, so the timer stops on the tick after the last slot.
    if (m_launchedPieces >= kSlotCount) return StopTimer(&CEquipPage::LaunchPiece);
    const int slot = m_launchedPieces++;
    const Node& from = Get(kFirstSlot + slot);
    // Taking the id out makes each piece fly once. The worn state gives the coloured picture
    // without a word.
    const Ref<CGameEquipIcon> piece = CGameEquipIcon::Create(std::exchange(m_spentPieces[slot], 0), kSlotWorn);
    // A slot without a piece still uses up its tick; the others keep their rhythm.
    if (!piece) return;
    // Starts at the slot's own place and size, so the piece seems to leave the slot, then shrinks
    // to nothing on its way to the figure.
    Add(piece, At(from.Position()).Scale(from.Scale().x).Z(kFlightZ));
    const Vec2 target = Get(kAlcove).Position();
    piece->Run(
        act::Sequence({act::Together({act::MoveTo(kSeconds, target), act::ScaleTo(kSeconds, 0)}), act::Remove()}));
}

}  // namespace

// The only way to get the page from outside, as its class is local to this file. Callers work with
// the abstract layer.
Ref<CGameEquipLayer> CGameEquipLayer::Make(bool isOwn, std::function<void(ERoleInfoType)> onPage) {
    return create<CEquipPage>(isOwn, std::move(onPage));
}
