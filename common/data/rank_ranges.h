#pragma once

#include <cstdint>

// Tables of rewards only name the last rank of each row. The first rank follows from the row before.
class CRankRanges {
public:
    void Restart() { m_next = 1; }

    // Sets the row's firstRank. False when its lastRank is lower.
    template <class Row>
    bool Continue(Row& row) {
        if (row.lastRank < m_next) return false;
        row.firstRank = static_cast<int>(m_next);
        m_next = int64_t{row.lastRank} + 1;
        return true;
    }

private:
    int64_t m_next = 1;
};

template <class Row>
bool CoversRank(const Row& row, int rank) {
    return row.firstRank <= rank && rank <= row.lastRank;
}
