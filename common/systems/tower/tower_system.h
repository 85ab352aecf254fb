#pragma once

#include <cstdint>
#include <optional>

#include "common/model/reward.h"
#include "common/world/game_system.h"

class CGameUser;

constexpr char kTowerSystemName[] = "babel";

enum BabelError : uint8_t {
    kBabelOk = 0,
    kBabelNoResetLeft = 1,
    kBabelLacksLevel = 2,
    kBabelUntouched = 3,  // there is nothing to reset
    kBabelNoClimbLeft = 4,
    kBabelLacksDiamonds = 5,
    kBabelNothingToClimb = 6,  // he stands where he has been at best
    kBabelNoClimbs = 7,        // his VIP level has none
};

// What the chest of a floor holds.
struct STowerReward {
    bool Serialize(qo_lib::QoPacket& packet);

    int32_t gold = 0;
    int32_t patches = 0;  // the coins of the tower's shop
    int32_t itemId = 0;   // 0 for none
    int32_t itemCount = 0;
};

// The game system "babel": what a player may do in the tower, and what it brings him. His climb lies in
// CGameUser::GetBabel.
class CGsBabelMgr : public CGameSystemImp {
    QO_CLASS(CGsBabelMgr)

public:
    bool Init(const qo_lib::QoIni& /*config*/) override { return true; }

    BabelError CheckEnter(const CGameUser& user) const;
    BabelError CheckReset(const CGameUser& user) const;
    BabelError CheckFastFight(const CGameUser& user) const;

    // Of the next fast climb. It begins with the floor on which he stands and ends with his best at the latest.
    static int CountFastFloors(const CGameUser& user);
    static std::optional<int> FastPrice(const CGameUser& user);  // in diamonds; nothing when none is left today

    // What the script says.
    static STowerReward GetRewardInfo(const CGameUser& user, int floor);
    static SReward GetFastBabelExpItem(const CGameUser& user, int floor);  // of a floor that is climbed fast
    static int GetBabelExp(const CGameUser& user, int floor);              // for each hero who has won it
};

CGsBabelMgr* BabelSystem_Shared();  // null without a world
