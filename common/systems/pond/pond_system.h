#pragma once

#include <cstdint>
#include <optional>

#include "common/world/game_system.h"

class CGameUser;
struct SShellData;

enum EPondError : uint8_t {
    kPondOk = 0,
    kPondNoUser = 1,
    kPondUnknownPrice = 2,
    kPondAtFirstShell = 3,
    kPondNoResetLeft = 6,
    kPondNoMoreToBuy = 7,
    kPondLacksDiamonds = 8,
    kPondLacksGold = 9,
};

// The game system "pond": five shells that are opened in turn, each for its price. A player's day there is CUserPond.
class CGsPondMgr : public CGameSystemImp {
    QO_CLASS(CGsPondMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;

    static bool CheckInPond(int userLevel);
    // whether the player can pay for it
    static EPondError CheckRes(const CGameUser* user, int shell, SShellData& data);
    static EPondError CheckReset(const CGameUser* user);     // back to the first shell
    static EPondError CheckBuyCount(const CGameUser* user);  // of one more reset

    static int ResetsLeft(const CGameUser& user);
    static std::optional<int> ResetPrice(const CGameUser& user);  // nothing when the player can't buy any more

    struct SFind {
        int itemId = 0;
        int count = 0;
    };
    static SFind GetShellItem(int itemType, int userLevel, uint8_t shell);
};
