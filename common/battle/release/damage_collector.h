#pragma once

#include <cstddef>

#include "common/battle/battle_events.h"

// Appends to a list the damage records that formulas write during its life.
//
// Collectors nest, as when a hit's statement starts an effect that strikes at once: each takes only its own records.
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
