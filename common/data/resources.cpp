/*
 * Startup copies the numbers of the ini into one settings object, then loads two language files
 * and the tables of the list, stopping at the first failure. The getters read that object, or the
 * borrowed ini behind it, so outside the time between startup and shutdown they give defaults.
 * Shutdown frees tables and texts and puts the defaults back, which allows another start. The
 * helpers at the end, for random numbers, month lengths and UTF-8 text, don't use these settings.
 */
#include "common/data/resources.h"

#include "common/data/language.h"
#include "common/data/shared_tables.h"
#include "qo_lib/ini.h"
#include "qo_lib/time.h"
#include "qo_lib/util.h"

namespace {

// Applies before ResourceInit and again after ResourceExit. It is no fallback for a missing ini
// entry, because that reads as 0 and replaces it.
constexpr int kDefaultCrossDayHour = 5;

// clang-format off
const STableFile kSharedTables[] = {
    {"mapinfo.csv",             kMapTable,              ETexts::kNone},
    {"register.csv",            kRegisterTable,         ETexts::kNone},
    {"vip.csv",                 kVipTable,              ETexts::kTranslated},
    {"npc.csv",                 kNpcTable,              ETexts::kTranslated, "初始化[NPC]表失败"},
    {"meetenemy.csv",           kEncounterTable,        ETexts::kTranslated},
    {"drop.csv",                kDropTable,             ETexts::kTranslated, "open TabelDrop.csv error"},
    {"goldenhand.csv",          kGoldHandTable,         ETexts::kTranslated},
    {"heroexp.csv",             kHeroLevelTable,        ETexts::kNone},
    {"exp.csv",                 kUserLevelTable,        ETexts::kNone},
    {"familylevelup.csv",       kFamilyLevelTable,      ETexts::kNone},
    {"familyemblem.csv",        kFamilyEmblemTable,     ETexts::kNone},
    {"task.csv",                kTaskTable,             ETexts::kTranslated},
    {"worldbossinfo.csv",       kWorldBossTable,        ETexts::kTranslated},
    {"worldbossreward.csv",     kWorldBossRewardTable,  ETexts::kTranslated},
    {"orvikreward.csv",         kOrvikRewardTable,      ETexts::kTranslated},
    {"pveorvikreward.csv",      kPveOrvikRewardTable,   ETexts::kTranslated},
    {"pveorvikuptopreward.csv", kPveOrvikBestRankTable, ETexts::kTranslated},
    {"worldbossmaxdmg.csv",     kWorldBossDamageTable,  ETexts::kTranslated},
    {"msgsend.csv",             kNotificationTable,     ETexts::kTranslated},
    {"markAttr.csv",            kMarkTable,             ETexts::kTranslated},
    {"group.csv",               kGroupTable,            ETexts::kTranslated},
    {"campWar.csv",             kCampWarCityTable,      ETexts::kTranslated},
    {"campWarPost.csv",         kCampWarPostTable,      ETexts::kTranslated},
    {"campWarSkill.csv",        kCampWarSkillTable,     ETexts::kTranslated},
    {"headtable.csv",           kHeadTable,             ETexts::kTranslated, "load Headtable.csv error"},
    {"growth.csv",              kGrowthTable,           ETexts::kNone},
};
// clang-format on

struct SSettings {
    std::string path;
    qo_lib::QoIni* ini = nullptr;
    uint8_t codeVersion = 1;
    uint8_t maxLevel = 0;
    std::string levelBp;
    int8_t baseBp = 0;
    int16_t maxBp = 0;
    uint32_t defaultHead = 0;
    uint8_t buyBp = 0;
    float furyRate = 1;
    SLotteryInfo lottery;
    uint32_t raidItem = 0;
    uint8_t raidCount = 0;
} g_settings;

// Overwrites every default it has an entry for. A missing entry therefore gives 0 or an empty
// text: furyRate becomes 0, not the 1 it starts with.
void ReadSettings(const qo_lib::QoIni& ini) {
    const qo_lib::QoSection& user = ini["user"];
    g_settings.codeVersion = user["codeversion"];
    g_settings.maxLevel = user["maxlevel"];
    g_settings.levelBp = user["levelbp"].value;
    // Only -128 to 127 fit in the field.
    g_settings.baseBp = static_cast<int8_t>(static_cast<int>(user["basebp"]));
    g_settings.maxBp = user["maxbp"];
    g_settings.defaultHead = user["defhead"];
    g_settings.buyBp = user["buyBP"];
    g_settings.furyRate = user["furyRate"];
    CROSS_DAY_HOUR = user["crossDayhour"];

    const qo_lib::QoSection& box = ini["itembox"];
    SLotteryInfo& lottery = g_settings.lottery;
    lottery.freeGoldDraws = box["every_day_count"];
    lottery.goldWait = box["gold_lottery_time"];
    lottery.goldPrice = box["gold_expend"];
    lottery.goldPriceTen = box["gold_expend_ten"];
    lottery.diamondWait = box["rmb_lottery_time"];
    lottery.diamondPrice = box["rmb_expend"];
    lottery.diamondPriceTen = box["rmb_expend_ten"];
    lottery.transformMin = box["transform_min"];
    lottery.transformMax = box["transform_max"];

    g_bNeedClearGroupLuck = ini["group"]["needClearLuck"];
    g_settings.raidItem = ini["raids"]["itemId"];
    g_settings.raidCount = ini["raids"]["itemCount"];
}

// 0 for a byte that doesn't begin a character.
size_t CharacterLength(unsigned char lead) {
    if (lead < 0x80) return 1;
    // Counts the leading 1 bits, which give the length of a sequence: 0xE4 is 11100100, so 3
    // bytes. A continuation byte such as 0x80 has one, and 0xFF has eight; both end up as 0. The
    // loop stops after eight shifts at the latest, as zeros move in from the right.
    size_t ones = 0;
    while ((lead << ones) & 0x80) ++ones;
    return ones >= 2 && ones <= 6 ? ones : 0;
}

}  // namespace

int CROSS_DAY_HOUR = kDefaultCrossDayHour;
bool g_bNeedClearGroupLuck = true;

bool ResourceInit(const char* path, qo_lib::QoIni& ini, const std::string& messagePrefix) {
    // Comes before ReadSettings, whose reads may already meet missing entries.
    ini.LogMisses("game_special.ini");
    ReadSettings(ini);
    g_settings.path = path;
    g_settings.ini = &ini;
    // The order matters: tables marked kTranslated take their texts from the language files, so
    // these must be loaded first. After a failure, the settings and whatever was loaded stay until
    // ResourceExit.
    return LoadLanguageFile(path + messagePrefix + "message.csv") &&
           LoadLanguageFile(path + messagePrefix + "message_table.csv", "table") && LoadTables(kSharedTables);
}

// Works after a partial start too, since unloading a table that was never loaded just resets an
// empty pointer. Assigning {} brings back the initial values of the members, including the null
// ini. The two globals are not members, so they need their own lines.
void ResourceExit() {
    UnloadTables(kSharedTables);
    LanStringTableExit();
    g_settings = {};
    CROSS_DAY_HOUR = kDefaultCrossDayHour;
    g_bNeedClearGroupLuck = true;
}

std::string GetLocalPath() {
    return g_settings.path;
}

qo_lib::QoIni* GetGameSpecialIni() {
    return g_settings.ini;
}

const qo_lib::QoEntry& GetSpecialSetting(const char* section, const char* key) {
    // Static because the function returns a reference into the ini; an entry of a local one would
    // be gone on return.
    static const qo_lib::QoIni kNone;
    return (g_settings.ini ? *g_settings.ini : kNone)[section][key];
}

int GetCodeVersion() {
    return g_settings.codeVersion;
}

int GetRoleMaxLevel() {
    return g_settings.maxLevel;
}

std::string GetLevelBp() {
    return g_settings.levelBp;
}

int GetBaseBp() {
    return g_settings.baseBp;
}

int GetMaxBp() {
    return g_settings.maxBp;
}

int GetBuyBPCount() {
    return g_settings.buyBp;
}

uint32_t GetDefHead() {
    return g_settings.defaultHead;
}

float GetHpToFuryRate() {
    return g_settings.furyRate;
}

SLotteryInfo GetLottery() {
    return g_settings.lottery;
}

int GetRaidsId() {
    return static_cast<int>(g_settings.raidItem);
}

int GetRaidCount() {
    return g_settings.raidCount;
}

int RandomNumber(int lowest, int highest) {
    if (highest < lowest) return lowest;
    // The width is computed in 64 bits, as the full range of int has 2^32 values. For 3 to 5 it is
    // 3, the remainder is 0 to 2, and the result 3 to 5.
    return static_cast<int>(lowest + qo_lib::qoRandom() % (int64_t{highest} - lowest + 1));
}

int GetMonthDays(int year, int month) {
    constexpr int kHalfDay = 43200;  // not a whole one, because the last day may be an hour shorter
    const bool december = month == 12;
    // Midnight at the start of the following month; December moves on to January of the next year.
    // For February 2024 this is 1 March, and half a day earlier is noon on 29 February, so the
    // result is 29.
    const qo_lib::QoTime next(year + december, december ? 1 : month + 1, 1, 0, 0, 0);
    return qo_lib::QoTime(next.seconds - kHalfDay).day;
}

// Walks from one lead byte to the next until the limit is reached. With "aé日" and a limit of 2,
// the position goes 0, 1, 3, and the result is "aé" with usedBytes 3. The text must not be null
// and must end with a zero byte.
std::string GetUTF8PartString(const char* text, unsigned length, int maxCharacters, int& usedBytes) {
    const std::string whole = text;
    const size_t end = std::min<size_t>(length, whole.size());
    size_t position = 0;
    for (int count = 0; position < end; ++count) {
        if (count >= maxCharacters) {
            usedBytes = static_cast<int>(position);
            return whole.substr(0, position);
        }
        const size_t step = CharacterLength(static_cast<unsigned char>(whole[position]));
        // A malformed text is returned uncut, with usedBytes unchanged.
        if (step == 0) break;
        position += step;
    }
    return whole;
}
