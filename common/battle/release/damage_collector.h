#pragma once

#include <cstddef>

#include "common/battle/battle_events.h"

// Collects the damage records that formulas write while this object exists, and appends them to a list.
//
// Collectors can be nested, for example when a hit starts an effect that does damage at once. Each one only gets its
// own records.
class CDamageCollector {
public:
    explicit CDamageCollector(DamageList& list);
    CDamageCollector(const CDamageCollector&) = delete;
    CDamageCollector& operator=(const CDamageCollector&) = delete;
    ~CDamageCollector();

private:
    DamageList& m_list;
    size_t m_first = 0;
};
