/*
 * Remembers how long the shared list of the formulas was at the start, and at the end moves
 * everything behind that mark to the caller's list. Nested collectors must therefore end in
 * reverse order.
 */
#include "common/battle/release/damage_collector.h"

#include <algorithm>

#include "common/expr/game_expression.h"

namespace {

int g_collecting = 0;

}  // namespace

CDamageCollector::CDamageCollector(DamageList& list) : m_list(list) {
    DamageList& written = GameExpr()->DamageList();
    // Only the outermost collector drops leftovers. Clearing in a nested one would lose the
    // records of those around it.
    if (g_collecting++ == 0) written.clear();
    m_first = written.size();
}

CDamageCollector::~CDamageCollector() {
    DamageList& written = GameExpr()->DamageList();
    // Keeps the range valid if the shared list has become shorter than the mark.
    const auto first = written.begin() + static_cast<std::ptrdiff_t>(std::min(m_first, written.size()));
    m_list.insert(m_list.end(), first, written.end());
    written.erase(first, written.end());
    --g_collecting;
}
