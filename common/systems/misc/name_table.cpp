/*
 * Loads name parts from a table and joins a random beginning to a random ending.
 */
#include "common/systems/misc/name_table.h"

#include "common/data/resources.h"

namespace {

const Column<SNameInfo> kColumns[] = {
    {"na", &SNameInfo::beginning},
    {"me", &SNameInfo::ending},
};

}  // namespace

ERowResult CRoleNameTable::LoadLine(const qo_lib::QoCsvLine& line, SNameInfo& row, bool) {
    ReadColumns(line, kColumns, row);
    return kRowAccepted;
}

std::string CRoleNameTable::GetRandomName() const {
    if (Rows().empty()) return {};
    const auto draw = [this] { return Rows()[RandomNumber(1, static_cast<int>(Rows().size())) - 1]; };
    const SNameInfo* first = draw();
    // The second draw is independent of the first, so 3 rows can give 9 pairs.
    return first->beginning + draw()->ending;
}
