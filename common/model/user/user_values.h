#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "common/model/user/line_up.h"
#include "common/world/wire.h"

class CampWarUserData;
class FamilyInfo;
class LBSFightRoom;
class OrvikFightRoom;
class OrvikWaitRoom;
class PveOrvikFightRoom;
class PveOrvikTopInfo;
struct SOrvikScore;

// The plain values of a player's account, by subject: user.stamina.points.
//
// Times are server seconds, and days are numbers of GetNowDay. Level, experience, money and diamonds belong to the
// creature. The game systems create the records behind the pointers, which are null until then.
struct SUserValues {
    struct Account {
        uint64_t dbId = 0;  // of the role
        uint64_t id = 0;
        std::string serial;  // the name that is used to log in
        std::string channel;
        std::string channelId;
        int32_t authority = 0;    // GM commands need more than 0
        uint64_t locationId = 0;  // its record at the location service
        uint32_t createTime = 0;
        uint32_t loginTime = 0;
        uint32_t lastLevelUpTime = 0;
        int32_t oldSend = 0;
        int64_t currentIndex = 0;
        uint32_t reserved = 0;
    } account;

    struct Profile {
        uint32_t headId = 0;
        uint8_t renamed = 0;  // the next rename costs diamonds
        uint32_t renames = 0;
        uint64_t boundFriendId = 0;
        std::string boundFriendName;
        uint8_t shareState = 0;
    } profile;

    struct Absence {
        uint32_t leaveTime = 0;
        uint32_t seconds = 0;  // of the last absence, and the experience that it has earned
        uint32_t exp = 0;
    } absence;

    struct Stamina {
        int16_t points = 0;
        uint32_t lastAddTime = 0;
        uint32_t purchaseDay = 0;
        uint8_t purchases = 0;
    } stamina;

    struct SkillPoints {
        uint8_t points = 0;
        uint32_t lastAddTime = 0;
        uint8_t purchases = 0;
    } skillPoints;

    struct Vip {
        uint32_t paid = 0;
        uint32_t rechargeDiamonds = 0;  // the sum of this and the reward points decides the VIP level
        uint32_t rewardPoints = 0;
        SBitSet<8> packs;
    } vip;

    struct Draws {
        uint32_t nextFreeTime = 0;
        int32_t count = 0;
        int32_t tenCount = 0;
        int32_t allTimeCount = 0;
    };
    struct Lottery {
        Draws gold;
        Draws diamond;
        uint8_t freeGoldDraws = 0;  // left today
        int32_t vipDraws = 0;
        int32_t weekVipDraws = 0;
    } lottery;

    struct GoldHand {
        uint8_t uses = 0;  // today
    } goldHand;

    struct RechargeReturn {
        uint32_t spins = 0;
        uint8_t spinsToday = 0;
        std::vector<int32_t> results;  // the latest, oldest first
    } rechargeReturn;

    struct GrowthFund {
        uint8_t bought = 0;
        SBitSet<16> taken;
    } growthFund;

    struct SevenDays {
        static constexpr int kCount = 7;
        uint32_t lastDay = 0;  // on which a gift was taken
        SBitSet<1> taken;
    } sevenDays;

    struct SignIn {
        uint32_t lastDay = 0;
        uint8_t monthCount = 0;
        bool vipRewardTaken = false;  // today
        int32_t vipCalendarDay = 0;
    } signIn;

    struct DayStamps {
        uint32_t lastReset = 0;
        uint32_t lastResetMonth = 0;
        uint32_t activity = 0;
        uint32_t loginShop = 0;
    } days;

    struct Guide {
        bool needFightShow = false;  // the tutorial fight still has to be shown
        bool needForced = false;
        bool jump = false;
        bool forcing = false;
        SBitSet<1024> finished;
    } guide;

    struct Challenge {
        SBitSet<1> finished;
    } kuso;

    struct Merchant {
        uint32_t arrivalTime = 0;
        uint16_t fights = 0;  // progress towards the merchant's next visit
        bool present = false;
    } merchant;

    struct ServerMail {
        int32_t newestId = 0;
        int32_t lowestId = 0;  // older ones no longer matter
        std::vector<int32_t> taken;
    } serverMail;

    struct BlockedPlayer {
        bool Serialize(qo_lib::QoPacket& packet) { return !(packet << id << name << head << level).IsError(); }

        uint64_t id = 0;
        std::string name;
        std::string head;
        int16_t level = 0;
    };
    struct Chat {
        uint32_t startTime = 0;
        std::vector<BlockedPlayer> blocked;
    } chat;

    struct Combat {
        int32_t total = 0;  // of all heroes, from the last ComposeHeroGS
        int32_t best = 0;
    } combat;

    struct Campaign {
        uint32_t wins = 0;
        uint32_t fights = 0;
        uint32_t eliteWins = 0;
        uint32_t eliteFights = 0;
        uint32_t doubleExpEndTime = 0;
    } campaign;

    struct Tower {
        int32_t bestFloor = 0;
        int32_t patches = 0;
        uint8_t resets = 0;  // today
        bool floorDone = false;
    } tower;

    struct Tickets {
        uint8_t count = 0;
        uint32_t coolDownEnd = 0;
    };
    struct Explore {
        Tickets shared;                 // of the places 0 to 2
        std::array<Tickets, 3> places;  // of the places 3 to 5
        int16_t sharedPurchases = 0;    // today
        int16_t placePurchases = 0;
    } explore;

    struct WorldBoss {
        uint16_t fights = 0;  // today
        uint8_t coolDownPurchases = 0;
        uint32_t nextFightTime = 0;
        uint32_t lastResult = 0;
        LineUp lineUp = kEmptyLineUp;
    } worldBoss;

    struct Orvik {
        int32_t state = 0;  // 2 in a wait room, 3 in a fight
        uint32_t score = 0;
        uint32_t rank = 0;
        int32_t patches = 0;
        int8_t freeFights = 0;
        int8_t boughtFights = 0;
        int32_t heroSlot = kNoHero;
        uint8_t roomKind = 0;
        std::shared_ptr<SOrvikScore> scoreRecord;
        std::shared_ptr<OrvikWaitRoom> waitRoom;
        std::shared_ptr<OrvikFightRoom> fightRoom;
    } orvik;

    struct PveOrvik {
        int32_t bestRank = 0;
        int32_t previousBestRank = 0;  // before the server's last update
        int32_t patches = 0;
        int8_t fights = 0;  // today
        int8_t boughtFights = 0;
        uint32_t coolDownEnd = 0;
        LineUp attack = kEmptyLineUp;
        LineUp defence = kEmptyLineUp;
        std::shared_ptr<PveOrvikTopInfo> ranking;
        std::array<std::shared_ptr<PveOrvikTopInfo>, 3> opponents;
        std::shared_ptr<PveOrvikFightRoom> fightRoom;
    } pveOrvik;

    // Duels with players nearby.
    struct Lbs {
        int32_t fragments = 0;
        int8_t freeFights = 0;
        int8_t boughtFights = 0;
        LineUp lineUp = kEmptyLineUp;
        std::shared_ptr<LBSFightRoom> fightRoom;
    } lbs;

    struct Family {
        uint64_t id = 0;
        std::string name;
        int8_t worships = 0;  // today
        uint16_t staminaSpent = 0;
        std::map<uint64_t, uint32_t> rejoinTimes;  // by family
        uint32_t waitSeconds = 0;                  // from the last refused attempt to join or kick
        std::shared_ptr<FamilyInfo> record;
    } family;

    struct CampWar {
        uint8_t camp = 0;
        uint8_t oldCamp = 0;
        int32_t feats = 0;
        std::shared_ptr<CampWarUserData> record;
    } campWar;
};
