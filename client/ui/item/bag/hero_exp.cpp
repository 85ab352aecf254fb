/*
 * Lets the player spread the pieces of one item over several heroes. A tap on a card opens a
 * chooser for the number, and its answer reaches Feed(), which applies piece after piece to a copy
 * of the hero and counts them in m_fed. HeroShown() prefers that copy, so cards, limits and checks
 * include what was just given, and PiecesLeft() takes the counts in m_fed off the bag's number.
 * SendFed() empties m_fed and passes the counts on under m_itemId, so it must run before that id
 * changes.
 */
#include "client/ui/item/bag/hero_exp.h"

#include <algorithm>
#include <map>
#include <utility>

#include "client/systems/item_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/prompts.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hud/ui_layer.h"
#include "client/ui/item/bag/use_refusal.h"
#include "client/ui/kit/actions.h"
#include "client/ui/kit/count_chooser.h"
#include "client/ui/kit/hero_head.h"
#include "client/ui/kit/roster_order.h"
#include "common/data/level_tables.h"
#include "common/data/npc_table.h"
#include "common/expr/game_expression.h"
#include "common/model/creature/npc.h"
#include "common/model/creature/owned_npc.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/game_host.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

namespace {

enum WidgetTag { kList = 1, kCard = 2, kClose = 100 };
enum CardTag { kHeadPlace = 3, kJob = 4, kExp = 7, kName = 10, kPlus = 11, kGiven = 12, kFace = 30, kHead = 100 };

constexpr int kExpValue = 2;  // the key of what a piece gives, in the item's "ReleaseValue"
constexpr float kFull = 100;
constexpr float kNameRoom = 166;
constexpr Color kGrey{120, 120, 120};
constexpr Color kRefusal{255, 90, 70};

// With 50 of 200 points the bar stands at 50 * 100 / 200 = 25. A level without a row, or one that
// needs nothing, shows a full bar, which also avoids dividing by zero.
float ExpPercent(const CGameNpc& hero) {
    const SHeroUpLevelInfo* row = ResFindHeroUpLevelInfo(hero.data.level);
    return row && row->needExp > 0 ? std::min(kFull, hero.data.exp * kFull / row->needExp) : kFull;
}

// Gives an item of experience to the player's heroes. Each use is visible at once, on a copy of the hero, and is only
// sent when the window closes.
class CGameHeroExp : public CGameBaseLayer {
public:
    CGameHeroExp() : CGameBaseLayer(150) {}
    bool init() override;
    void onExit() override;

    void SetItem(uint32_t itemId);
    void Feed(uint32_t npcId, int pieces);

private:
    struct SFed {
        COwnedNpc copy;  // made with the first piece
        int pieces = 0;
    };

    CGameNpc* HeroShown(uint32_t npcId) const;
    CGameNpc* CopyToFeed(uint32_t npcId);
    int PiecesLeft() const;
    int PiecesFor(const CGameNpc& hero) const;
    void OnHeroTapped(uint32_t npcId);
    bool AddHeroExp(CGameNpc& copy);
    void SendFed();

    void FillCard(CWidgets& card, uint32_t npcId) const;
    void ShowGrowth(uint32_t npcId, int oldLevel);

    uint32_t m_itemId = 0;
    std::vector<uint32_t> m_heroes;  // npc ids, in the order of the list
    std::map<uint32_t, SFed> m_fed;  // by npc id
    CGridList* m_list = nullptr;
};

const RegisterWindow<CGameHeroExp> window(kFuncHeroExp);

void ShowAsFull(Node* cell) {
    CWidgets card(cell);
    card.Get(kFace).CascadeColor(true);
    card.Get(kFace).SetColor(kGrey);
    card.Show(kExp, false);  // the words stand there
    card.SetText(kGiven, LanStringFind("HERO_MAX_EXP"));
    card.Get(kGiven).SetColor(kRefusal);
    FitWidth(card.Get(kGiven), card.Get(kExp).Width());
    // ShowGrowth() fades this text in and out, whereas FillCard() comes here with no fade at all,
    // so the opacity is set outright.
    card.Get(kGiven).SetOpacity(255);
}

bool CGameHeroExp::init() {
    if (!GetUser() || !LoadLayout("res/HeroExp.ExportJson")) return false;
    SetReturn(&Get(kClose));
    // The order is taken once. Cells and taps are indexes into m_heroes, so cards keep their
    // places while heroes gain levels, and the list must be complete before Refill() below.
    for (const int index : SortedRoster()) m_heroes.push_back(GetUser()->GetHeroes().GetHero(index)->GetNpcId());

    const auto fill = [this](CWidgets& card, int index) { FillCard(card, m_heroes[index]); };
    m_list = CGridList::InPlaceOf(Get(kList), Get(kCard), fill);
    m_list->onCellTapped = [this](int index) { OnHeroTapped(m_heroes[index]); };
    m_list->Refill(m_heroes.size());
    return HasAllWidgets();
}

void CGameHeroExp::SetItem(uint32_t itemId) {
    // Pieces counted so far belong to the previous item and have to go out under its id.
    SendFed();
    m_itemId = itemId;
}

// However the window goes, what the player gave stays given.
void CGameHeroExp::onExit() {
    CGameBaseLayer::onExit();
    SendFed();
}

void CGameHeroExp::SendFed() {
    std::map<uint32_t, int> pieces;
    // The exchange empties m_fed before anything is sent, so a later call, such as the one from
    // onExit(), can't send the same pieces again.
    for (const auto& [npcId, fed] : std::exchange(m_fed, {})) {
        // An entry can have no pieces: CopyToFeed() creates it before the first piece is accepted.
        if (fed.pieces > 0) pieces[npcId] = fed.pieces;
    }
    if (ItemSystem()) ItemSystem()->SendUseExpItem(m_itemId, pieces);
}

// Gives the copy once one exists, otherwise the player's own hero, and null if there is neither. A
// pointer to a copy must not be kept beyond SendFed(), which drops the entries.
CGameNpc* CGameHeroExp::HeroShown(uint32_t npcId) const {
    const auto fed = m_fed.find(npcId);
    CGameNpc* copy = fed != m_fed.end() ? fed->second.copy.Get() : nullptr;
    return copy || !GetUser() ? copy : GetUser()->GetHeroes().FindHeroByIndex(npcId);
}

CGameNpc* CGameHeroExp::CopyToFeed(uint32_t npcId) {
    CGameNpc* hero = HeroShown(npcId);
    COwnedNpc& copy = m_fed[npcId].copy;
    // The copy is made once, so further pieces add up on it. If the hero can't be found, the entry
    // stays without a copy, and HeroShown() passes over it.
    if (!copy.Get() && hero) copy.Reset(HeroSystem_Shared()->CreateNpcFromExist(hero));
    return copy.Get();
}

int CGameHeroExp::PiecesLeft() const {
    int left = GetUser()->GetBags().GetItemCount(m_itemId);
    // The given pieces are still in the bag until they are sent. With 30 in the bag, 12 given to
    // one hero and 5 to another, 13 are left.
    for (const auto& [npcId, fed] : m_fed) left -= fed.pieces;
    return left;
}

// How many pieces the hero can take before reaching the player's level. None when the item gives no experience.
int CGameHeroExp::PiecesFor(const CGameNpc& hero) const {
    const CItemBaseClass* item = ItemSystem()->GetItemBaseClass(m_itemId);
    const int64_t exp = item && item->releaseValues.count(kExpValue) ? item->releaseValues.at(kExpValue) : 0;
    // Rounded up, so that the last piece may overshoot: room for 250 points at 100 a piece gives
    // (250 + 99) / 100 = 3. The test for zero also guards the division.
    return exp > 0 ? static_cast<int>((hero.GetCanAddExp(GetUser()) + exp - 1) / exp) : 0;
}

void CGameHeroExp::OnHeroTapped(uint32_t npcId) {
    const CGameNpc* hero = HeroShown(npcId);
    if (!hero || !ItemSystem() || !Hud()) return;
    if (!hero->CanAddExp(0, GetUser())) return ShowToast(LanStringFind("HERO_THAN_USER"));
    if (PiecesLeft() <= 0) return ShowToast(LanStringFind("ITEM_USE_OVER"));
    const int most = std::min(PiecesFor(*hero), PiecesLeft());
    // Reached without a message when the item has no experience value, since PiecesFor() is 0
    // then.
    if (most <= 0) return;

    if (auto* chooser = Hud()->Add(create<CCountChooser>(), kQuestionZ)) {
        // The chooser belongs to the HUD and can outlast this window. Its callback therefore keeps
        // only the id and looks the window up again.
        chooser->Ask(CStarLvHead::CreateHead(*hero, false), 1, most, [npcId](int pieces) {
            if (auto* feeding = FindWindow<CGameHeroExp>(kFuncHeroExp)) feeding->Feed(npcId, pieces);
        });
    }
}

void CGameHeroExp::Feed(uint32_t npcId, int pieces) {
    if (pieces <= 0 || !GetUser() || !ItemSystem()) return;
    CGameNpc* copy = CopyToFeed(npcId);
    if (!copy) return;
    const int oldLevel = copy->GetLevel();
    // A reference into the map, on purpose: AddHeroExp() asks PiecesLeft(), which reads this same
    // count, so it must grow after each accepted piece. The loop ends at the first refusal and
    // keeps what was accepted before it. If 5 are asked for and 3 accepted, a count of 2 becomes
    // 5.
    int& given = m_fed[npcId].pieces;
    const int before = given;
    while (given - before < pieces && AddHeroExp(*copy)) ++given;
    if (given > before) ShowGrowth(npcId, oldLevel);
}

// Applies a single piece to the copy. False means that nothing was applied, and it ends the loop
// in Feed().
bool CGameHeroExp::AddHeroExp(CGameNpc& copy) {
    if (PiecesLeft() <= 0) {
        ShowToast(LanStringFind("ITEM_USE_OVER"));
        return false;
    }
    int grid = -1;
    int count = 1;
    int failed = -1;
    CItemInstance* item = GetUser()->GetBags().GetItemWithIndex(m_itemId, &grid);
    if (!item || !item->itemClass) return false;
    // The check is made against the copy, so it takes account of the pieces given before this one.
    if (!ItemSystem()->CheckUseItem(GetUser(), m_itemId, grid, count, &copy, &failed)) {
        ShowUseRefusal(*item->itemClass, failed);
        return false;
    }
    SExprContent context(GetUser());
    // The item's own expressions do the work. With the copy as their target, the growth lands
    // there and not on the player's hero.
    context.target = &copy;
    context.item = item;
    GameExpr()->ExecuteExprList(item->itemClass->releaseEnd, context);
    return true;
}

void CGameHeroExp::FillCard(CWidgets& card, uint32_t npcId) const {
    const CGameNpc* hero = HeroShown(npcId);
    if (!hero || !hero->GetNpcInfo()) return;
    // ShowGrowth() finds the head by this tag, and without it a visible card would not be
    // animated.
    card.Replace(kHeadPlace, CStarLvHead::CreateHead(*hero, false))->SetTag(kHead);
    card.Get<ImageView>(kJob).SetFrame(GetRoleJobIcon(hero->GetNpcJob()));
    card.Get<LoadingBar>(kExp).SetPercent(ExpPercent(*hero));

    int step = 0;
    const int color = hero->GetColor(&step);
    Widget& name = card.Get(kName);
    Widget& plus = card.Get(kPlus);
    card.SetText(kName, hero->GetNpcInfo()->name);
    card.SetText(kPlus, step > 0 ? FormatText("+%d", step) : "");
    // The order matters: the plus needs its text before its width is known, and the name must be
    // fitted before the plus is placed behind it. If the plus is 26 wide, the name gets 166 - 26 =
    // 140.
    FitWidth(name, kNameRoom - plus.Width());
    plus.SetColor(NpcColorToColor(color));
    plus.SetX(name.Box().Right() + 4);
    if (!hero->CanAddExp(0, GetUser())) ShowAsFull(card.Root());
}

// On the hero's card, if it is visible. A card that becomes visible later shows the current values.
void CGameHeroExp::ShowGrowth(uint32_t npcId, int oldLevel) {
    constexpr float kLongest = 1.5f;
    constexpr float kFillSeconds = 0.1f;
    constexpr float kFlashSeconds = 1.5f;
    const CGameNpc* hero = HeroShown(npcId);
    const auto place = std::find(m_heroes.begin(), m_heroes.end(), npcId);
    // Null while the card is out of view; the animation is skipped then, though the pieces still
    // count.
    Node* cell = m_list->CellAt(static_cast<int>(place - m_heroes.begin()));
    auto* head = cell ? cell->Find<CStarLvHead>(kHead) : nullptr;
    if (!hero || !head) return;

    CWidgets card(cell);
    auto& bar = card.Get<LoadingBar>(kExp);
    const int newLevel = hero->GetLevel();
    // Time for each level gained, shortened so that all levels together take at most 1.5 seconds:
    // 5 levels take 0.1 each, 30 levels take 0.05 each. The max() covers a gain without a new
    // level.
    const float seconds = std::min(kFillSeconds, kLongest / std::max(1, newLevel - oldLevel));
    std::vector<Action> steps;
    // For each new level the bar runs full, drops to zero and the head shows that level. The step
    // after the loop fills the bar to the remaining experience.
    for (int level = oldLevel + 1; level <= newLevel; ++level) {
        steps.push_back(act::FillTo(seconds, kFull));
        steps.push_back(act::Call([&bar, head, level] {
            bar.SetPercent(0);
            head->setLevel(level);
            LvUpAction(head);
        }));
    }
    steps.push_back(act::FillTo(kFillSeconds, ExpPercent(*hero)));
    bar.StopActions();
    head->setLevel(oldLevel);  // the previous animation may still be running
    bar.Run(act::Sequence(std::move(steps)));

    Widget& given = card.Get(kGiven);
    const bool isFull = !hero->CanAddExp(0, GetUser());
    const Action ending = isFull ? act::Call([cell] { ShowAsFull(cell); }) : act::FadeOut(kFillSeconds);
    // The number stays until the levels have run through, and 1.5 seconds more: for 5 levels 0.5 +
    // 1.5 = 2 seconds. Then it fades, or gives way to the words for a full hero.
    const float untilItsEnd = seconds * (newLevel - oldLevel) + kFlashSeconds;
    // The sum of all pieces this hero has in m_fed, not only those of the last tap.
    card.SetText(kGiven, FormatText("x%d", m_fed[npcId].pieces));
    given.StopActions();
    given.Run(act::Sequence({act::FadeIn(0.05f), act::Wait(untilItsEnd), ending}));
}

}  // namespace

void FeedHeroes(uint32_t itemId) {
    if (auto* feeding = OpenWindow<CGameHeroExp>(kFuncHeroExp)) feeding->SetItem(itemId);
}
