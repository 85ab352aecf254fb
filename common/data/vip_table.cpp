/*
 * Loads the VIP levels and works out which level a recharge total has reached. ReadColumns fills
 * the plain fields of a row from kColumns, then LoadLine checks the level and turns handRate into
 * running sums of weights. The rows sit in g_vips, which kVipTable exposes as a table slot and
 * both lookups read, so the table has to be loaded before they can find a level.
 */
#include "common/data/vip_table.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

constexpr uint8_t kMaxVipLevel = 63;

const Column<SVipInfo> kColumns[] = {
    {"ID", &SVipInfo::level},
    {"needRMB", &SVipInfo::needRecharge},
    {"handMaxCount", &SVipInfo::handMaxCount},
    {"babelCount", &SVipInfo::babelCount},
    {"familyCount", &SVipInfo::familyCount},
    {"vecBuyBpDiamond", &SVipInfo::buyBp},
    {"ResetFB", &SVipInfo::resetDungeon},
    {"pondBuy", &SVipInfo::pondBuy},
    {"vecBabelFast", &SVipInfo::babelFast},
    {"vecPveOrvikBuy", &SVipInfo::pveOrvikBuy},
    {"vecWorldBossCD", &SVipInfo::worldBossCd},
    {"vecOrvikBuy", &SVipInfo::orvikBuy},
    {"vecMingBuy", &SVipInfo::miningBuy},
    {"vecLBSBuy", &SVipInfo::lbsBuy},
    {"vecSPBuy", &SVipInfo::skillPointBuy},
    {"vecExploreBuy", &SVipInfo::exploreBuy},
    {"pondReset", &SVipInfo::pondReset},
    {"skillPointMax", &SVipInfo::skillPointMax},
    {"miningPlunder", &SVipInfo::miningPlunder},
    {"intro", &SVipInfo::intro},
    {"worldBossMoneyLow", &SVipInfo::worldBossMoneyLow},
    {"worldBossMoneyRate", &SVipInfo::worldBossMoneyRate},
    {"rechargeReturn", &SVipInfo::rechargeReturn},
};

class CResTableVipInfo : public CGameResTable<SVipInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SVipInfo& vip, bool) override {
        ReadColumns(line, kColumns, vip);
        if (vip.level > kMaxVipLevel) return RejectRow("vip lv max lv error: %d", vip.level);
        // The pairs 1|70 and 2|30 are stored as cumulative weights 70 and 100, and handWeightTotal
        // ends at 100.
        for (const std::string& rate : SplitList<std::string>(line["handRate"].Str())) {
            const std::vector<int> pair = SplitList<int>(rate, "|");  // multiplier, weight
            if (pair.size() != 2) return RejectRow("handRate needs pairs such as 1|70");
            // The sum is checked as it grows, so a total too large for an int rejects the row
            // instead of wrapping.
            if (__builtin_add_overflow(vip.handWeightTotal, pair[1], &vip.handWeightTotal)) {
                return RejectRow("the weights of handRate are too high");
            }
            vip.handRates.push_back({Shorten<uint8_t>(pair[0]), vip.handWeightTotal});
        }
        return kRowAccepted;
    }
};

std::unique_ptr<CResTableVipInfo> g_vips;

}  // namespace

const STableSlot kVipTable = SlotOf<g_vips>();

const SVipInfo* ResFindVipInof(uint8_t level) {
    return FindRow(g_vips, level);
}

uint32_t GetVipLV(uint32_t rechargeTotal) {
    uint32_t reached = 1;
    // Levels must follow each other without a gap from 1, and needRecharge must not fall, because
    // the first missing or too expensive level ends the search. As no row is above kMaxVipLevel,
    // the uint8_t counter stops long before it could wrap.
    for (uint8_t level = 1; const SVipInfo* vip = ResFindVipInof(level); ++level) {
        if (vip->needRecharge > rechargeTotal) break;
        reached = level;
    }
    return reached;
}
