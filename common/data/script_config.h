#pragma once

#include <array>
#include <string>

// The balance values of game_config.lua. The values below only apply until a file has run. After that, a missing global
// is 0.
class CGsCfg {
public:
    CGsCfg() = delete;

    static bool LoadConfig(const char* file);  // false, and nothing changes, when the file does not run

    static inline std::string defaultversion = "1.0.0";  // the app's version name; the Java side sets it

    static inline std::array<int, 10> CrePosOffsetY{};  // of the creature slots in a battle
    static inline int PondLevel = 0;
    static inline int HeadLevel = 0;
    static inline int BuyTipsLevel = 0;
    static inline int BuyGuideID = 0;
    static inline int SkillEndBattle = 0;
    static inline int StartServerLevel = 34;
    static inline int StartServerLevelCount = 10;
    static inline int StartServerFamily = 35;
    static inline int StartServerFamilyCount = 3;
    static inline double battletalktime = 0.5;
    static inline int activityuptime = 0;
    static inline int maxstarlevel = 5;
    static inline int maxcolorlevel = 16;
    static inline int PVE_Time = 90000;  // a battle's limit in milliseconds
    static inline int UpTalentTypeNeed = 50;
    static inline int UpTalentValueNeed = 20;
    static inline int OpenTalentLv = 10;
    static inline int vipLotteryLv = 10;
    static inline int VipLotteryDiamond = 1000;
    static inline int ShowVipLottery = 8;
    static inline int KusoOpenTime = 43200;
    static inline int KusoTime = 86400;
    static inline int RandomOneDiamond = 20;
    static inline int RandomFiveDiamond = 80;
    static inline int RandomCost = 3;
    static inline int costchipnum = 5;
    static inline int getchipnum = 1;
    static inline int ChipOpenLevel = 5;
    static inline int ExploreOpenLevel = 12;
    static inline std::string ExploreShwoId;
    static inline std::string Explore_ath;
    static inline std::string Explore_sd;
    static inline std::string Explore_sd_count;
    static inline int ExploreBP = 6;
    static inline int ExploreCount = 5;
    static inline int openlogin = 5;
    static inline int closelogin = 4;
    static inline int isSifu = 0;
    static inline int talentOpenColor = 4;
    static inline int recharegeActivityTime = 1800;  // seconds; the file gives minutes
    static inline int ExploreBuyNum = 0;
    static inline int rechargeBase = 0;
    static inline int growDiamond = 0;
    static inline int growVipLv = 0;
};
