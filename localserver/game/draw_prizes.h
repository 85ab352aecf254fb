#pragma once

#include "common/data/res_table.h"

namespace localserver {

// A row of "draws.csv": a draw's chance for one of these prizes. Rows with heroes hold nothing else.
struct SPrizes {
    bool AreHeroes() const;

    uint32_t id = 0;
    uint8_t draw = 0;        // an ELotteryKind
    std::vector<int> codes;  // of rewards
    uint8_t fewest = 0;
    uint8_t most = 0;
    int weight = 0;
};

// Besides reward codes, "prizes" may hold "heroes2" for all heroes that come with two stars, and "stones2" for their
// soul stones. "without" lists heroes that are left out.
class CPrizeTable : public CGameResTable<SPrizes> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SPrizes& prizes, bool reload) override;
};

}  // namespace localserver
