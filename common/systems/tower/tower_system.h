#pragma once

#include <cstdint>
#include <optional>

#include "common/model/reward.h"
#include "common/world/game_system.h"

class CGameUser;

inline constexpr char kTowerSystemName[] = "babel";

enum BabelError : uint8_t {
    kBabelOk = 0,
    kBabelNoResetLeft = 1,
    kBabelLacksLevel = 2,
    kBabelUntouched = 3,  // there is nothing to reset
    kBabelNoClimbLeft = 4,
    kBabelLacksDiamonds = 5,
    kBabelNothingToClimb = 6,  // the player has already reached their best floor
    kBabelNoClimbs = 7,        // the player's VIP level has none
};

// What the chest of a floor holds.
struct STowerReward {
    bool Serialize(qo_lib::QoPacket& packet);

    int32_t gold = 0;
    int32_t patches = 0;  // the coins of the tower's shop
    int32_t itemId = 0;   // 0 for none
    int32_t itemCount = 0;
};

// The game system "babel": what a player can do in the tower, and the rewards there. The player's climb is in
// CGameUser::GetBabel.
class CGsBabelMgr : public CGameSystemImp {
    QO_CLASS(CGsBabelMgr)

public:
    bool Init(const qo_lib::QoIni& /*config*/) override { return true; }

    BabelError CheckEnter(const CGameUser& user) const;
    BabelError CheckReset(const CGameUser& user) const;
    BabelError CheckFastFight(const CGameUser& user) const;

    // The costs of the next fast climb. It begins with the player's current floor and ends at the player's best floor
    // at the latest.
    static int CountFastFloors(const CGameUser& user);
    static std::optional<int> FastPrice(const CGameUser& user);  // in diamonds; nothing when none is left today

    // What the script says.
    static STowerReward GetRewardInfo(const CGameUser& user, int floor);
    static SReward GetFastBabelExpItem(const CGameUser& user, int floor);  // of a floor that is climbed fast
    static int GetBabelExp(const CGameUser& user, int floor);              // for each hero who has won it
};

CGsBabelMgr* BabelSystem_Shared();  // null without a world
