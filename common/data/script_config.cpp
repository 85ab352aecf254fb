/*
 * Runs a Lua file in a script of its own and copies chosen globals into the static fields of
 * CGsCfg. Two lists pair Lua names with fields for whole numbers and texts; a fraction and an
 * array are read separately. Afterwards some values are corrected or converted to another unit.
 * The script is destroyed at the end, so the values have to be copied out before that.
 */
#include "common/data/script_config.h"

#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::QoLuaVar;

namespace {

// The first two equal the initial values in CGsCfg. ReadGlobals puts them back when the file gives
// less than 1, which includes a missing global.
constexpr int kStarLevels = 5;
constexpr int kColorLevels = 16;
constexpr int kLastTalentColor = 4;

// The Lua name may differ from the field, as "VipLottery" does from vipLotteryLv. Another whole
// number needs only a field and an entry here.
const std::pair<const char*, int*> kNumbers[] = {
    {"PondLevel", &CGsCfg::PondLevel},
    {"HeadLevel", &CGsCfg::HeadLevel},
    {"buylevel", &CGsCfg::BuyTipsLevel},
    {"buyguide", &CGsCfg::BuyGuideID},
    {"skillendBattle", &CGsCfg::SkillEndBattle},
    {"StartServerLevel", &CGsCfg::StartServerLevel},
    {"StartServerLevelCount", &CGsCfg::StartServerLevelCount},
    {"StartServerFamily", &CGsCfg::StartServerFamily},
    {"StartServerFamilyCount", &CGsCfg::StartServerFamilyCount},
    {"activityuptime", &CGsCfg::activityuptime},
    {"maxstarlevel", &CGsCfg::maxstarlevel},
    {"maxcolorlevel", &CGsCfg::maxcolorlevel},
    {"PVE_Time", &CGsCfg::PVE_Time},
    {"UpTalentTypeNeed", &CGsCfg::UpTalentTypeNeed},
    {"UpTalentValueNeed", &CGsCfg::UpTalentValueNeed},
    {"OpenTalentLv", &CGsCfg::OpenTalentLv},
    {"VipLottery", &CGsCfg::vipLotteryLv},
    {"VipLotteryDiamond", &CGsCfg::VipLotteryDiamond},
    {"ShowVipLottery", &CGsCfg::ShowVipLottery},
    {"KusoOpenTime", &CGsCfg::KusoOpenTime},
    {"KusoTime", &CGsCfg::KusoTime},
    {"RandomOneDiamond", &CGsCfg::RandomOneDiamond},
    {"RandomFiveDiamond", &CGsCfg::RandomFiveDiamond},
    {"RandomCost", &CGsCfg::RandomCost},
    {"costchipnum", &CGsCfg::costchipnum},
    {"getchipnum", &CGsCfg::getchipnum},
    {"ChipOpenLevel", &CGsCfg::ChipOpenLevel},
    {"ExploreOpenLevel", &CGsCfg::ExploreOpenLevel},
    {"ExploreBP", &CGsCfg::ExploreBP},
    {"ExploreCount", &CGsCfg::ExploreCount},
    {"openlogin", &CGsCfg::openlogin},
    {"closelogin", &CGsCfg::closelogin},
    {"isSifu", &CGsCfg::isSifu},
    {"talentOpenColor", &CGsCfg::talentOpenColor},
    {"recharegeActivityTime", &CGsCfg::recharegeActivityTime},
    {"ExploreBuyNum", &CGsCfg::ExploreBuyNum},
    {"rechargeBase", &CGsCfg::rechargeBase},
    {"growDiamond", &CGsCfg::growDiamond},
    {"growVipLv", &CGsCfg::growVipLv},
};

const std::pair<const char*, std::string*> kTexts[] = {
    {"ExploreShwoId", &CGsCfg::ExploreShwoId},
    {"Explore_ath", &CGsCfg::Explore_ath},
    {"Explore_sd", &CGsCfg::Explore_sd},
    {"Explore_sd_count", &CGsCfg::Explore_sd_count},
};

// The value of a global. The log says when it is missing or has another type.
const QoLuaVar& Read(qo_lib::QoLuaScript& script, const char* name, QoLuaVar::Kind kind) {
    // The reference is used only while the script exists; callers convert it to a value at once
    // or, for the table, before they return.
    const QoLuaVar& value = script.Get(name);
    // A request for kNumber accepts both numeric kinds, while a text or a table must match
    // exactly.
    const bool isNumber = value.GetKind() == QoLuaVar::kNumber || value.GetKind() == QoLuaVar::kInteger;
    if (kind == QoLuaVar::kNumber ? !isNumber : value.GetKind() != kind) {
        const char* const type = kind == QoLuaVar::kNumber ? "number" : kind == QoLuaVar::kText ? "text" : "table";
        qo_lib::qoLog().Error("game_config.lua: %s must be a %s", name, type);
    }
    // A value of the wrong type is returned all the same, so one mistake doesn't keep the other
    // globals from being read.
    return value;
}

void ReadGlobals(qo_lib::QoLuaScript& script) {
    for (const auto& [name, number] : kNumbers) *number = Read(script, name, QoLuaVar::kNumber).ToInt();
    for (const auto& [name, text] : kTexts) *text = Read(script, name, QoLuaVar::kText).ToText();
    // Not in the list above, because it is a double and ToInt would lose its fraction.
    CGsCfg::battletalktime = Read(script, "battletalktime", QoLuaVar::kNumber).ToNumber();
    const QoLuaVar& offsets = Read(script, "CrePosOffsetY", QoLuaVar::kTable);
    // Lua lists start at 1, so keys 1 to 10 fill the elements 0 to 9.
    int key = 1;
    for (int& offset : CGsCfg::CrePosOffsetY) offset = offsets[key++].ToInt();

    if (CGsCfg::maxstarlevel < 1) CGsCfg::maxstarlevel = kStarLevels;
    if (CGsCfg::maxcolorlevel < 1) CGsCfg::maxcolorlevel = kColorLevels;
    // Here 0 is a valid value and stays, even for a missing global. Only values outside 0 to 4 are
    // replaced: -1 and 7 both become 4.
    if (CGsCfg::talentOpenColor < 0 || CGsCfg::talentOpenColor > kLastTalentColor) {
        CGsCfg::talentOpenColor = kLastTalentColor;
    }
    // Multiplying by 60.0 makes the product a double, so it can't overflow an int before the
    // conversion: 30 becomes 1800. The list above writes the field anew on each load, so loading
    // twice doesn't multiply twice.
    CGsCfg::recharegeActivityTime = qo_lib::QoLuaNumberToInt(CGsCfg::recharegeActivityTime * 60.0);
}

}  // namespace

bool CGsCfg::LoadConfig(const char* file) {
    qo_lib::QoLuaScript* script = qo_lib::Script().CreateLuaScript();
    if (!script) return false;
    const bool ran = script->RunFile(file);
    if (ran) {
        ReadGlobals(*script);
    } else {
        qo_lib::qoLog().Error("%s: %s", file, *script->GetError() ? script->GetError() : "it cannot be read");
    }
    // Reached on both paths, and only after the values and the error text have been used, as both
    // come from the script.
    qo_lib::Script().DestroyLuaScript(script);
    return ran;
}
