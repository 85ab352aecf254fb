/*
 * Reads the settings of the camp war and hands them out only when they fit together. Small readers
 * turn one entry into seconds, minutes into seconds, or a text into a list of numbers, and Read
 * fills a fresh object through them. The lists of costs and rewards are compared at the end, and a
 * mismatch is logged and gives an empty result instead of a partly usable set.
 */
#include "common/systems/camp_war/camp_war_settings.h"

#include "common/data/columns.h"
#include "common/data/resources.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

namespace {

const qo_lib::QoEntry& Setting(const char* key) {
    return GetSpecialSetting("campWar", key);
}

uint32_t Seconds(const char* key) {
    return static_cast<uint32_t>(Setting(key));
}

// The entry is in minutes, the result in seconds: 600 becomes 36000, which as a time of the day is
// 10:00.
uint32_t Minutes(const char* key) {
    return Seconds(key) * 60;
}

std::vector<int> List(const char* key) {
    return SplitList<int>(Setting(key).value, "|");
}

}  // namespace

std::optional<SCampWarSettings> SCampWarSettings::Read() {
    SCampWarSettings read;
    read.openLevel = Setting("openLevel");
    read.heroLevel = Setting("heroLevel");
    read.safeTime = Minutes("safetime");
    read.fightTime = Seconds("fighttime");
    read.startTime = Minutes("starttime");
    read.endTime = Minutes("endtime");
    read.plunderRate = Setting("plunderRate");
    read.cureRates.level = Setting("cureLevelRate");
    read.cureRates.star = Setting("cureStarRate");
    read.cureRates.color = Setting("cureColorRate");
    read.cureGold = Setting("cureGold");
    read.cureDiamonds = Setting("cureDiamond");
    read.cureItem = Setting("cureItemID");
    read.treasonStartTime = Minutes("treasonstarttime");
    read.treasonEndTime = Minutes("treasonendtime");
    read.treasonDiamonds = Setting("treasonDiamond");
    read.worshipReward = Setting("worshipReward");
    read.banquetStartTime = Minutes("canPartyStarttime");
    read.banquetEndTime = Minutes("canPartyEndtime");
    read.banquetLength = Seconds("partyLastTime");
    read.banquetPowerLength = Seconds("partyRewardLast");
    read.mealCosts = List("partyCost");
    read.mealRewards = List("partyReward");
    read.donationsPerDay = Setting("donateMaxNum");
    read.donationCosts = List("donateCost");
    read.donationResources = List("donateReward1");
    read.donationFeats = List("donateReward2");

    // The returned nullopt becomes Read's empty result, so a check can log and leave in one
    // statement. Only texts with a %d need the count.
    const auto complain = [](const char* text, int count = 0) {
        qo_lib::qoLog().Error(text, count);
        return std::nullopt;
    };
    // Equal lengths come first, so that the one comparison with kMeals covers both lists: 4 costs
    // with 3 rewards fail here, 3 with 3 fail below.
    if (read.mealCosts.size() != read.mealRewards.size())
        return complain("CGsCampWarMgr::Init  partyCost size() != partyReward.size() error");
    if (read.mealCosts.size() != kMeals) return complain("CGsCampWarMgr::Init  partyCost size() != %d error", kMeals);
    if (read.donationCosts.size() != read.donationResources.size())
        return complain("CGsCampWarMgr::Init  donateCost size() != donateReward1.size() error");
    if (read.donationCosts.size() != read.donationFeats.size())
        return complain("CGsCampWarMgr::Init  donateCost size() != donateReward2.size() error");
    // The three lists are equally long by now, so testing one is enough.
    if (read.donationCosts.size() != kDonations)
        return complain("CGsCampWarMgr::Init  donateCost size() != %d error", kDonations);
    return read;
}
