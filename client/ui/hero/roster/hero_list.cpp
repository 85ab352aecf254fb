/*
 * Turns the three lists of hero data into table rows and builds cards for them on request.
 * Reloading goes from the data to the rows and then to the table, which asks back through the
 * source methods for row count, sizes and cells. Rows hold copies of the hero entries, so they
 * have to be rebuilt whenever the data is reloaded. Cards are cloned from the samples, filled
 * according to the hero's state and made into buttons.
 */
#include "client/ui/hero/roster/hero_list.h"

#include <algorithm>

#include "client/ui/framework/press.h"
#include "client/ui/hero/roster/hero_card.h"
#include "engine/base/callback.h"

using namespace engine;

namespace {

constexpr float kGap = 5;

}  // namespace

// The table gets this object as its source while still under construction, so loading waits for
// the body, when the data and rows exist.
CGameHeroList::CGameHeroList(Size size, SSamples samples)
    : TableView(size, *this, TableFill::kTopDown), m_samples(std::move(samples)) {
    ReLoadDataAndItem();
}

void CGameHeroList::ReLoadDataAndItem() {
    m_data.reLoadData();
    ReLoadAllItem();
}

bool CGameHeroList::SetHeroType(HeroType type) {
    // Returning here for the current type also keeps the scroll position, since the jump to the
    // top is for a changed list only.
    if (!m_data.SetHeroType(type)) return false;
    ReLoadDataAndItem();
    JumpToTop();
    return true;
}

void CGameHeroList::UpdateHeroInfo(uint32_t npcId) {
    for (size_t row = 0; row < m_rows.size(); ++row) {
        const auto& heroes = m_rows[row].heroes;
        const bool isHere = std::any_of(heroes.begin(), heroes.end(),
                                        [npcId](const HeroItemInfo& hero) { return hero.npcId == npcId; });
        if (isHere) ReloadRow(static_cast<int>(row));
    }
}

void CGameHeroList::ReLoadAllItem() {
    m_rows.clear();
    std::vector<HeroItemInfo> present = m_data.Summonable();
    present.insert(present.end(), m_data.Owned().begin(), m_data.Owned().end());
    AddRows(present);
    if (!m_data.Locked().empty()) {
        // A row without heroes stands for the heading, and it is added only when locked heroes
        // follow.
        m_rows.emplace_back();
        AddRows(m_data.Locked());
    }
    Reload();
}

void CGameHeroList::AddRows(const std::vector<HeroItemInfo>& heroes) {
    // Five heroes make rows of 2, 2 and 1, as std::min stops the last range at the end. An empty
    // list adds no row, which matters because an empty row would show as a heading.
    for (size_t i = 0; i < heroes.size(); i += 2) {
        m_rows.push_back({{heroes.begin() + i, heroes.begin() + std::min(i + 2, heroes.size())}});
    }
}

Size CGameHeroList::tableCellSizeForIndex(TableView&, int index) {
    // Card rows take their height from the owned sample, even if they hold other cards; a
    // summonable and an owned hero can share a row.
    const Widget& sample = m_rows[index].heroes.empty() ? *m_samples.heading : *m_samples.owned;
    return {Width(), sample.Height() + kGap};
}

Ref<TableCell> CGameHeroList::tableCellAtIndex(TableView&, int index) {
    const Ref<TableCell> cell = SpareCell();
    // A spare cell may still hold the cards of an earlier row, so it is emptied before being
    // filled.
    cell->RemoveChildren();
    const std::vector<HeroItemInfo>& heroes = m_rows[index].heroes;
    if (heroes.empty()) {
        if (Widget* heading = cell->Add(m_samples.heading->Clone(), At(0, 0))) heading->SetVisible(true);
    }
    for (size_t i = 0; i < heroes.size(); ++i) AddCard(*cell, heroes[i], i == 1);
    return cell;
}

void CGameHeroList::AddCard(Node& row, const HeroItemInfo& hero, bool isRight) const {
    constexpr float kPressedScale = 0.97f;
    const bool isOwned = hero.state == HeroItemInfo::kOwned;
    Widget* card = row.Add((isOwned ? m_samples.owned : m_samples.other)->Clone());
    if (!card) return;
    // The right card ends at the list's edge: with a width of 600 and a card of 290 it starts at
    // 310, and its middle lies at 455.
    const float left = isRight ? Width() - card->Width() : 0;
    card->Place(At(left + card->Width() / 2, card->Height() / 2).Anchor(kMiddle));
    card->SetVisible(true);
    CWidgets widgets(card);
    if (isOwned) {
        FillOwnedCard(widgets, hero.index);
    } else {
        FillOtherCard(widgets, hero);
    }
    // The entry is captured by value because the row it came from is destroyed when the rows are
    // rebuilt.
    MakeButton(*card, [this, hero] { CallCopy(onTapped, hero); }, {kPressedScale});
}
