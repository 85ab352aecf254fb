/*
 * Keeps the rules of each mode in one map, which RegisterLineUp objects fill and LineUpKindOf
 * reads; an unknown type gets default rules without a start.
 */
#include <map>

#include "client/ui/line_up/line_up.h"

namespace {

std::map<EHeroLineUpType, SLineUpKind>& Kinds() {
    // Created on first use, because registrations in other files may run before this file's
    // globals exist.
    static std::map<EHeroLineUpType, SLineUpKind> kinds;
    return kinds;
}

}  // namespace

const SLineUpKind& LineUpKindOf(EHeroLineUpType type) {
    static const SLineUpKind kUnknown;
    const auto found = Kinds().find(type);
    return found == Kinds().end() ? kUnknown : found->second;
}

RegisterLineUp::RegisterLineUp(EHeroLineUpType type, const std::function<void(SLineUpKind&)>& describe) : m_type(type) {
    // Resets the entry first, so describe begins with the defaults.
    describe(Kinds()[type] = {});
}

RegisterLineUp::~RegisterLineUp() {
    Kinds().erase(m_type);
}
