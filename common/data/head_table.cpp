/*
 * Loads the portrait table and picks the picture for a head id. HeadFrame uses one id for two
 * tables: it asks the npc table first and this one second.
 */
#include "common/data/head_table.h"

#include "common/data/npc_table.h"
#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

constexpr uint32_t kMaxHeadId = 100;

const Column<SShowHead> kColumns[] = {
    {"ID", &SShowHead::id},
    {"vecShowExpr", &SShowHead::conditions},
    {"vecShowError", &SShowHead::errorTexts},
    {"path", &SShowHead::path},
};

class CShowHeadTable : public CGameResTable<SShowHead> {
    ERowResult LoadLine(const QoCsvLine& line, SShowHead& head, bool) override {
        // Checked before the columns are read: 100 passes, 101 is rejected. One rejected row makes
        // the whole load fail, because LoadRows stops there.
        if (line["ID"].Dword() > kMaxHeadId) return RejectRow("CShowHeadTable ID > %u", kMaxHeadId);
        ReadColumns(line, kColumns, head);
        return kRowAccepted;
    }
};

std::unique_ptr<CShowHeadTable> g_heads;

bool LoadOnce(const char* file, ETexts texts, const char* error) {
    // Once the table exists, this returns true without opening the file, so the rows stay in
    // place.
    return g_heads || LoadTable(g_heads, file, texts, error);
}

}  // namespace

const STableSlot kHeadTable = {LoadOnce, SlotOf<g_heads>().unload};

const SShowHead* ResFindShowHead(uint32_t id) {
    return FindRow(g_heads, id);
}

const std::vector<const SShowHead*>* ResAllShowHead() {
    return g_heads ? &g_heads->Rows() : nullptr;
}

std::string HeadFrame(uint32_t headId) {
    const SNpc* hero = ResFindNpc(static_cast<int>(headId));
    const SShowHead* special = ResFindShowHead(headId);
    // A hero wins even when its head is empty: the special head of the same id is then not used,
    // and the default picture is returned.
    const std::string frame = hero ? hero->head : special ? special->path : "";
    return frame.empty() ? "head1000.png" : frame;
}
