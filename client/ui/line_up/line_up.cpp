/*
 * Lets the player put together a team for a fight and hands it to the mode that asked for it.
 * ChooseLineUp opens the window, and SetBattleNode fills it by the rules of the mode's
 * SLineUpKind. After that, taps change m_slots, and the list and ShowSlots draw the new state from
 * it. Client events reload roster and offers, let a waiting start go on, or unlock the button. A
 * start runs from StartFighting to Begin, which calls the mode's start; with a hired hero who must
 * be sent, the family's answer comes in between.
 */
#include "client/ui/line_up/line_up.h"

#include <algorithm>
#include <functional>
#include <map>
#include <tuple>
#include <utility>

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/garrison_client.h"
#include "client/systems/hero_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/head_marks.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/roster_order.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/family.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kFirstTab = 0, kStart = 8, kStartCaption = 9, kList = 10, kNobodyForHire = 11, kSample = 30, kHeadPlace = 31,
    kFirstSlot = 101, kPower = 107,
};
// clang-format on

constexpr int kTabCount = 5;  // all heroes, those of each position, and those for hire
// The tabs between the first and this one stand for positions: tab 1 shows position 0, tab 3 shows
// position 2.
constexpr int kHiredTab = 4;
// Shared by heads that fly in, close up or fade out, so that the movements of one tap end
// together.
constexpr float kFlight = 0.2f;
constexpr float kHeadScale = 0.95f;

// One of the player's heroes, or one for hire.
struct SFighter {
    // An own hero leaves heroId at 0, so this id alone tells the two sorts apart.
    bool IsHired() const { return heroId != 0; }
    // Equality and order both come from this one key, so a new field that tells heroes apart
    // belongs here. Otherwise m_heads and IsChosen would take two different heroes for the same
    // one.
    auto Key() const { return std::tie(rosterIndex, memberId, heroId); }
    bool operator==(const SFighter& other) const { return Key() == other.Key(); }
    bool operator<(const SFighter& other) const { return Key() < other.Key(); }

    int32_t rosterIndex = kNoHero;
    uint64_t memberId = 0;
    uint32_t heroId = 0;  // in npc.csv
};

SFighter Own(int32_t rosterIndex) {
    return {rosterIndex};
}
SFighter Hired(const SHire& hire) {
    return {kNoHero, hire.memberId, hire.heroId};
}

// Own heroes lead to their row through the roster, hired ones directly through the table. The
// result is null when the roster no longer has the hero or the table has no such id.
const SNpc* RowOf(const SFighter& fighter) {
    if (fighter.IsHired()) return ResFindNpc(static_cast<int>(fighter.heroId));
    const CGameNpc* hero = HeroAt(fighter.rosterIndex);
    return hero ? hero->GetNpcInfo() : nullptr;
}

// A fighter without a row counts as front, so sorting works even for a hero who has just
// disappeared.
int PlaceOf(const SFighter& fighter) {  // 0 is the front
    const SNpc* row = RowOf(fighter);
    return row ? row->type : 0;
}

// The window in which the player chooses up to five heroes. They stand from front to back, in the order of
// their positions, and heroes with the same position in the order in which they were chosen. One of them may be hired:
// the price is paid when the player starts, and the fight begins when the family's answer has arrived.
//
// It stores the heroes' indices and ids, because roster and family may be read again at any moment.
class CGameLineup : public CGameBaseLayer {
public:
    bool init() override;
    void CloseUI() override;

    void SetBattleNode(const SLineUpRequest& request);
    EHeroLineUpType GetKind() const { return m_request.kind; }
    void Refresh();  // the roster or the family has been read again
    void Begin(int32_t kind, uint32_t hiredHero);
    void AllowStart(bool allowed);

private:
    // Expects empty slots and adds to them in order of power; the caller sorts by position
    // afterwards.
    void ChooseStrongest();
    void TakeHires();
    // The pointer leads into m_hires and is valid only until the next TakeHires. Null for own
    // heroes.
    const SHireOffer* FindOffer(const SFighter& fighter) const;
    // The pointer leads into m_slots and is valid only until the slots change.
    const SFighter* FindHired() const;
    bool Exists(const SFighter& fighter) const;
    // The key of the text that says why the hero can't go, or null. Null also comes back for a
    // hero who no longer exists, so ask Exists as well where that matters.
    const char* BarredBy(const SFighter& fighter) const;
    bool IsChosen(const SFighter& fighter) const { return std::count(m_slots.begin(), m_slots.end(), fighter) > 0; }
    std::optional<SBabelHeroState> StateOf(const SFighter& fighter) const;
    Ref<CStarLvHead> MakeHead(const SFighter& fighter) const;
    int PowerOf(const SFighter& fighter) const;

    void UpDataScrollView(int tab);
    void FillCell(CWidgets& cell, const SFighter& fighter) const;
    void TapHero(int cellIndex);
    const char* RefuseHero(const SFighter& fighter) const;
    void AddSelectMark(const SFighter& fighter);
    void RemoveUpHero(int slot);
    void ShowSlots(std::optional<Vec2> from);
    const char* IsLineupHero() const;  // the key of a text that says why this team can't start, or null
    void StartFighting();
    void WatchAnswer();

    SLineUpRequest m_request;
    std::vector<SHireOffer> m_hires;
    // Kept in the order of PlaceOf. The index of an entry is the slot it stands in and its index
    // in the team.
    std::vector<SFighter> m_slots;  // only filled ones
    // Cell i of the list shows entry i. FillCell and TapHero rely on that, so a change here needs
    // a Refill.
    std::vector<SFighter> m_listed;
    // The key is the fighter and not the slot, so a head keeps its node when its hero moves to
    // another slot.
    std::map<SFighter, Node*> m_heads;  // in the slots
    uint32_t m_awaitedHire = 0;         // the hero that must arrive from the family first
    CTabs m_tabs;
    CGridList* m_list = nullptr;
};

const RegisterWindow<CGameLineup> window(kFuncLineUp);

CGameLineup* FindLineUp() {
    return FindWindow<CGameLineup>(kFuncLineUp);
}

// Does nothing while the window is closed, so the events needn't check for it.
void RefreshLineUp() {
    if (CGameLineup* lineUp = FindLineUp()) lineUp->Refresh();
}

const RegisterReactions reactions("line-up", [](CReactions& on) {
    on.Event(CEV_USER_UPDATED, [] {
        RefreshLineUp();
        AllowLineUpStart();  // an unanswered start was lost with the connection
    });
    on.Event(CEV_FAMILY_MEMBERS, RefreshLineUp);
    // The reply about a hired hero comes with the event of the mode it was sent for. Begin
    // compares kind and hero with what the window waits for.
    for (qo_lib::QoEventDefine* event : {&EVENT_PVE_BATTLE, &EVENT_PVE_BABEL, &EVENT_PVE_WORLDBOSS}) {
        on.Event(*event, [](const SHireReply* hired) {
            if (FindLineUp()) FindLineUp()->Begin(hired->lineUpKind, hired->heroId);
        });
    }
    on.Event(CEV_FAMILY_ERROR, [](int32_t) { AllowLineUpStart(); });
});

// Only prepares the widgets. No mode is known yet, so the list and the slots stay empty until
// SetBattleNode.
bool CGameLineup::init() {
    LoadPlist({"res/plist/lineup.plist", "res/plist/roster_hall.plist"});
    scaleToWinSize(Put<Sprite>(At(Middle()), "roster_hall.png"));
    if (!GetUser() || !LoadLayout("res/Lineup_1.ExportJson")) return false;
    SetReturn("button_18.png");
    ReturnBreathingLight();

    // The list asks for a cell by its index, and the callback looks the fighter up in m_listed at
    // that moment.
    m_list =
        CGridList::InPlaceOf(Get(kList), Get(kSample), [this](CWidgets& cell, int i) { FillCell(cell, m_listed[i]); });
    m_list->onCellTapped = [this](int index) { TapHero(index); };
    for (int tab = 0; tab < kTabCount; ++tab) {
        m_tabs.Add(Get<ImageView>(kFirstTab + tab), [this, tab] {
            UpDataScrollView(tab);
            m_list->JumpToTop();
        });
    }
    for (int slot = 0; slot < kLineUpSize; ++slot) OnTap(kFirstSlot + slot, [this, slot] { RemoveUpHero(slot); });
    OnTap(kStart, [this] { StartFighting(); });
    return HasAllWidgets();
}

// The kind is looked up while the window is still open, and it lives in the registry, so onClosed
// can run after the base class has closed the window. This also happens when ChooseLineUp or
// CloseLineUp closes it.
void CGameLineup::CloseUI() {
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    CGameBaseLayer::CloseUI();
    if (kind.onClosed) kind.onClosed();
}

void CGameLineup::SetBattleNode(const SLineUpRequest& request) {
    // Comes first, because TakeHires, BarredBy and UpDataScrollView look up their rules through
    // m_request.
    m_request = request;
    const SLineUpKind& kind = LineUpKindOf(request.kind);
    SetText(kStartCaption, LanStringFind(kind.startKey));
    Get(kFirstTab + kHiredTab).SetVisible(kind.hires != nullptr);
    TakeHires();
    const LineUp saved = kind.saved ? kind.saved(*GetUser()) : kEmptyLineUp;
    m_slots.clear();
    // Last time's team may be outdated. Heroes who are gone, barred or listed twice are left out,
    // and the lent hero stays only in modes that lend him.
    for (const int32_t index : saved) {
        const bool isLent = index == CHeroContainer::kHelpHeroIndex;
        const bool isThere = HeroAt(index) && !IsChosen(Own(index)) && (!isLent || kind.lendsHelpHero);
        if (isThere && !BarredBy(Own(index))) m_slots.push_back(Own(index));
    }
    // Here a place of 0 or more only means that the hero was in the team last time. His slot comes
    // from the sorting below.
    for (const SHireOffer& offer : m_hires) {
        if (offer.hire.place >= 0 && !offer.reason && m_slots.size() < kLineUpSize)
            m_slots.push_back(Hired(offer.hire));
    }
    if (m_slots.empty() && !kind.beginsEmpty) ChooseStrongest();
    // Must be stable, so that heroes of one position keep their order: positions 2, 0, 2 become 0,
    // 2, 2, with the two at the back in the order they had.
    std::stable_sort(m_slots.begin(), m_slots.end(),
                     [](const SFighter& a, const SFighter& b) { return PlaceOf(a) < PlaceOf(b); });
    UpDataScrollView(0);
    ShowSlots({});
}

void CGameLineup::ChooseStrongest() {
    // Greatest power first. Equal keys stay in the order of insertion, so with 900, 1200 and 900
    // the team begins with the 1200, followed by the two others in the order of SortedRoster.
    std::multimap<int, SFighter, std::greater<>> byPower;
    for (const int index : SortedRoster()) {
        if (!BarredBy(Own(index))) byPower.emplace(PowerOf(Own(index)), Own(index));
    }
    for (const auto& [power, fighter] : byPower) {
        if (m_slots.size() < kLineUpSize) m_slots.push_back(fighter);
    }
}

// The offers are fetched first, because Exists checks hired heroes against them. The heads are
// made anew even for heroes who stay, since their level or stars may have changed; ShowSlots
// builds them at their places.
void CGameLineup::Refresh() {
    TakeHires();
    const auto isGone = [this](const SFighter& fighter) { return !Exists(fighter); };
    m_slots.erase(std::remove_if(m_slots.begin(), m_slots.end(), isGone), m_slots.end());
    for (const auto& [fighter, head] : m_heads) head->Remove();
    m_heads.clear();
    UpDataScrollView(m_tabs.Chosen());
    ShowSlots({});
}

// Replaces the whole vector, which ends the life of the pointers that FindOffer has returned.
void CGameLineup::TakeHires() {
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    m_hires = kind.hires && GetUser() ? kind.hires(*GetUser()) : std::vector<SHireOffer>();
}

const SHireOffer* CGameLineup::FindOffer(const SFighter& fighter) const {
    const auto isHis = [&fighter](const SHireOffer& offer) { return Hired(offer.hire) == fighter; };
    const auto found = std::find_if(m_hires.begin(), m_hires.end(), isHis);
    return fighter.IsHired() && found != m_hires.end() ? &*found : nullptr;
}

const SFighter* CGameLineup::FindHired() const {
    const auto found =
        std::find_if(m_slots.begin(), m_slots.end(), [](const SFighter& slot) { return slot.IsHired(); });
    return found == m_slots.end() ? nullptr : &*found;
}

bool CGameLineup::Exists(const SFighter& fighter) const {
    return fighter.IsHired() ? FindOffer(fighter) != nullptr : HeroAt(fighter.rosterIndex) != nullptr;
}

void CGameLineup::UpDataScrollView(int tab) {
    m_listed.clear();
    if (tab == kHiredTab) {
        for (const SHireOffer& offer : m_hires) m_listed.push_back(Hired(offer.hire));
    } else {
        if (LineUpKindOf(m_request.kind).lendsHelpHero && HeroAt(CHeroContainer::kHelpHeroIndex)) {
            m_listed.push_back(Own(CHeroContainer::kHelpHeroIndex));
        }
        for (const int index : SortedRoster()) m_listed.push_back(Own(index));
        // Tab 0 keeps everyone; tab 2, for example, keeps those with position 1. The lent hero
        // goes through the same filter.
        const auto isElsewhere = [tab](const SFighter& fighter) { return tab != 0 && PlaceOf(fighter) != tab - 1; };
        m_listed.erase(std::remove_if(m_listed.begin(), m_listed.end(), isElsewhere), m_listed.end());
    }
    m_list->Refill(m_listed.size());
    Show(kNobodyForHire, tab == kHiredTab && m_listed.empty());
}

// For a hired hero the reason is part of the offer. For an own hero the mode's own reason goes
// before the level, so a hero who fails both shows the mode's text. With a lowest level of 30, a
// hero of level 29 is barred and one of level 30 is not.
const char* CGameLineup::BarredBy(const SFighter& fighter) const {
    if (const SHireOffer* offer = FindOffer(fighter)) return offer->reason;
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    const CGameNpc* hero = HeroAt(fighter.rosterIndex);
    if (!hero) return nullptr;
    if (const char* reason = kind.barredBy ? kind.barredBy(*hero) : nullptr) return reason;
    return kind.lowestLevel && hero->GetLevel() < kind.lowestLevel() ? "UI_LINEUP_NOT_LEVEL" : nullptr;
}

// Empty when the mode keeps no state, and when the hero is no longer there.
std::optional<SBabelHeroState> CGameLineup::StateOf(const SFighter& fighter) const {
    if (const SHireOffer* offer = FindOffer(fighter)) return offer->state;
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    const CGameNpc* hero = HeroAt(fighter.rosterIndex);
    return hero && kind.state ? kind.state(*hero) : std::nullopt;
}

// The hero's remaining strength, in modes that carry damage from fight to fight.
Ref<CStarLvHead> CGameLineup::MakeHead(const SFighter& fighter) const {
    Ref<CStarLvHead> head;
    if (const CGameNpc* hero = HeroAt(fighter.rosterIndex)) {
        head = CStarLvHead::CreateHead(*hero, false);
    } else if (const SHireOffer* offer = FindOffer(fighter)) {
        if (const SNpc* row = RowOf(fighter)) {
            head = CStarLvHead::CreateHead(row->head, offer->color, row->campType, offer->star, offer->level, false);
        }
    }
    const auto state = head ? StateOf(fighter) : std::nullopt;
    if (state && !state->dead) PutHeadBars(*head, state->hpRate, state->fury, kBarsAtUpperEdge);
    return head;
}

// Hired heroes bring their combat value in the offer. An own hero's data is recomputed before the
// value is read, and a hero who is gone adds 0.
int CGameLineup::PowerOf(const SFighter& fighter) const {
    if (const SHireOffer* offer = FindOffer(fighter)) return offer->combat;
    CGameNpc* hero = HeroAt(fighter.rosterIndex);
    if (!hero) return 0;
    hero->data.Recompute();
    return hero->GetHeroCombat();
}

void CGameLineup::FillCell(CWidgets& cell, const SFighter& fighter) const {
    Node& place = cell.Get(kHeadPlace);
    const Ref<CStarLvHead> made = MakeHead(fighter);
    if (!made) return;
    Node* head = place.Add(made, At(place.Middle()));
    const SHireOffer* offer = FindOffer(fighter);
    // Whoever still costs gold shows the price in place of the name; a hired hero with price 0
    // shows his name like an own one.
    if (offer && offer->price > 0) {
        head->Put<Sprite>(At(24, -16), "decorate_202.png");
        auto& price = head->Put<CGameUiText>(At(42, -16).Anchor(kLeft), FormatText("%'d", offer->price),
                                             TextStyle(20).Outlined());
        FitWidth(price, 90);
    } else {
        auto& name = head->Put<CGameUiText>(At(head->Width() / 2, -16), RowOf(fighter)->name, TextStyle(20).Outlined());
        FitWidth(name, 132);
    }
    // The reason goes before the mark of a chosen hero, so a hero in the team who has become
    // barred shows why. A mask without text means chosen.
    if (const char* reason = BarredBy(fighter)) {
        PutHeadMask(*head, reason);
    } else if (IsChosen(fighter)) {
        PutHeadMask(*head, nullptr);
    }
}

void CGameLineup::TapHero(int cellIndex) {
    if (cellIndex < 0 || cellIndex >= static_cast<int>(m_listed.size())) return;
    const SFighter fighter = m_listed[cellIndex];
    // The roster may have changed since the list was filled, so the hero is checked again. These
    // cases are ignored silently, as the masks or the full slots already show them; only
    // RefuseHero leads to a message.
    if (!Exists(fighter) || BarredBy(fighter) || IsChosen(fighter) || m_slots.size() >= kLineUpSize) return;
    if (const char* refusal = RefuseHero(fighter)) {
        Confirm(this, LanStringFind(refusal));
        return;
    }
    const Node* cell = m_list->CellAt(cellIndex);
    // Taken before Refill fills the cells anew. Without a cell the new head appears directly in
    // its slot.
    const std::optional<Vec2> from = cell ? std::optional(cell->ToWorld(cell->Middle())) : std::nullopt;
    AddSelectMark(fighter);
    // Fills the cells again, so that the chosen hero gets his mask.
    m_list->Refill(m_listed.size());
    ShowSlots(from);
}

// A hero can't be chosen twice, and only one hired hero is allowed.
const char* CGameLineup::RefuseHero(const SFighter& fighter) const {
    if (fighter.IsHired() && FindHired()) return "LINEUP_MERCENARY_MAX";
    const SNpc* row = RowOf(fighter);
    // Rows are compared, because an own hero and a hired one never have the same key, even when
    // both are the same character.
    const auto isHim = [row](const SFighter& other) { return RowOf(other) == row; };
    // Two own heroes aren't compared here; the check is for teams in which a hired hero takes
    // part.
    const bool mixes = fighter.IsHired() || FindHired();
    return mixes && std::any_of(m_slots.begin(), m_slots.end(), isHim) ? "ONE_HERO" : nullptr;
}

// Inserts before the first hero who stands further back, and so behind those of the same position.
// With positions 0, 1, 1, 2, a new 1 lands at index 3. This keeps m_slots sorted without another
// sort.
void CGameLineup::AddSelectMark(const SFighter& fighter) {
    const auto isBehind = [place = PlaceOf(fighter)](const SFighter& other) { return PlaceOf(other) > place; };
    m_slots.insert(std::find_if(m_slots.begin(), m_slots.end(), isBehind), fighter);
}

void CGameLineup::RemoveUpHero(int slot) {
    if (slot < 0 || slot >= static_cast<int>(m_slots.size())) return;
    // A copy, because after the erase this index belongs to the next hero.
    const SFighter fighter = m_slots[slot];
    m_slots.erase(m_slots.begin() + slot);
    if (const auto head = m_heads.find(fighter); head != m_heads.end()) {
        head->second->CascadeOpacity(true);
        head->second->Run(
            act::Sequence({act::Together({act::MoveBy(kFlight, {0, 90}), act::FadeOut(kFlight)}), act::Remove()}));
        // The map forgets the head at once, while the node fades and then removes itself. If the
        // hero is chosen again meanwhile, he gets a new head.
        m_heads.erase(head);
    }
    m_list->Refill(m_listed.size());
    ShowSlots({});
}

// A new head flies in from its place in the list; the others close up.
void CGameLineup::ShowSlots(std::optional<Vec2> from) {
    int power = 0;
    for (size_t slot = 0; slot < m_slots.size(); ++slot) {
        power += PowerOf(m_slots[slot]);
        const Vec2 place = Get(kFirstSlot + static_cast<int>(slot)).Position();
        // Creates an empty entry for a new fighter. It is erased below if no head can be made, so
        // that m_heads holds no null pointers for Refresh and RemoveUpHero to trip over.
        Node*& head = m_heads[m_slots[slot]];
        if (!head) {
            const Vec2 start = from ? Root()->ToLocal(*from) : place;
            const Ref<CStarLvHead> made = MakeHead(m_slots[slot]);
            if (made) head = Root()->Add(made, At(start).Scale(kHeadScale).Z(3));
        }
        if (!head) {
            m_heads.erase(m_slots[slot]);
            continue;
        }
        // A head may still be flying from the last tap. It stops where it is and continues from
        // there to its new slot.
        head->StopActions();
        head->Run(act::MoveTo(kFlight, place));
    }
    SetText(kPower, FormatText("%'d", power));
    Get(kStart).SetBright(!IsLineupHero());
}

const char* CGameLineup::IsLineupHero() const {
    if (m_slots.empty()) return "LINEUP_NO_HERO";
    const SHireOffer* offer = FindHired() ? FindOffer(*FindHired()) : nullptr;
    // A price equal to the player's gold is still allowed.
    return offer && offer->price > GetUser()->data.money ? "LINEUP_NOT_MONEY" : nullptr;
}

void CGameLineup::StartFighting() {
    if (!GetUser() || !LineUpKindOf(m_request.kind).start) return;
    if (const char* refusal = IsLineupHero()) {
        Confirm(this, LanStringFind(refusal));
        return;
    }
    // Must come before m_awaitedHire is set, because AllowStart clears it.
    AllowStart(false);  // each opening starts at most once
    const SHireOffer* offer = FindHired() ? FindOffer(*FindHired()) : nullptr;
    // A hero who has to be sent delays the start: Begin follows when the reply names this id. One
    // who stays needs no sending, and the team starts at once, like one without a hired hero.
    if (offer && !offer->stays) {
        m_awaitedHire = offer->hire.heroId;
        Garrisons()->Send_GarrisonHero(offer->hire, m_request.kind);
        return WatchAnswer();
    }
    // The 0 matches m_awaitedHire, which AllowStart has just cleared.
    Begin(m_request.kind, 0);
}

// At once, or when the hired hero that this start waits for has arrived.
void CGameLineup::Begin(int32_t kind, uint32_t hiredHero) {
    // The kind is compared first, so a reply for another mode leaves the awaited id alone. With
    // the right kind the exchange clears it, and a second reply with the same hired hero finds 0
    // and starts nothing.
    if (kind != m_request.kind || hiredHero != std::exchange(m_awaitedHire, 0)) return;
    SFightTeam team;
    for (size_t slot = 0; slot < m_slots.size(); ++slot) {
        // A hired hero has kNoHero here; his ids and his slot go into team.hire instead.
        team.heroes[slot] = m_slots[slot].rosterIndex;
        if (m_slots[slot].IsHired()) {
            team.hire = {m_slots[slot].memberId, m_slots[slot].heroId, static_cast<int>(slot)};
        }
    }
    const SLineUpRequest request = m_request;
    // WatchAnswer is called on this object after the start, so the reference has to last until
    // then.
    const Ref<Node> alive(this);  // the start may close it
    LineUpKindOf(request.kind).start(request, team);
    WatchAnswer();
}

// The fight begins in the frame of the answer. A window that is still open after that was refused, and the player can
// try again.
void CGameLineup::WatchAnswer() {
    constexpr float kSeconds = 0.1f;
    const auto waits = [] { return App() && !App()->Link().AwaitedReplies().IsEmpty(); };
    // A closed window has nothing to unlock, so the checks end with it.
    if (!IsRunning() || !waits()) return;
    // Looks again every 0.1 seconds, and gives the button back once no reply is outstanding.
    After(kSeconds, [this, waits] { waits() ? WatchAnswer() : AllowStart(true); });
}

// Also forgets a hired hero who was awaited, so his late reply can't begin a fight. With a team
// that can't start, an allowed button is dark but still takes taps, so that StartFighting can tell
// the player the reason.
void CGameLineup::AllowStart(bool allowed) {
    m_awaitedHire = 0;
    Get(kStart).SetEnabled(allowed);
    Get(kStart).SetBright(allowed && !IsLineupHero());
    Get(kStart).SetTouchable(allowed);
}

}  // namespace

bool ChooseLineUp(const SLineUpRequest& request) {
    // that of another fight, because a challenge may come while the player chooses
    if (FindLineUp()) FindLineUp()->CloseUI();
    // The window must exist before SetBattleNode, which writes into the widgets that init has
    // prepared.
    auto* lineUp = OpenWindow<CGameLineup>(kFuncLineUp);
    if (lineUp) lineUp->SetBattleNode(request);
    return lineUp != nullptr;
}

void AllowLineUpStart() {
    if (FindLineUp()) FindLineUp()->AllowStart(true);
}

// The kind is compared so that an answer for one mode doesn't close the line-up of another.
void CloseLineUp(std::initializer_list<EHeroLineUpType> kinds) {
    CGameLineup* lineUp = FindLineUp();
    if (lineUp && std::count(kinds.begin(), kinds.end(), lineUp->GetKind()) > 0) lineUp->CloseUI();
}
