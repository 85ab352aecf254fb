/*
 * Asks how many whole pieces to craft from one kind of shard. SynthesiseChips() opens the dialog
 * and SetItemIndex() stores the shard's id; the rule found for that id gives the shards and the
 * gold for one piece. upDateUI() recomputes the totals whenever the count or the player's goods
 * change, and Act() passes the id and the count on.
 */
#include "client/ui/item/bag/synthesis.h"

#include <algorithm>

#include "client/systems/item_client.h"
#include "client/ui/framework/windows.h"
#include "client/ui/item/bag/count_dialog.h"
#include "common/model/item/bags.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"

namespace {

enum WidgetTag { kFewest = 28, kMost = 30 };

class CGameSynthesis : public CItemCountDialog {
public:
    bool init() override;
    void SetItemIndex(uint32_t chipId);
    void upDateUI() override;

private:
    void Act() override;
    int Owned() const { return GetUser() ? GetUser()->GetBags().GetItemCount(m_chipId) : 0; }
    // How many pieces the shards suffice for, but at least 1: 45 shards at 20 each give 2, and 10
    // shards give 0, raised to 1. Gold isn't considered.
    int WithinReach() const { return std::max(1, Owned() / ChipsEach()); }
    int ChipsEach() const;

    uint32_t m_chipId = 0;
};

const RegisterWindow<CGameSynthesis> window(kFuncSynthesis);

const SItemSynthesis* RuleOf(uint32_t chipId) {
    return ItemSystem() ? ItemSystem()->GetChipSynthesis(chipId) : nullptr;
}

bool CGameSynthesis::init() {
    if (!LoadDialog("res/synthesis.ExportJson")) return false;
    OnTap(kFewest, [this] { SetCount(1); });
    OnTap(kMost, [this] { SetCount(WithinReach()); });
    return HasAllWidgets();
}

void CGameSynthesis::SetItemIndex(uint32_t chipId) {
    // Stored before ShowItem(), whose upDateUI() already reads the owned shards and the rule by
    // this id.
    m_chipId = chipId;
    const CItemBaseClass* chip = ItemSystem() ? ItemSystem()->GetItemBaseClass(chipId) : nullptr;
    if (chip && RuleOf(chipId)) ShowItem(*chip);
}

int CGameSynthesis::ChipsEach() const {
    const SItemSynthesis* rule = RuleOf(m_chipId);
    // Never below 1, since WithinReach() divides by it. Only the rule's first count is used.
    return rule ? std::max(1, rule->itemCounts.front()) : 1;
}

// With too few fragments for one piece the count stays, and the answer to the button says what is lacking.
void CGameSynthesis::upDateUI() {
    const int owned = Owned();
    if (owned > ChipsEach()) m_count = std::min(m_count, WithinReach());
    // With no shards at all the count returns to 1; otherwise a typed 0 is raised to 1.
    m_count = owned == 0 ? 1 : std::max(1, m_count);
    const SItemSynthesis* rule = RuleOf(m_chipId);
    // Without a rule both totals show 0, instead of the 1 that ChipsEach() falls back to. The
    // 64-bit types keep the products below from overflowing an int.
    const int64_t chips = rule ? ChipsEach() : 0;
    const int64_t gold = rule ? rule->needGold : 0;
    ShowNumbers(owned, chips * m_count, gold * m_count);
}

void CGameSynthesis::Act() {
    if (ItemSystem()) ItemSystem()->OnChipSynthesis(m_chipId, m_count);
}

}  // namespace

void SynthesiseChips(uint32_t chipId) {
    if (auto* synthesis = OpenWindow<CGameSynthesis>(kFuncSynthesis)) synthesis->SetItemIndex(chipId);
}
