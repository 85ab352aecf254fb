/*
 * Turns a line of a table into the release data of a skill or an effect, and adds up, checks and
 * transfers the bonuses to such data. Loading starts from the defaults, fills the plain fields
 * through a table of columns, then reads the statement lists and the looks. The break types and
 * the missile come last, because their cells have rules of their own. The formulas are only stored
 * here and are evaluated later for a given creature.
 */
#include "common/battle/release/release_param.h"

#include <cctype>
#include <cstdlib>

#include "common/data/columns.h"
#include "common/expr/game_expression.h"
#include "common/model/arithmetic.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/packet.h"

using qo_lib::QoCsvLine;
using qo_lib::QoCsvValue;

namespace {

// Pairs each column name with its field. A new plain field needs a member and an entry here, while
// cells with special rules are read in LoadFromLine.
const Column<SReleaseParam> kColumns[] = {
    {"ID", &SReleaseParam::id},
    {"TargetType", &SReleaseParam::targetType},
    {"TargetSubType", &SReleaseParam::targetSubType},
    {"SubCon", &SReleaseParam::subCon},
    {"ReleaseType", &SReleaseParam::releaseType},
    {"ReleaseTypePvP", &SReleaseParam::releaseTypePvP},
    {"bDir", &SReleaseParam::onlyAhead},
    {"NoDamage", &SReleaseParam::noDamage},
    {"PreTime", &SReleaseParam::preTime},
    {"LoadingTime", &SReleaseParam::loadingTime},
    {"LoadingPeriod", &SReleaseParam::loadingPeriod},
    {"PublicCDTime", &SReleaseParam::publicCdTime},
    {"CDTime", &SReleaseParam::cdTime},
    {"LoadingPeriods", &SReleaseParam::loadingPeriods},
    {"PvPCDRate", &SReleaseParam::pvpCdRate},
    {"ForbiddenTime", &SReleaseParam::forbiddenTime},
    {"PoseTime", &SReleaseParam::poseTime},
    {"PoseTimePvP", &SReleaseParam::poseTimePvP},
    {"UseFury", &SReleaseParam::useFury},
    {"Benefit", &SReleaseParam::benefit},
    {"ReleaseCondition", &SReleaseParam::releaseConditions},
    {"TargetCondition", &SReleaseParam::targetConditions},
    {"ReleaseConditionDesc", &SReleaseParam::releaseConditionDescs},
    {"TargetConditionDesc", &SReleaseParam::targetConditionDescs},
    {"Special", &SReleaseParam::special},
    {"TargetCount", &SReleaseParam::targetCount},
    {"MinRange", &SReleaseParam::minRange},
    {"MaxRange", &SReleaseParam::maxRange},
    {"TargetRadius", &SReleaseParam::targetRadius},
    {"DamagePhy", &SReleaseParam::damagePhy},
    {"DamageMagic", &SReleaseParam::damageMagic},
    {"ExecuteMissRate", &SReleaseParam::missRate},
    {"pBreakMissExpr", &SReleaseParam::breakMissRate},
    {"DamageType", &SReleaseParam::damageType},
    {"graph_SceneEff", &SReleaseParam::sceneEffect},
    {"bSceneEffDown", &SReleaseParam::sceneEffectDown},
};

// The position is the value of EReleaseParam_Action, so both orders must change together: entry 6
// is "LoadingTmpSelf", as kLoadingTmpSelf is 6. A name left out at the end would become a null
// pointer without a compiler error.
const char* const kStatementColumns[kStatementListCount] = {
    "BeforeLoadingSelf", "BeforeLoadingTarget", "BeforeLoadingTmpSelf", "BeforeLoadingTmpTarget",
    "LoadingSelf",       "LoadingTarget",       "LoadingTmpSelf",       "LoadingTmpTarget",
    "LaunchSelf",        "LaunchTarget",        "LaunchTmpSelf",        "LaunchTmpTarget",
};

const struct {
    SPhaseLook SReleaseParam::*look;
    const char* pose;
    const char* effect;
    const char* link;
    const char* music;
} kLookColumns[] = {
    {&SReleaseParam::startLook, "graph_StartPose", "graph_StartEff", "graph_StartLink", "graph_StartMusic"},
    {&SReleaseParam::playLook, "graph_PlayPose", "graph_PlayEff", "graph_PlayLink", "graph_PlayMusic"},
    {&SReleaseParam::launchLookPvP, "graph_LaunchPosePvP", "graph_LaunchEffPvP", "graph_LaunchLinkPvP",
     "graph_LaunchMusicPvP"},
    {&SReleaseParam::launchLook, "graph_LaunchPose", "graph_LaunchEff", "graph_LaunchLink", "graph_LaunchMusic"},
    {&SReleaseParam::hitLook, nullptr, "graph_HitEff", "graph_HitEffLink", "graph_HitMusic"},
};

// Any value but 1 and 2 leaves the default in place. A cell with 0 therefore doesn't give
// kBreakNone: the wind-up stays at push back and the channel at interrupt.
void ReadBreakType(const QoCsvValue& cell, EBreakType& type) {
    if (cell.Int() == kBreakPushBack || cell.Int() == kBreakInterrupt) ReadCell(cell, type);
}

// "speed;count;name". The values before a fault are kept.
bool ReadMissileValues(const char* text, SMissileParam& missile) {
    // "12.5;3;arrow" gives the speed 12.5, the count 3 and the name "arrow". "12.5" alone fails at
    // the missing semicolon, but its speed is already stored.
    char* end = nullptr;
    const float speed = std::strtof(text, &end);
    if (end == text) return false;
    missile.speed = speed;
    if (*end != ';') return false;

    text = end + 1;
    const long long count = std::strtoll(text, &end, 10);
    if (end == text) return false;
    missile.count = Truncate(static_cast<double>(count));
    if (*end != ';') return false;

    // The cast is needed because isspace is undefined for negative char values, which bytes
    // outside ASCII can have.
    const auto isBlank = [](char letter) { return std::isspace(static_cast<unsigned char>(letter)) != 0; };
    for (text = end + 1; isBlank(*text);) ++text;
    while (*text && !isBlank(*text)) missile.name += *text++;
    return !missile.name.empty();
}

// Gives an empty text, not null, for an index out of range. The pointer leads into the row's own
// string, so it is lost when the row is loaded again.
const char* GetDescription(const std::vector<std::string>& texts, int index) {
    return index >= 0 && index < static_cast<int>(texts.size()) ? texts[index].c_str() : "";
}

}  // namespace

void SReleaseParam::LoadFromLine(const QoCsvLine& line) {
    // Needed when a row is loaded again: ReadBreakType may leave its field alone, and the
    // missile's name is appended to.
    Reset();
    ReadColumns(line, kColumns, *this);
    for (int list = 0; list < kStatementListCount; ++list) ReadCell(line[kStatementColumns[list]], statements[list]);
    for (const auto& columns : kLookColumns) {
        this->*columns.look = {columns.pose ? line[columns.pose].Str() : "", line[columns.effect].Str(),
                               line[columns.link].Str(), line[columns.music].Str()};
    }
    ReadBreakType(line["BreakTypePre"], breakTypePre);
    ReadBreakType(line["BreakTypeLoading"], breakTypeLoading);

    missile.effect = line["graph_FlyEff"].Str();
    missile.type = static_cast<EMissileType>(line["graph_MissileType"].Dword() & 0xff);
    const char* const values = line["graph_MissileParam"].Str();
    // The type must be read before this test. Without a missile the cell is not parsed, so it logs
    // no mistake. After a mistake the row stays in use with the values read so far.
    if (HasMissile() && !ReadMissileValues(values, missile)) {
        qo_lib::LogCellMistake(values, "SReleaseParam::LoadFromLine: parse 子弹参数 error");
    }
}

const char* SReleaseParam::GetReleaseConditionDesc(int index) const {
    return GetDescription(releaseConditionDescs, index);
}

const char* SReleaseParam::GetTargetConditionDesc(int index) const {
    return GetDescription(targetConditionDescs, index);
}

int32_t SReleaseParam::GetDamagePhy(CGameCreature* creature) const {
    return GameExpr()->GetExprInteger(damagePhy, SExprContent(creature));
}

int32_t SReleaseParam::GetDamageMagic(CGameCreature* creature) const {
    return GameExpr()->GetExprInteger(damageMagic, SExprContent(creature));
}

int32_t SReleaseParam::ScaleForPvp(int32_t coolDown) const {
    return Truncate(static_cast<float>(coolDown) * pvpCdRate);
}

bool SReleaseUltra::IsEmpty() const {
    // The combined bits are 0 just when each value is 0. A sum would not do, since 5 and -5 cancel
    // out.
    const int32_t integers = cdTime | preTime | loadingTime | loadingPeriod | useFury | targetCount | maxRange |
                             minRange | targetRadius | damagePhy | damageMagic | releaseMode;
    return integers == 0 && qo_lib::IsZero(missRate) && qo_lib::IsZero(breakMissRate);
}

bool SReleaseUltra::Serialize(qo_lib::QoPacket& packet) {
    // This order is the packet's layout, so both ends must share it. It differs from the struct,
    // where releaseMode comes after the two rates.
    packet << cdTime << preTime << loadingTime << loadingPeriod;
    packet << useFury << targetCount << maxRange << minRange << targetRadius;
    packet << damagePhy << damageMagic << releaseMode << missRate << breakMissRate;
    return !packet.IsError();
}

SReleaseUltra& SReleaseUltra::operator+=(const SReleaseUltra& other) {
    using Ultra = SReleaseUltra;
    for (const auto field : {&Ultra::cdTime, &Ultra::preTime, &Ultra::loadingTime, &Ultra::loadingPeriod,
                             &Ultra::damagePhy, &Ultra::damageMagic}) {
        this->*field = WrapAdd(this->*field, other.*field);
    }
    for (const auto field :
         {&Ultra::useFury, &Ultra::targetCount, &Ultra::maxRange, &Ultra::minRange, &Ultra::targetRadius}) {
        // The sum is computed as int and cut back to 16 bits without a limit, so 32767 + 1 becomes
        // -32768.
        this->*field = static_cast<int16_t>(this->*field + other.*field);
    }
    missRate += other.missRate;
    breakMissRate += other.breakMissRate;
    // Modes replace each other instead of adding up, so the order of the operands matters: 2 += 3
    // gives 3, 3 += 2 gives 2, and 3 += 0 keeps 3.
    if (other.releaseMode) releaseMode = other.releaseMode;
    return *this;
}
