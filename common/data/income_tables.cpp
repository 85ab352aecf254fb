/*
 * Holds three independent tables: sign-in rewards, gold for diamonds and payments of the growth
 * fund. The first two only copy columns into fields. The growth table also sorts its rows into two
 * lists while it loads, and GetAllGrow returns one of them.
 */
#include "common/data/income_tables.h"

#include <array>

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

constexpr int kGrowthIdLimit = 128;

const Column<SRegisterInfo> kRegisterColumns[] = {
    {"ID", &SRegisterInfo::id},
    {"month", &SRegisterInfo::month},
    {"day", &SRegisterInfo::day},
    {"needvip", &SRegisterInfo::needVip},
    {"showRewardIcon", &SRegisterInfo::showRewardIcon},
    {"showRewardNum", &SRegisterInfo::showRewardNum},
    {"reward", &SRegisterInfo::reward},
    {"vipreward", &SRegisterInfo::vipReward},
};

const Column<SGoldHand> kGoldHandColumns[] = {
    {"ID", &SGoldHand::use},
    {"needRMB", &SGoldHand::diamonds},
    {"getGold", &SGoldHand::gold},
};

const Column<SGrowth> kGrowthColumns[] = {
    {"ID", &SGrowth::id},       {"icon", &SGrowth::icon}, {"type", &SGrowth::type}, {"diamond", &SGrowth::diamonds},
    {"limit", &SGrowth::limit},
};

class CResTableGrowInfo : public CGameResTable<SGrowth> {
public:
    // The index is a comparison, so type 0 gives list 0, while 1, 2 or 255 give list 1. No type
    // can reach outside the array.
    std::vector<const SGrowth*>& OfType(uint8_t type) { return m_lists[type != 0]; }

    void OnPreReload() override {
        CGameResTable::OnPreReload();
        // The lists point to rows, and LoadLine inserts a pointer whenever it accepts a row.
        // Without this, a reload would list the same rows twice.
        m_lists = {};
    }

private:
    ERowResult LoadLine(const QoCsvLine& line, SGrowth& growth, bool) override {
        ReadColumns(line, kGrowthColumns, growth);
        // Accepts 127 and rejects 128. The check stands before the insertion, so a rejected row
        // never gets into a list.
        if (growth.id >= kGrowthIdLimit) return RejectRow("growth id > %d", kGrowthIdLimit);
        std::vector<const SGrowth*>& list = OfType(growth.type);
        // Inserting at the front reverses the file order: rows 1, 2, 3 of one type are listed as
        // 3, 2, 1.
        list.insert(list.begin(), &growth);
        return kRowAccepted;
    }

    std::array<std::vector<const SGrowth*>, 2> m_lists;
};

using CResTableRegisterInfo = CColumnTable<SRegisterInfo, kRegisterColumns>;
using CResTableGoldHand = CColumnTable<SGoldHand, kGoldHandColumns>;

std::unique_ptr<CResTableRegisterInfo> g_signIns;
std::unique_ptr<CResTableGoldHand> g_goldHand;
std::unique_ptr<CResTableGrowInfo> g_growth;

}  // namespace

const STableSlot kRegisterTable = SlotOf<g_signIns>();
const STableSlot kGoldHandTable = SlotOf<g_goldHand>();
const STableSlot kGrowthTable = SlotOf<g_growth>();

const SRegisterInfo* ResFindRegisterInfo(uint32_t id) {
    return FindRow(g_signIns, id);
}

const SGoldHand* ResFindGoldHand(uint32_t use) {
    return FindRow(g_goldHand, use);
}

const SGrowth* ResFindGrowInfo(uint32_t id) {
    return FindRow(g_growth, id);
}

const std::vector<const SGrowth*>& GetAllGrow(uint8_t type) {
    // The function returns a reference, so it needs a list even when there is no table; AllRows
    // supplies it.
    return g_growth ? g_growth->OfType(type) : AllRows(g_growth);
}
