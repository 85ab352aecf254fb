#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "client/ui/hero/roster/hero_data.h"
#include "engine/scrolling/table_view.h"
#include "engine/widgets/widget.h"

// The cards of all heroes in rows of two: those that can be summoned, then the player's own, and the locked ones under
// a heading. Only the visible rows have cards.
class CGameHeroList : private engine::TableSource, public engine::TableView {
public:
    struct SSamples {
        engine::Ref<engine::Widget> owned;
        engine::Ref<engine::Widget> other;
        engine::Ref<engine::Widget> heading;
    };

    CGameHeroList(engine::Size size, SSamples samples);

    void ReLoadDataAndItem();             // after any change of the player's heroes
    void UpdateHeroInfo(uint32_t npcId);  // after a change of that hero alone
    bool SetHeroType(HeroType type);      // from its top; does nothing and returns false for the current one
    HeroType GetHeroType() const { return m_data.GetHeroType(); }

    std::function<void(const HeroItemInfo& hero)> onTapped;

private:
    struct SRow {
        std::vector<HeroItemInfo> heroes;  // none for the heading
    };

    void ReLoadAllItem();
    void AddRows(const std::vector<HeroItemInfo>& heroes);
    void AddCard(engine::Node& row, const HeroItemInfo& hero, bool isRight) const;

    int numberOfCellsInTableView(TableView&) override { return static_cast<int>(m_rows.size()); }
    engine::Size tableCellSizeForIndex(TableView&, int index) override;
    engine::Ref<engine::TableCell> tableCellAtIndex(TableView&, int index) override;

    const SSamples m_samples;
    CGameHeroData m_data;
    std::vector<SRow> m_rows;
};
