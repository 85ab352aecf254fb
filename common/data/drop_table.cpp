/*
 * Loads the loot rows and keeps the settings that change drops while the game runs. LoadLine reads
 * fixed drops, counted drops and three groups in turn and gives up at the first malformed entry.
 * Weights and shares are stored as running totals. The rates and the two sets of kinds are
 * separate globals that loading or freeing the table doesn't touch.
 */
#include "common/data/drop_table.h"

#include "common/data/shared_tables.h"

using qo_lib::QoCsvLine;

namespace {

// Passes on the numbers of each entry of "1,2;3,4". False when an entry has the wrong number of them.
template <class Take>
bool ReadEntries(const QoCsvLine& line, const std::string& column, size_t count, Take take) {
    // Entries before a malformed one have already been passed on, so after false the row may be
    // half filled and must be rejected. An empty cell has no entries and counts as success.
    for (const std::string& entry : SplitList<std::string>(line[column].Str())) {
        const std::vector<int> numbers = SplitList<int>(entry, ",");
        if (numbers.size() != count) {
            RejectRow("%s size error", column.c_str());
            return false;
        }
        take(numbers);
    }
    return true;
}

// Returns the new total as well as storing it: amounts 10, 20 and 30 give 10, 30 and 60. The total
// has 16 bits, so the amounts must add up to 65535 at most.
uint16_t Accumulate(uint16_t& total, int amount) {
    return total = static_cast<uint16_t>(total + Shorten<uint16_t>(amount));
}

// The name is the prefix of the column titles, as in "OneDropMin" and "OneitemRate"; their
// spelling must match the table's header.
bool ReadGroup(const QoCsvLine& line, const std::string& name, SDropInfo::SGroup& group) {
    group.minDrops = line[name + "DropMin"].Int();
    group.maxDrops = line[name + "DropMax"].Int();
    for (const int share : SplitList<int>(line[name + "Allot"].Str())) {
        group.allotment.push_back(Accumulate(group.allotTotal, share));
    }
    return ReadEntries(line, name + "itemRate", 3, [&](const std::vector<int>& n) {
        // An entry lists weight, item and count, while the struct begins with the count.
        // "10,501,2;30,502,1" stores cumulative weights 10 and 40 and leaves weightTotal at 40.
        group.rates.push_back({Shorten<uint8_t>(n[2]), Accumulate(group.weightTotal, n[0]), n[1]});
    });
}

class CResTableDropInfo : public CGameResTable<SDropInfo> {
    ERowResult LoadLine(const QoCsvLine& line, SDropInfo& drop, bool) override {
        drop.id = line["ID"].Int();
        const auto addFixed = [&](const std::vector<int>& n) {
            drop.fixedDrops.push_back({n[0], Shorten<uint8_t>(n[1])});
        };
        const auto addCounted = [&](const std::vector<int>& n) {
            drop.countedDrops.push_back({Shorten<int16_t>(n[0]), Shorten<uint8_t>(n[1]), n[2], n[3]});
        };
        // The order matters only for which error is met first, as && skips the remaining columns.
        // ReadEntries has already called RejectRow with the column's name, so the result alone is
        // returned below.
        const bool sound = ReadEntries(line, "DropItem", 2, addFixed) &&
                           ReadEntries(line, "CountRateID", 4, addCounted) && ReadGroup(line, "One", drop.groups[0]) &&
                           ReadGroup(line, "Two", drop.groups[1]) && ReadGroup(line, "Three", drop.groups[2]);
        return sound ? kRowAccepted : kRowRejected;
    }
};

std::unique_ptr<CResTableDropInfo> g_drops;

struct SKindSet {
    // Kind 35 shares bit 3 with kind 3. The cast comes before the remainder so that a negative
    // kind can't give a negative shift.
    static uint32_t Bit(int kind) { return 1u << (static_cast<uint32_t>(kind) % 32); }

    int Add(int kind) { return static_cast<int>(bits |= Bit(kind)); }
    // The result is the kind's bit whether or not it was in the set.
    int Remove(int kind) {
        bits &= ~Bit(kind);
        return static_cast<int>(Bit(kind));
    }
    bool Has(int kind) const { return bits & Bit(kind); }

    uint32_t bits = 0;
};

constexpr int kRateSlots = 6;
std::array<uint8_t, kRateSlots> g_rates = {1, 1, 1, 1, 1, 1};
SKindSet g_importantKinds;
SKindSet g_extraKinds;

// Guards both accessors: a rate for any other position is ignored when set and reads as 1.
bool IsRateSlot(int position) {
    return position >= 1 && position <= kRateSlots;
}

}  // namespace

const STableSlot kDropTable = SlotOf<g_drops>();

const SDropInfo* ResFindDropInfo(uint32_t id) {
    return FindRow(g_drops, id);
}

void SetDropRate(int position, uint8_t rate) {
    if (IsRateSlot(position)) g_rates[static_cast<size_t>(position - 1)] = rate;
}

int GetDropRate(int position) {
    return IsRateSlot(position) ? g_rates[static_cast<size_t>(position - 1)] : 1;
}

int SetDropImpType(int kind) {
    return g_importantKinds.Add(kind);
}

int UnSetDropImgType(int kind) {
    return g_importantKinds.Remove(kind);
}

bool IsDropImpType(int kind) {
    return g_importantKinds.Has(kind);
}

int SetExtraDropImpType(int kind) {
    return g_extraKinds.Add(kind);
}

int UnSetExtraDropImgType(int kind) {
    return g_extraKinds.Remove(kind);
}

bool IsExtraDropImpType(int kind) {
    return g_extraKinds.Has(kind);
}
