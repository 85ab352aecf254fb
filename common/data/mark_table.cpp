/*
 * Loads the bonuses that marks open step by step. A row has four parallel lists: levels,
 * attributes and two kinds of texts. LoadLine accepts it only when they are equally long, so one
 * index is valid in all four.
 */
#include "common/data/mark_table.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;
using qo_lib::QoCsvValue;

namespace {

const Column<SMarkExtraInfo> kColumns[] = {
    {"ID", &SMarkExtraInfo::id},
    {"needlevel", &SMarkExtraInfo::levels},
    {"attr", &SMarkExtraInfo::attributes},
    {"desc", &SMarkExtraInfo::description},
};

void AppendTexts(const QoCsvValue& cell, std::vector<std::string>& texts) {
    // Adds to what the vector already holds. The pieces can be moved because the split list is a
    // temporary that nobody else uses.
    for (std::string& text : SplitList<std::string>(cell.Str(), "@")) texts.push_back(std::move(text));
}

class CResTableMarkExtraInfo : public CGameResTable<SMarkExtraInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SMarkExtraInfo& mark, bool) override {
        ReadColumns(line, kColumns, mark);
        // The two text columns aren't in kColumns, because their cells are split at "@".
        AppendTexts(line["opendesc"], mark.openTexts);
        AppendTexts(line["notopendesc"], mark.lockedTexts);
        const std::pair<const char*, size_t> lists[] = {
            {"notopendesc", mark.lockedTexts.size()},
            {"opendesc", mark.openTexts.size()},
            {"attr", mark.attributes.size()},
        };
        // The number of levels is the measure: three levels with two opening texts reject the row.
        // When several lists differ, the message names the first in the order above.
        for (const auto& [column, count] : lists) {
            if (count == mark.levels.size()) continue;
            return RejectRow("markAttr.csv load error !!! needlevel.size != %s.size where id = %d", column, mark.id);
        }
        return kRowAccepted;
    }
};

std::unique_ptr<CResTableMarkExtraInfo> g_marks;

}  // namespace

const STableSlot kMarkTable = SlotOf<g_marks>();

const SMarkExtraInfo* ResGetMarkExtra(int id) {
    // A negative id wraps around to a large key: -1 becomes 4294967295.
    return FindRow(g_marks, static_cast<uint32_t>(id));
}
