/*
 * Lists the player's heroes in a grid and hands the tapped one to the derived class. Refresh sorts
 * and filters the roster into m_npcIds, and FillCell gets indexes into that list, so it has to be
 * complete before Refill. Ids are kept instead of pointers, and each use looks the hero up again.
 */
#include "client/ui/kit/hero_picker.h"

#include <algorithm>

#include "client/ui/framework/grid_list.h"
#include "client/ui/framework/marks.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/game_host.h"

using namespace engine;

namespace {

enum WidgetTag { kClose = 1, kGrid = 2, kSample = 20 };
enum SampleTag { kHead = 21, kNotePlate = 22, kNote = 23 };

constexpr float kNoteWidth = 84;
constexpr Color kBusyShade{100, 100, 100};

CGameNpc* HeroOf(uint32_t npcId) {
    return GetUser() ? GetUser()->GetHeroes().FindHeroByIndex(npcId) : nullptr;
}

}  // namespace

bool CHeroPicker::init() {
    LoadPlist({"res/plist/item_detail.plist"});
    if (!LoadLayout("res/hero_picker.ExportJson")) return false;
    SetReturn(&Get(kClose));
    m_grid = CGridList::InPlaceOf(Get(kGrid), Get(kSample), [this](CWidgets& cell, int i) { FillCell(cell, i); });
    m_grid->onCellTapped = [this](int index) {
        CGameNpc* hero = HeroOf(m_npcIds[index]);
        // A hero that may not be chosen keeps the dialog open, while one that is no longer found
        // closes it without a choice.
        if (hero && !MayChoose(*hero)) return;
        if (hero) Choose(*hero);
        CloseSoon();
    };
    Refresh();
    return HasAllWidgets();
}

void CHeroPicker::Refresh() {
    std::vector<CGameNpc*> heroes = GetUser()->GetHeroes().Heroes();
    std::sort(heroes.begin(), heroes.end(), [this](auto* a, auto* b) { return IsBefore(*a, *b); });
    m_npcIds.clear();
    for (const CGameNpc* hero : heroes) {
        if (IsListed(*hero)) m_npcIds.push_back(hero->GetNpcId());
    }
    m_grid->Refill(m_npcIds.size());
    // Points the guide at a hero with a note. With several, the last one that has a cell wins;
    // with none, the old position stays.
    for (size_t i = 0; i < m_npcIds.size(); ++i) {
        const Node* cell = m_grid->CellAt(static_cast<int>(i));
        if (cell && !Note(*HeroOf(m_npcIds[i])).empty()) g_guideEffectPos = cell->ToWorld(cell->Middle());
    }
}

void CHeroPicker::FillCell(CWidgets& cell, int index) const {
    const CGameNpc* hero = HeroOf(m_npcIds[index]);
    if (!hero) return cell.Root()->SetVisible(false);
    const Ref<CHeroHead> head = MakeHead(*hero);
    if (!MayChoose(*hero)) head->SetColorMask(kBusyShade);
    cell.Replace(kHead, head);
    const std::string note = Note(*hero);
    cell.Show(kNotePlate, !note.empty());
    cell.SetText(kNote, note);
    FitWidth(cell.Get(kNote), kNoteWidth);
}
