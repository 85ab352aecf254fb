// The garrison: the player's six places for heroes that the family can hire, and the heroes of all members.

#include "client/core/reactions.h"
#include "client/systems/family_client.h"
#include "client/systems/garrison_client.h"
#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/tabs.h"
#include "client/ui/framework/windows.h"
#include "client/ui/hero/detail/role_layer.h"
#include "client/ui/kit/hero_picker.h"
#include "client/ui/kit/text_tools.h"
#include "common/data/npc_table.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

// clang-format off
enum WidgetTag {
    kClose = 50, kOwnTab = 43, kAllTab = 45, kOwnPage = 3, kAllPage = 4, kCount = 5,
    kOwnList = 9, kOwnRow = 10, kAllList = 8, kAllCell = 11, kNobody = 12,
};
enum RowTag { kPlaced = 20, kHead = 21, kIncome = 22, kTime = 23, kCallBack = 24, kFree = 30, kShare = 31,
              kLocked = 40, kNeed = 41 };
enum CellTag { kOwner = 60, kCellHead = 61, kPrice = 62 };
// clang-format on

constexpr float kOwnerWidth = 168;
constexpr int kHour = 3600;
constexpr int kMinute = 60;

// The result is empty when the hero's id has no row in the table.
Ref<CStarLvHead> HeadOf(const FamilyGarrisonInfo& place) {
    const SNpc* row = ResFindNpc(static_cast<int>(place.heroId));
    return row ? CStarLvHead::CreateHead(row->head, place.color, row->campType, place.star, place.level, false)
               : Ref<CStarLvHead>();
}

// A place whose hero is missing from the table counts as not held, so it is neither counted nor
// offered, and HeadOf has a row for the places that pass.
bool IsHeld(const FamilyGarrisonInfo& place) {
    return !place.IsEmpty() && ResFindNpc(static_cast<int>(place.heroId));
}

// The choice of a hero for a free place.
class FamilyChangeHeroUI : public CHeroPicker {
public:
    // Called after the window has opened; Choose reads the place when the player picks a hero.
    void SetPlace(uint8_t place) { m_place = place; }

private:
    bool IsBefore(const CGameNpc& a, const CGameNpc& b) const override { return change_hero_sort(a, b); }
    bool MayChoose(const CGameNpc& hero) const override { return hero.stayState == kStayFree; }
    // Goes with MayChoose: a hero who can be chosen has no note, the others say where they are.
    // Whatever is neither free nor in the garrison gets the mining text.
    std::string Note(const CGameNpc& hero) const override {
        if (hero.stayState == kStayFree) return {};
        return LanStringFind(hero.stayState == kStayGarrison ? "UI_FAMILY_ZHUSHOU" : "UI_LINEUP_MINING");
    }
    void Choose(CGameNpc& hero) override {
        // The request names the hero by its position in the roster, which is looked up at the
        // moment of the choice.
        int rosterPosition = 0;
        GetUser()->GetHeroes().FindHero(hero.GetObjId(), &rosterPosition);
        Garrisons()->Send_SetHero(m_place, rosterPosition);
    }

    uint8_t m_place = 0;
};

// Shows two lists built from the family record: the player's own places and the heroes of all
// members. OpenUI rebuilds both and serves as the refresh too; it does not touch the tabs, so the
// player stays on the same page. The rows and cells keep indexes and ids, and look the record up
// again when they are filled.
class FamilyGarrisonUI : public CGameBaseLayer {
public:
    bool init() override;
    void OpenUI() override;

private:
    // Ids instead of pointers, because the family record can change between building the list and
    // filling or tapping a cell.
    struct SOffer {
        uint64_t memberId;
        uint32_t heroId;
    };

    void ShowPage(bool own);
    // The place is an index into the member's garrison, not the row's position on the screen;
    // m_places translates between them.
    void FillRow(CWidgets& row, int place) const;
    void FillCell(CWidgets& cell, const SOffer& offer) const;

    CTabs m_tabs;
    CGridList* m_ownList = nullptr;
    CGridList* m_allList = nullptr;
    std::vector<int> m_places;  // the occupied ones first, then the free ones, then the locked ones
    // Includes the player's own heroes. A cell's index is an index into this vector.
    std::vector<SOffer> m_offers;
};

const RegisterWindow<FamilyGarrisonUI> window(kFuncFamilyGarrison);
const RegisterWindow<FamilyChangeHeroUI> heroWindow(kFuncGarrisonHero);

void Refresh() {
    if (CGameBaseLayer* garrison = FindWindow(kFuncFamilyGarrison)) garrison->OpenUI();
}

const RegisterReactions reactions("garrison", [](CReactions& on) {
    on.Event(CEV_GARRISON, Refresh);
    on.Event(CEV_FAMILY_MEMBERS, Refresh);
    on.Event(CEV_GARRISON_HERO, [](CGameNpc* hero) { ShowOtherHero(*hero); });
});

bool FamilyGarrisonUI::init() {
    LoadPlist({"res/plist/garrison.plist"});
    if (!GetUser() || !LoadLayout("res/family_garrison.ExportJson")) return false;
    SetReturn(&Get(kClose));
    // The callbacks index the vectors unchecked. This holds because OpenUI fills a vector first
    // and then calls Refill with its size.
    m_ownList = CGridList::InPlaceOf(Get(kOwnList), Get(kOwnRow),
                                     [this](CWidgets& row, int index) { FillRow(row, m_places[index]); });
    m_allList = CGridList::InPlaceOf(Get(kAllList), Get(kAllCell),
                                     [this](CWidgets& cell, int index) { FillCell(cell, m_offers[index]); });
    m_allList->onCellTapped = [this](int index) {
        Garrisons()->Send_GetHeroInfo(m_offers[index].memberId, m_offers[index].heroId);
    };
    m_tabs.Add(Get<ImageView>(kOwnTab), [this] { ShowPage(true); });
    m_tabs.Add(Get<ImageView>(kAllTab), [this] {
        // What is already known appears at once, while the request asks the server for newer data.
        ShowPage(false);
        FamilyMgrSystem()->Send_OpenFamily();
    });
    ShowPage(true);
    // Fills both lists for the first time, so the lists and tabs above must exist by now.
    OpenUI();
    return HasAllWidgets();
}

void FamilyGarrisonUI::ShowPage(bool own) {
    Show(kOwnPage, own);
    Show(kAllPage, !own);
}

void FamilyGarrisonUI::OpenUI() {
    const CGameUser* user = GetUser();
    const FamilyMemberInfo* self = user ? FindOwnFamilyMember(*user) : nullptr;
    if (!self) return CloseSoon();  // the player has no family any more

    // Being held is tested before the conditions, so a place with a hero comes first even if the
    // player no longer meets what it requires.
    const auto rankOf = [&](int place) {
        if (IsHeld(self->garrison[place])) return 0;
        return self->garrison[place].CheckCanSetHero(*user) == FamilyGarrisonInfo::kOpen ? 1 : 2;
    };
    m_places.clear();
    for (int place = 0; place < FamilyMemberInfo::kGarrisonSlots; ++place) m_places.push_back(place);
    // Stable, so places of the same rank keep their order. With a hero in place 3 only, and 4 and
    // 5 locked, the rows show 3, 0, 1, 2, 4, 5.
    std::stable_sort(m_places.begin(), m_places.end(), [&](int a, int b) { return rankOf(a) < rankOf(b); });
    const auto held = std::count_if(self->garrison.begin(), self->garrison.end(), IsHeld);
    SetText(kCount, FormatText("%d/%d", static_cast<int>(held), FamilyMemberInfo::kGarrisonSlots));
    m_ownList->Refill(m_places.size());

    m_offers.clear();
    // Flattens the places of all members into one list; a member with two heroes in the garrison
    // gives two cells.
    for (const FamilyInfo::Member& member : user->family.record->members) {
        for (const FamilyGarrisonInfo& place : member->garrison) {
            if (IsHeld(place)) m_offers.push_back({member->id, place.heroId});
        }
    }
    m_allList->Refill(m_offers.size());
    Show(kNobody, m_offers.empty());
}

// Shows one of three states: a placed hero, a free place or a locked one. The record is looked up
// anew, and the row hides if the player is no longer a member.
void FamilyGarrisonUI::FillRow(CWidgets& row, int place) const {
    const FamilyMemberInfo* self = GetUser() ? FindOwnFamilyMember(*GetUser()) : nullptr;
    if (!self) return row.Root()->SetVisible(false);
    const FamilyGarrisonInfo& held = self->garrison[place];
    const auto check = held.CheckCanSetHero(*GetUser());
    const bool isHeld = IsHeld(held);
    // Exactly one of the three parts is visible. The branches below test in the same order, so
    // they fill the part that shows.
    row.Show(kPlaced, isHeld);
    row.Show(kFree, !isHeld && check == FamilyGarrisonInfo::kOpen);
    row.Show(kLocked, !isHeld && check != FamilyGarrisonInfo::kOpen);
    if (isHeld) {
        // The server's time may lie just before setTime. Without the max the unsigned difference
        // would wrap: 998 - 1000 would give over four billion seconds instead of 0.
        const uint32_t seconds = std::max(GetServerTime(), held.setTime) - held.setTime;
        row.Replace(kHead, HeadOf(held));
        row.SetText(kIncome, numToThreeString(held.GetGarrisonMoney()));
        // 7500 seconds give 2 hours, and the remaining 300 seconds give 5 minutes.
        row.SetText(kTime, FormatText(LanStringFind("UI_FAMILY_TEXT_TIME2"), static_cast<int>(seconds / kHour),
                                      static_cast<int>(seconds % kHour / kMinute)));
        row.OnTap(kCallBack, [place] { Garrisons()->Send_CallBackHero(static_cast<uint8_t>(place)); });
    } else if (check == FamilyGarrisonInfo::kOpen) {
        // The rate is a fraction shown in percent. Adding 0.5 rounds it: 0.29 * 100 may come out
        // just below 29, and the bare cast would show 28.
        row.Format(kShare, static_cast<int>(held.divideRate * 100 + 0.5));
        row.OnTap(kFree, [place] {
            // The window must exist before it can be told the place, and opening it may fail.
            if (auto* chooser = OpenWindow<FamilyChangeHeroUI>(kFuncGarrisonHero)) {
                chooser->SetPlace(static_cast<uint8_t>(place));
            }
        });
    } else {
        // Any other reason than the VIP level is shown as a family level that is too low.
        const bool needsVip = check == FamilyGarrisonInfo::kVipTooLow;
        const char* text = LanStringFind(needsVip ? "UI_FAMILY_GARRISON_NONE_VIP" : "UI_FAMILY_GARRISON_NONE_FAMILY");
        row.SetText(kNeed, FormatText(text, needsVip ? int{held.needVip} : int{held.needFamilyLevel}));
    }
}

void FamilyGarrisonUI::FillCell(CWidgets& cell, const SOffer& offer) const {
    // The hero may have left the garrison since the list was built; then the cell hides. Otherwise
    // the price and the head come from the current record, not from the offer.
    const FamilyGarrisonInfo* place = GetUser() ? FindGarrison(*GetUser(), offer.memberId, offer.heroId) : nullptr;
    if (!place) return cell.Root()->SetVisible(false);
    cell.SetText(kOwner, GetUser()->family.record->FindMember(offer.memberId)->name);
    FitWidth(cell.Get(kOwner), kOwnerWidth);
    cell.Replace(kCellHead, HeadOf(*place));
    cell.Format(kPrice, place->price);
}

}  // namespace
