#include "client/ui/line_up/line_up.h"

#include <algorithm>
#include <map>

#include "client/core/client_events.h"
#include "client/core/reactions.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/roster_order.h"
#include "client/ui/kit/ui_text.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/image_view.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kFirstTab = 0, kStart = 8, kStartCaption = 9, kList = 10, kSample = 30, kHeadPlace = 31,
    kFirstSlot = 101, kPower = 107,
};
// clang-format on

constexpr int kTabCount = 4;  // all heroes, then those of each place
constexpr float kFlight = 0.2f;
constexpr float kHeadScale = 0.95f;

CGameNpc* HeroAt(int index) {
    return GetUser() ? GetUser()->GetHeroes().GetHero(index) : nullptr;
}

int PlaceOf(int heroIndex) {  // 0 is the front
    const CGameNpc* hero = HeroAt(heroIndex);
    return hero && hero->GetNpcInfo() ? hero->GetNpcInfo()->type : 0;
}

void PutMask(Node& head, const char* textKey) {
    Node& mask = head.Put<Sprite>(At(head.Middle()).Z(10), "decorate_26.png");
    if (!textKey) {
        mask.Put<Sprite>(At(mask.Middle()).Scale(1.3f), "decorate_24.png");
        return;
    }
    auto& text = mask.Put<CGameUiText>(At(mask.Middle()), LanStringFind(textKey),
                                       TextStyle(22).Outlined().Wrapped(98).Aligned(Align::kCentre));
    FitText(text, {98, 90});
}

void PutShape(Node& head, const SLineUpKind::SShape& shape) {
    constexpr std::pair<const char*, float> kBars[] = {{"progress_04.png", 8}, {"progress_03.png", -2}};
    const float shares[] = {shape.hitPoints, static_cast<float>(shape.fury) / CGameCreature::kMaxFury};
    for (size_t i = 0; i < std::size(kBars); ++i) {
        const Vec2 place{head.Width() / 2, kBars[i].second};
        head.Put<Sprite>(At(place).Z(10), "rim_03.png");
        head.Put<LoadingBar>(At(place).Z(11), kBars[i].first).SetPercent(std::clamp(shares[i], 0.f, 1.f) * 100);
    }
}

// The window in which the player chooses up to five heroes. They stand from the front to the back, in the order of
// their places; those of one place in the order in which he chose them. It keeps roster indices.
class CGameLineup : public CGameBaseLayer {
public:
    bool init() override;
    void CloseUI() override;

    void SetBattleNode(const SLineUpRequest& request);
    void Refresh();  // the roster has been read anew

private:
    void UpDataScrollView(int tab);
    void FillCell(CWidgets& cell, int heroIndex) const;
    const char* BarredBy(const CGameNpc& hero) const;
    bool IsChosen(int heroIndex) const { return std::count(m_slots.begin(), m_slots.end(), heroIndex) > 0; }
    void TapHero(int cellIndex);
    void AddSelectMark(int heroIndex);
    void RemoveUpHero(int slot);
    void ShowSlots(std::optional<Vec2> from);
    void StartFighting();
    void AllowStart(bool allowed);

    SLineUpRequest m_request;
    std::vector<int> m_slots;  // filled ones only
    std::vector<int> m_listed;
    std::map<int, Node*> m_heads;  // in the slots, by hero
    CTabs m_tabs;
    CGridList* m_list = nullptr;
};

const RegisterWindow<CGameLineup> window(kFuncLineUp);

const RegisterReactions reactions("line-up", [](CReactions& on) {
    on.Event(CEV_USER_UPDATED, [] {
        if (auto* lineUp = FindWindow<CGameLineup>(kFuncLineUp)) lineUp->Refresh();
    });
});

bool CGameLineup::init() {
    LoadPlist({"res/plist/lineup.plist", "res/plist/roster_hall.plist"});
    scaleToWinSize(Put<Sprite>(At(Middle()), "roster_hall.png"));
    if (!GetUser() || !LoadLayout("res/Lineup_1.ExportJson")) return false;
    CoverUserInfo();
    SetReturn("button_18.png");
    ReturnBreathingLight();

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

void CGameLineup::CloseUI() {
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    CGameBaseLayer::CloseUI();
    if (kind.onClosed) kind.onClosed();
}

void CGameLineup::SetBattleNode(const SLineUpRequest& request) {
    m_request = request;
    const SLineUpKind& kind = LineUpKindOf(request.kind);
    SetText(kStartCaption, LanStringFind(kind.startKey));
    const LineUp saved = kind.saved ? kind.saved(*GetUser()) : kEmptyLineUp;
    m_slots.clear();
    for (const int32_t index : saved) {
        const bool isLent = index == CHeroContainer::kHelpHeroIndex;
        if (HeroAt(index) && !IsChosen(index) && (!isLent || kind.lendsHelpHero)) m_slots.push_back(index);
    }
    std::stable_sort(m_slots.begin(), m_slots.end(), [](int a, int b) { return PlaceOf(a) < PlaceOf(b); });
    UpDataScrollView(0);
    ShowSlots({});
}

void CGameLineup::Refresh() {
    const auto isGone = [](int index) { return !HeroAt(index); };
    m_slots.erase(std::remove_if(m_slots.begin(), m_slots.end(), isGone), m_slots.end());
    for (const auto& [index, head] : m_heads) head->Remove();
    m_heads.clear();
    UpDataScrollView(m_tabs.Chosen());
    ShowSlots({});
    AllowStart(true);  // a start that got him nowhere went down with the connection
}

void CGameLineup::UpDataScrollView(int tab) {
    m_listed.clear();
    if (LineUpKindOf(m_request.kind).lendsHelpHero && HeroAt(CHeroContainer::kHelpHeroIndex)) {
        m_listed.push_back(CHeroContainer::kHelpHeroIndex);
    }
    for (const int index : SortedRoster()) m_listed.push_back(index);
    const auto isElsewhere = [tab](int index) { return tab != 0 && PlaceOf(index) != tab - 1; };
    m_listed.erase(std::remove_if(m_listed.begin(), m_listed.end(), isElsewhere), m_listed.end());
    m_list->Refill(m_listed.size());
}

const char* CGameLineup::BarredBy(const CGameNpc& hero) const {
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    if (const char* reason = kind.barredBy ? kind.barredBy(hero) : nullptr) return reason;
    return kind.lowestLevel && hero.GetLevel() < kind.lowestLevel() ? "UI_LINEUP_NOT_LEVEL" : nullptr;
}

void CGameLineup::FillCell(CWidgets& cell, int heroIndex) const {
    const CGameNpc* hero = HeroAt(heroIndex);
    Node& place = cell.Get(kHeadPlace);
    auto* head = hero ? place.Add(CStarLvHead::CreateHead(*hero, false), At(place.Middle())) : nullptr;
    if (!head) return;
    auto& name = head->Put<CGameUiText>(At(head->Width() / 2, -16), hero->GetNpcInfo()->name, TextStyle(20).Outlined());
    FitWidth(name, 132);
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    if (const auto shape = kind.shape ? kind.shape(*hero) : std::nullopt) PutShape(*head, *shape);
    if (const char* reason = BarredBy(*hero)) {
        PutMask(*head, reason);
    } else if (IsChosen(heroIndex)) {
        PutMask(*head, nullptr);
    }
}

void CGameLineup::TapHero(int cellIndex) {
    if (cellIndex < 0 || cellIndex >= static_cast<int>(m_listed.size())) return;
    const int heroIndex = m_listed[cellIndex];
    const CGameNpc* hero = HeroAt(heroIndex);
    if (!hero || BarredBy(*hero) || IsChosen(heroIndex) || m_slots.size() >= kLineUpSize) return;
    const Node* cell = m_list->CellAt(cellIndex);
    const std::optional<Vec2> from = cell ? std::optional(cell->ToWorld(cell->Middle())) : std::nullopt;
    AddSelectMark(heroIndex);
    m_list->Refill(m_listed.size());
    ShowSlots(from);
}

void CGameLineup::AddSelectMark(int heroIndex) {
    const auto isBehind = [place = PlaceOf(heroIndex)](int other) { return PlaceOf(other) > place; };
    m_slots.insert(std::find_if(m_slots.begin(), m_slots.end(), isBehind), heroIndex);
}

void CGameLineup::RemoveUpHero(int slot) {
    if (slot < 0 || slot >= static_cast<int>(m_slots.size())) return;
    const int heroIndex = m_slots[slot];
    m_slots.erase(m_slots.begin() + slot);
    if (const auto head = m_heads.find(heroIndex); head != m_heads.end()) {
        head->second->CascadeOpacity(true);
        head->second->Run(
            act::Sequence({act::Together({act::MoveBy(kFlight, {0, 90}), act::FadeOut(kFlight)}), act::Remove()}));
        m_heads.erase(head);
    }
    m_list->Refill(m_listed.size());
    ShowSlots({});
}

// A new head flies in from its place in the list; the others close up.
void CGameLineup::ShowSlots(std::optional<Vec2> from) {
    int power = 0;
    for (size_t slot = 0; slot < m_slots.size(); ++slot) {
        CGameNpc* hero = HeroAt(m_slots[slot]);
        if (!hero) continue;
        hero->data.Recompute();
        power += hero->GetHeroCombat();
        const Vec2 place = Get(kFirstSlot + static_cast<int>(slot)).Position();
        Node*& head = m_heads[m_slots[slot]];
        if (!head) {
            const Vec2 start = from ? Root()->ToLocal(*from) : place;
            head = Root()->Add(CStarLvHead::CreateHead(*hero, false), At(start).Scale(kHeadScale).Z(3));
        }
        if (!head) {
            m_heads.erase(m_slots[slot]);
            continue;
        }
        head->StopActions();
        head->Run(act::MoveTo(kFlight, place));
    }
    SetText(kPower, std::to_string(power));
}

void CGameLineup::StartFighting() {
    const SLineUpKind& kind = LineUpKindOf(m_request.kind);
    if (m_slots.empty()) {
        Confirm(this, LanStringFind("LINEUP_NO_HERO"));
        return;
    }
    if (!kind.start) return;
    LineUp heroes = kEmptyLineUp;
    std::copy(m_slots.begin(), m_slots.end(), heroes.begin());
    AllowStart(false);  // each opening starts at most once
    const SLineUpRequest request = m_request;
    const auto start = kind.start;  // it may close this window
    start(request, heroes);
}

void CGameLineup::AllowStart(bool allowed) {
    Get(kStart).SetEnabled(allowed);
    Get(kStart).SetTouchable(allowed);
}

}  // namespace

bool ChooseLineUp(const SLineUpRequest& request) {
    auto* lineUp = OpenWindow<CGameLineup>(kFuncLineUp);
    if (lineUp) lineUp->SetBattleNode(request);
    return lineUp != nullptr;
}
