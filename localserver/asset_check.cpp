/*
 * Walks through fixed lists of rules that say which column, formula or setting refers to which
 * table, and logs each reference that leads nowhere. The checks share one cache: the first use of
 * a table loads it and gathers its ids, and later checks only look them up. Ids from cells,
 * formulas, settings and scripts go through the same test, Exists, and its failures through Tell,
 * which adds the place. A mistake is only logged, so one bad entry doesn't stop the checks that
 * follow.
 */
#include "localserver/asset_check.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <cstring>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "common/data/columns.h"
#include "common/data/language.h"
#include "common/data/resources.h"
#include "common/expr/game_expression.h"
#include "common/model/reward.h"
#include "common/systems/explore/explore_system.h"
#include "common/systems/seven_days/day_gifts.h"
#include "localserver/areas.h"
#include "localserver/people/new_roles.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/file.h"
#include "qo_lib/ini.h"

namespace localserver {
namespace {

// Code compares targets with this by address, not by content, so a rule must name the constant
// itself and not repeat its text.
constexpr char kRewards[] = "rewards";  // not a table: a hero, an item, or a kind of wealth

// Cells hold lists of ids, or of entries such as "10,2001,1" with the id at one place.
constexpr struct {
    const char* file;
    // A column that the table doesn't have is passed over without a message.
    const char* column;
    const char* target;
    // Counted from 0 among the parts between commas: place 1 of "10,2001,1" is 2001.
    size_t place = 0;
} kReferences[] = {
    {"npc.csv", "DefaultAttackId", "skill.csv"},
    {"npc.csv", "colorSkillId", "skill.csv"},
    {"npc.csv", "DefaultAdvancedId", "advanced.csv"},
    {"skillLevel.csv", "ID", "skill.csv"},
    {"talent.csv", "skillId", "skill.csv"},
    {"call.csv", "ID", "npc.csv"},
    {"call.csv", "soulId", "itemtalbe.csv"},
    {"evolution.csv", "ID", "npc.csv"},
    {"evolution.csv", "soulId", "itemtalbe.csv"},
    {"advanced.csv", "equipIds", "equiptable.csv"},
    {"advanced.csv", "nextID", "advanced.csv"},
    {"group.csv", "needHero", "npc.csv"},

    {"equiptable.csv", "ID", "itemtalbe.csv"},
    {"itemtalbe.csv", "synthesisEquip", "itemtalbe.csv"},
    {"itemtalbe.csv", "equipHeroId", "npc.csv"},
    {"itemtalbe.csv", "BattleId", "battletable.csv"},
    {"synthesis.csv", "ID", "itemtalbe.csv"},
    {"synthesis.csv", "itemIDs", "itemtalbe.csv"},

    {"battletable.csv", "needFinish", "battletable.csv"},
    {"battletable.csv", "nextBattleId", "battletable.csv"},
    {"battletable.csv", "enemyTableID", "meetenemy.csv"},
    {"battletable.csv", "dropID", "drop.csv"},
    {"battletable.csv", "MapID", "mapinfo.csv"},
    {"battletable.csv", "raidoItem", "itemtalbe.csv"},
    {"sectiontable.csv", "StarGet", "starget.csv", 1},
    {"starget.csv", "Item", "itemtalbe.csv"},
    {"meetenemy.csv", "OneNpcIds", "npc.csv"},
    {"meetenemy.csv", "TwoNpcIds", "npc.csv"},
    {"meetenemy.csv", "ThreeNpcIds", "npc.csv"},
    {"drop.csv", "DropItem", "itemtalbe.csv"},
    {"drop.csv", "CountRateID", "itemtalbe.csv"},
    {"drop.csv", "OneitemRate", "itemtalbe.csv", 1},
    {"drop.csv", "TwoitemRate", "itemtalbe.csv", 1},
    {"drop.csv", "ThreeitemRate", "itemtalbe.csv", 1},

    {"worldbossinfo.csv", "bossId", "npc.csv"},
    {"worldbossinfo.csv", "mapId", "mapinfo.csv"},
    {"worldbossinfo.csv", "rewardKillIcon", kRewards},
    {"worldbossinfo.csv", "rewardPartIcon", kRewards},
    {"worldbossreward.csv", "rewardIcon", kRewards},
    {"orvikreward.csv", "rewardId", "itemtalbe.csv"},
    {"pveorvikreward.csv", "rewardId", "itemtalbe.csv"},
    {"campWar.csv", "connectCity", "campWar.csv"},
    {"campWar.csv", "sysArmyHead", "npc.csv"},
    {"campWarPost.csv", "rewardIcon", kRewards},
    {"register.csv", "showRewardIcon", kRewards},
    {"recharge.csv", "replaceID", "recharge.csv"},
    {"newguide.csv", "nextid", "newguide.csv"},
    {"newguide.csv", "jumpid", "newguide.csv"},
    {"openfunc.csv", "texttype", "funcinto.csv"},
    {"task.csv", "showRewardIcon", kRewards},
    {"task.csv", "subBattleWinId", "battletable.csv"},
    {"task.csv", "equipUpId", "itemtalbe.csv"},
    {"task.csv", "petUpId", "npc.csv"},
    {"task.csv", "skillUpId", "skill.csv"},

    {"draws.csv", "prizes", kRewards},
    {"gift_codes.csv", "reward", kRewards},
    {"login_offers.csv", "itemId", "itemtalbe.csv"},
    {"packages.csv", "itemId", "itemtalbe.csv"},
    {"recharge_rates.csv", "ID", "recharge.csv"},
};

// Cells of these columns are names of files, looked up as they stand. An empty cell means no
// sound.
constexpr std::pair<const char*, const char*> kSounds[] = {
    {"skill.csv", "graph_StartMusic"},
    {"skill.csv", "graph_LaunchMusic"},
    {"skill.csv", "graph_LaunchMusicPvP"},
    {"skill.csv", "graph_HitMusic"},
    {"npc.csv", "sound"},
    {"mapinfo.csv", "backMusic"},
};

// Any cell of these may hold formulas, whose functions take an id first, and keys of texts.
constexpr const char* kTablesWithFormulas[] = {
    "campWarSkill.csv", "skill.csv",       "effect.csv",        "itemtalbe.csv", "task.csv",
    "register.csv",     "newguide.csv",    "worldbossinfo.csv", "headtable.csv", "worldbossreward.csv",
    "campWarPost.csv",  "battletable.csv", "server_mails.csv",
};
constexpr struct {
    // Must equal the whole name in front of the bracket: "Effect" would not match a call of
    // "RemoveEffect".
    const char* function;
    const char* target;
} kFunctions[] = {
    {"AddItem", "itemtalbe.csv"},         {"AddHero", "npc.csv"},         {"AddBattleNpc", "npc.csv"},
    {"AddEffect", "effect.csv"},          {"RemoveEffect", "effect.csv"}, {"IsHaveEffectId", "effect.csv"},
    {"IsSelfHaveEffectId", "effect.csv"}, {"IsFinishTask", "task.csv"},   {"IsFinishBattle", "battletable.csv"},
    {"IsGuideFinish", "newguide.csv"},
};

// Lists are separated by "|" and ",". With a stride, only every so many numbers are ids.
constexpr struct {
    const char* section;
    const char* key;
    const char* target;
    // With 2, the numbers between the ids, at odd positions, are not looked at.
    size_t stride = 1;
} kSettings[] = {
    {"itembox", "goldReward", "itemtalbe.csv", 2},
    {"itembox", "diamondReward", "itemtalbe.csv", 2},
    {"itembox", "VipReward", "itemtalbe.csv", 2},
    {"raids", "itemId", "itemtalbe.csv"},
    {"enchant", "item", "itemtalbe.csv", 2},
    {"mark", "item_id", "itemtalbe.csv"},
    {"babel", "mapid", "mapinfo.csv"},
    {"mining", "itemID", "itemtalbe.csv"},
    {"mining", "familyWeekItemID", "itemtalbe.csv"},
    {"mining", "familyTwo", "itemtalbe.csv"},
    {"mining", "familyThree", "itemtalbe.csv"},
    {"campWar", "cureItemID", "itemtalbe.csv"},
    {"orvik", "randomNpc", "npc.csv"},
    {"orvik", "mapid", "mapinfo.csv"},
    {"pveorvik", "mapid", "mapinfo.csv"},
    {"LBS", "mapid", "mapinfo.csv"},
    {"guide", "lastForced", "newguide.csv"},
};

// Lives for one run. What it keeps between the checks is the tables already read and the sounds
// already reported.
class AssetCheck {
public:
    void Run() {
        for (const auto& reference : kReferences)
            CheckColumn(reference.file, reference.column, reference.target, reference.place);
        for (const auto& [file, column] : kSounds) CheckSounds(file, column);
        for (const char* file : kTablesWithFormulas) CheckCells(file);
        CheckSettings();
        CheckScripts();
        CheckNewRoles();
    }

private:
    struct Table {
        qo_lib::QoCsv csv;
        // Taken from the column "ID" below the title line. An id that stands in several rows, as
        // levels of one thing may, is kept once.
        std::set<int> ids;
    };

    // A table that can't be read counts as empty. The code that needs it has already logged the mistake.
    const Table& Read(const std::string& file) {
        // The tables stand on the heap and are not removed during a run, so a reference to one
        // stays valid while others are read. The checks rely on this: they walk one table while
        // Exists loads its targets.
        std::unique_ptr<Table>& table = m_tables[file];
        if (table) return *table;
        // Stored before the file is read, so a file that fails stays in the cache as an empty
        // table and isn't tried again.
        table = std::make_unique<Table>();
        qo_lib::QoCsv& csv = table->csv;
        // The title line is the one in which "ID" is found. Lines above it are not data, and
        // without it the set of ids stays empty.
        if (csv.LoadFile(file.c_str()) && csv.SetTitleLine(csv.FindLineByStr("ID"))) {
            const int column = csv.FindColumn("ID");
            for (int row = csv.TitleLine() + 1; row < csv.Size(); ++row) table->ids.insert(csv[row][column].Int());
        }
        return *table;
    }

    // Says whether the target has this id. For a reward it first finds out what the code stands
    // for, then calls itself once more with the table of that kind.
    bool Exists(int id, const char* target) {
        if (id == 0) return true;  // stands for none
        if (target != kRewards) return Read(target).ids.count(id) != 0;
        // Only the code matters here. The amount of 1 completes the reward so that it can tell its
        // kind.
        const SReward reward{id, 1};
        if (reward.Kind() == ERewardKind::Hero) return Exists(reward.HeroId(), "npc.csv");
        if (reward.Kind() == ERewardKind::Item) return Exists(reward.ItemId(), "itemtalbe.csv");
        // Wealth has no table to look in, so it is enough that the code is of a known kind.
        return reward.Kind() != ERewardKind::None;
    }

    // Expects a real target: callers come here only after Exists has said no, which it can't do
    // for the id 0 that goes with a null target.
    static void Tell(const std::string& place, int id, const char* target) {
        const char* const where = target == kRewards ? "npc.csv or itemtalbe.csv" : target;
        qo_lib::LogMistake(place, "%d is not in %s", id, where);
    }

    void CheckColumn(const char* file, const char* column, const char* target, size_t place) {
        const qo_lib::QoCsv& csv = Read(file).csv;
        // Negative if there is no such column, and then the loop below doesn't run at all.
        const int field = csv.FindColumn(column);
        for (int row = csv.TitleLine() + 1; field >= 0 && row < csv.Size(); ++row) {
            if (csv[row].Size() != csv[csv.TitleLine()].Size()) continue;  // its cells stand in the wrong columns
            for (const std::string& entry : SplitList<std::string>(csv[row][field].Str())) {
                const std::vector<std::string> parts = SplitList<std::string>(entry, ",");
                // An entry with too few parts gives 0, and so does a part that doesn't begin with
                // a number. Both then pass as "none". At place 0, "2001,5" gives 2001.
                const int id = place < parts.size() ? std::atoi(parts[place].c_str()) : 0;
                if (!Exists(id, target)) Tell(csv.PlaceOf(row, field), id, target);
            }
        }
    }

    // Looks for files instead of ids, but walks the rows as CheckColumn does and skips those with
    // the wrong number of cells for the same reason.
    void CheckSounds(const char* file, const char* column) {
        const qo_lib::QoCsv& csv = Read(file).csv;
        const int field = csv.FindColumn(column);
        for (int row = csv.TitleLine() + 1; field >= 0 && row < csv.Size(); ++row) {
            if (csv[row].Size() != csv[csv.TitleLine()].Size()) continue;
            const char* const sound = csv[row][field].Str();
            // The order matters: the insertion comes last, so only sounds without a file enter the
            // set. It is shared by all the columns, so a sound missing from two tables is reported
            // at the first place only.
            if (!*sound || !qo_lib::qoFile().GetFullPathForName(sound).empty() || !m_missing.insert(sound).second)
                continue;
            qo_lib::LogMistake(csv.PlaceOf(row, field), "there is no file %s", sound);
        }
    }

    // Looks at each cell by itself, whatever its column, so rows of the wrong length are not
    // skipped here.
    void CheckCells(const char* file) {
        const qo_lib::QoCsv& csv = Read(file).csv;
        for (int row = csv.TitleLine() + 1; row < csv.Size(); ++row) {
            for (int field = 0; field < csv[row].Size(); ++field) {
                const char* const text = csv[row][field].Str();
                if (IsUnknownKey(text)) {
                    qo_lib::LogMistake(csv.PlaceOf(row, field), "there is no text %s", text);
                }
                // Stops at each opening bracket, so several calls in a cell, and calls inside
                // others, are all looked at. In "AddItem(2001,1)+AddHero(30)" it tests 2001
                // against the items and then 30 against the heroes.
                for (const char* call = std::strchr(text, '('); call; call = std::strchr(call + 1, '(')) {
                    const char* const target = TargetOf(text, call);
                    // Reading stops at the first character that isn't part of a number. If the
                    // argument is itself a formula that starts with a letter, the id is 0 and
                    // passes. An unknown function also gives 0, so Exists returns before it would
                    // use the null target.
                    const int id = target ? std::atoi(call + 1) : 0;
                    if (!Exists(id, target)) Tell(csv.PlaceOf(row, field), id, target);
                }
            }
        }
    }

    // Some cells name a text without the marks of "$L:key$".
    static bool IsUnknownKey(const char* text) {
        // A lookup that hands back the very pointer it was given counts as having found no text,
        // so this compares addresses.
        return std::strncmp(text, "table_", 6) == 0 && LanStringFind(text) == text;
    }

    // The table whose id the function before this bracket takes, or null.
    static const char* TargetOf(const char* text, const char* bracket) {
        // Walks back over letters and digits to the start of the name. In "!IsFinishTask(12)" it
        // stops after the "!". A bracket that only groups has no name before it, which gives an
        // empty one that matches nothing. The cast is needed because bytes of Chinese text may be
        // negative as char, which isalnum doesn't allow.
        const char* name = bracket;
        while (name != text && std::isalnum(static_cast<unsigned char>(name[-1]))) --name;
        const std::string_view called(name, static_cast<size_t>(bracket - name));
        // A string_view stands on one side of the comparison, so contents are compared and not
        // addresses.
        const auto* found = std::find_if(std::begin(kFunctions), std::end(kFunctions),
                                         [&](const auto& known) { return known.function == called; });
        return found == std::end(kFunctions) ? nullptr : found->target;
    }

    // Makes two passes: first the form of each value in the file, then the ids in the settings
    // that are known to hold some.
    void CheckSettings() {
        const qo_lib::QoIni& ini = *GetGameSpecialIni();
        for (const auto& section : ini.Sections()) {
            // The values of this section are not held to the rule for numbers and formulas.
            if (section->name == "lualist") continue;
            // NextEntry takes no argument, so the section itself remembers how far the walk has
            // come. Nothing inside the loop may start another walk of it.
            for (const auto* entry = section->FirstEntry(); entry; entry = section->NextEntry()) {
                if (IsValue(entry->value)) continue;
                qo_lib::LogMistake(Place(section->name, entry->key), "%s is neither a number nor a formula",
                                   entry->value.c_str());
            }
        }
        for (const auto& [section, key, target, stride] : kSettings) {
            // Both separators split alike, which makes one flat list: "2001,5|2002,1" becomes
            // 2001, 5, 2002, 1. A stride of 2 then picks 2001 and 2002.
            const std::vector<std::string> numbers =
                SplitList<std::string>(GetSpecialSetting(section, key).value, "|,");
            for (size_t i = 0; i < numbers.size(); i += stride) {
                const int id = std::atoi(numbers[i].c_str());
                if (!Exists(id, target)) Tell(Place(section, key), id, target);
            }
        }
    }

    // What scripts promise. Those that draw lots would change the luck of the servers, so tests look at them.
    void CheckScripts() {
        constexpr int kFirstDays = 7;
        for (int day = 0; day < kFirstDays; ++day) {
            // A day without a gift gives an empty list. value_or returns the list by value, so it
            // lives until the loop ends, although the optional it came from is gone.
            for (const SReward& reward : DayGift(day).value_or(std::vector<SReward>())) {
                // Days count from 0 in the call and from 1 in the message.
                if (!Exists(reward.code, kRewards))
                    Tell("seven_days.lua, day " + std::to_string(day + 1), reward.code, kRewards);
            }
        }
        // Islands are numbered from 1 without gaps: the first number without data ends the walk.
        for (int island = 1; const auto area = CGameSystemExplore::GetExploreData(island); ++island) {
            const std::string place = "explore.lua, island " + std::to_string(island);
            for (const int item : area->items) {
                if (!Exists(item, "itemtalbe.csv")) Tell(place, item, "itemtalbe.csv");
            }
            for (const int stage : area->places) {
                if (!Exists(stage, "battletable.csv")) Tell(place, stage, "battletable.csv");
            }
        }
    }

    // These files are read again for each new role, whose player would only see a refusal.
    static void CheckNewRoles() {
        std::set<std::string> files;
        // Most areas share a file, so the set leaves two to check: "new_role.ini" and
        // "veteran.ini".
        for (const Area& area : kAreas) files.insert(area.newRoleFile);
        for (const std::string& file : files) {
            // A complaint that is set holds the reason; an unset one means that the file passed.
            if (const Complaint complaint = CheckNewRoleFile(file.c_str())) {
                qo_lib::LogMistake(file, "%s", complaint->c_str());
            }
        }
    }

    static std::string Place(const std::string& section, const std::string& key) {
        return "game_special.ini, \"" + key + "\" in [" + section + "]";
    }

    static bool IsValue(const std::string& text) {
        // Lists such as "10,20|3" pass here, and so does an empty value, in which no wrong
        // character can be found. The code below may therefore look at the first character.
        if (text.find_first_not_of("-.0123456789|, ") == text.npos || text == "true" || text == "false") return true;
        // The formula "80o" would be the number 80.
        const bool isOneWord = text.find_first_of("+-*/()<>=") == text.npos;
        // Applies only without operators and brackets: "80o" is turned down here, while "80o+1"
        // goes on to be analysed.
        if (isOneWord && std::isdigit(static_cast<unsigned char>(text[0]))) return false;
        return GameExpr()->Analyse(text.c_str()) != nullptr;
    }

    std::map<std::string, std::unique_ptr<Table>> m_tables;
    std::set<std::string> m_missing;  // sounds, each of which is told once
};

}  // namespace

void CheckAssets() {
    // The checker is a temporary, so the tables it has read are freed as soon as the run is over.
    AssetCheck().Run();
}

}  // namespace localserver
