/*
 * Keeps a table of the modes' rules by diff, filled and emptied by RegisterStageKind objects and
 * read through StageKindOf.
 */
#include "client/ui/campaign/stage_kind.h"

#include <map>

namespace {

// Built at the first call, so static registrations in other files find it ready.
std::map<int32_t, SStageKind>& Kinds() {
    static std::map<int32_t, SStageKind> kinds;
    return kinds;
}

}  // namespace

const SStageKind& StageKindOf(int32_t diff) {
    static const SStageKind campaign;
    const auto found = Kinds().find(diff);
    return found == Kinds().end() ? campaign : found->second;
}

RegisterStageKind::RegisterStageKind(int32_t diff, const std::function<void(SStageKind&)>& describe) : m_diff(diff) {
    describe(Kinds()[diff]);
}

RegisterStageKind::~RegisterStageKind() {
    Kinds().erase(m_diff);
}
