/*
 * Fills a row of the server areas from its named columns and rejects a range that runs backwards;
 * 5 to 5 passes as an area of one server.
 */
#include "client/data/area_table.h"

namespace {

const Column<AreaInfo> kColumns[] = {
    {"ID", &AreaInfo::id},
    {"name", &AreaInfo::name},
    {"startArea", &AreaInfo::firstServer},
    {"endArea", &AreaInfo::lastServer},
};

}  // namespace

ERowResult CResTableArea::LoadLine(const qo_lib::QoCsvLine& line, AreaInfo& area, bool) {
    ReadColumns(line, kColumns, area);
    return area.firstServer <= area.lastServer ? kRowAccepted : RejectRow("startArea lies behind endArea");
}
