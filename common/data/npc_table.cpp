/*
 * Loads heroes and monsters. LoadLine copies the simple columns, parses the events from one cell
 * and notes the rows of camp type 0 or 2 in a second list. ResFindNpc looks among all rows,
 * GetResAllNpc returns only that list.
 */
#include "common/data/npc_table.h"

#include <algorithm>

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

constexpr size_t kColorSkills = 4;

const Column<SNpc> kColumns[] = {
    {"ID", &SNpc::id},
    {"CampType", &SNpc::campType},
    {"Type", &SNpc::type},
    {"shareType", &SNpc::shareType},
    {"MovSpeed", &SNpc::moveSpeed},
    {"ModelSpeed", &SNpc::modelSpeed},
    {"Job", &SNpc::job},
    {"Sex", &SNpc::sex},
    {"Name", &SNpc::name},
    {"Desc", &SNpc::description},
    {"DefaultAdvancedId", &SNpc::defaultAdvancedId},
    {"DefaultStartLevel", &SNpc::defaultStartLevel},
    {"DefaultColorLevel", &SNpc::defaultColorLevel},
    {"DefaultAttackId", &SNpc::defaultAttackId},
    {"colorSkillId", &SNpc::colorSkillIds},
    {"Head", &SNpc::head},
    {"Avatar", &SNpc::avatar},
    {"sound", &SNpc::sound},
    {"clickX", &SNpc::clickX},
    {"clickY", &SNpc::clickY},
};

// "die:1|2|3;born"
void ReadEvents(const char* text, SNpc& npc) {
    // The example gives two events: "die" with the parameters 1, 2 and 3, and "born" with a
    // paramCount of 0.
    for (const std::string& entry : SplitList<std::string>(text)) {
        const std::vector<std::string> pieces = SplitList<std::string>(entry, ":");
        // An entry without any piece has no name, and pieces[0] would be out of range.
        if (pieces.empty()) continue;
        SNpcEvent event{pieces[0]};
        if (pieces.size() > 1) {
            const std::vector<int> params = SplitList<int>(pieces[1], "|");
            // The smaller size limits the copy for both arrays. Of seven parameters the first five
            // are kept, and paramCount is 5; with two, the other three stay 0.
            event.paramCount = static_cast<int>(std::min(params.size(), event.params.size()));
            std::copy_n(params.begin(), event.paramCount, event.params.begin());
        }
        // When a name occurs twice in a cell, the later event replaces the earlier one.
        npc.events[event.name] = event;
    }
}

class CGameResTableNpc : public CGameResTable<SNpc> {
public:
    void OnPreReload() override {
        CGameResTable::OnPreReload();
        // LoadLine appends again during a reload, so rows would be listed twice if the old
        // pointers stayed.
        listed.clear();
    }

    std::vector<const SNpc*> listed;

private:
    ERowResult LoadLine(const QoCsvLine& line, SNpc& npc, bool) override {
        ReadColumns(line, kColumns, npc);
        // Code that uses a loaded row can rely on the indexes 0 to 3. Additional skills are kept.
        if (npc.colorSkillIds.size() < kColorSkills) return RejectRow("colorSkillId needs four skills, or 0 for none");
        ReadEvents(line["OnEvent"].Str(), npc);
        // Comes after the check, so a rejected row isn't listed.
        if (npc.campType == 0 || npc.campType == 2) listed.push_back(&npc);
        return kRowAccepted;
    }
};

std::unique_ptr<CGameResTableNpc> g_npcs;

}  // namespace

const STableSlot kNpcTable = SlotOf<g_npcs>();

const SNpc* ResFindNpc(int id) {
    return FindRow(g_npcs, static_cast<uint32_t>(id));
}

const std::vector<const SNpc*>& GetResAllNpc() {
    return g_npcs ? g_npcs->listed : AllRows(g_npcs);
}
