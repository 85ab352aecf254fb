/*
 * Loads the descriptions of maps by ID. Simple columns go through kColumns. The effects of a map
 * are spread over parallel lists in seven columns, which LoadLine joins into one SEffect for each
 * position.
 */
#include "common/data/map_table.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

const Column<SMapInfo> kColumns[] = {
    {"ID", &SMapInfo::id},
    {"width", &SMapInfo::width},
    {"height", &SMapInfo::height},
    {"moveYTop", &SMapInfo::moveYTop},
    {"moveYDown", &SMapInfo::moveYDown},
    {"mapMiddle", &SMapInfo::middle},
    {"plistPath", &SMapInfo::plistPath},
    {"res", &SMapInfo::background},
    {"backMusic", &SMapInfo::music},
};

// Each is a list with one number for every name in the column "effect".
const std::pair<const char*, int SMapInfo::SEffect::*> kEffectColumns[] = {
    {"effectX", &SMapInfo::SEffect::x},     {"effectY", &SMapInfo::SEffect::y},
    {"effectTop", &SMapInfo::SEffect::top}, {"param1", &SMapInfo::SEffect::param1},
    {"param2", &SMapInfo::SEffect::param2}, {"param3", &SMapInfo::SEffect::param3},
};

class CResTableMapInfo : public CGameResTable<SMapInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SMapInfo& map, bool) override {
        ReadColumns(line, kColumns, map);
        std::vector<SMapInfo::SEffect> effects;
        // The names decide how many effects there are. The numbers start at 0 and are filled in
        // column by column below.
        for (const std::string& name : SplitList<std::string>(line["effect"].Str())) effects.push_back({name});
        for (const auto& [column, member] : kEffectColumns) {
            const std::vector<int> numbers = SplitList<int>(line[column].Str());
            // With two names, a column with one or three numbers rejects the row, and with it the
            // file. The equal sizes also keep the index in the loop below within effects.
            if (numbers.size() != effects.size()) {
                return RejectRow("mapinfo.csv load error !!! effect.size not agreement where id = %d", map.id);
            }
            // The member pointer selects the field that belongs to the column, so a new number
            // column only needs a field and an entry in kEffectColumns.
            for (size_t i = 0; i < numbers.size(); ++i) effects[i].*member = numbers[i];
        }
        // Reached only after the six number columns have matched, so a rejected row leaves no
        // half-filled effects in the map.
        map.effects.insert(map.effects.end(), effects.begin(), effects.end());
        return kRowAccepted;
    }
};

std::unique_ptr<CResTableMapInfo> g_maps;

}  // namespace

const STableSlot kMapTable = SlotOf<g_maps>();

const SMapInfo* ResFindMapInfo(uint32_t id) {
    return FindRow(g_maps, id);
}
