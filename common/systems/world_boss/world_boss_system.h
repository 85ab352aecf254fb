#pragma once

#include <cstdint>

#include "common/world/game_system.h"

class CGameUser;
struct SWorldBossInfo;

namespace qo_lib {
class QoExpr;
}

enum EWorldBossError : uint8_t {
    kWorldBossOk = 0,
    kWorldBossLowLevel = 1,
    kWorldBossCooling = 2,
    kWorldBossLacksDiamonds = 3,
    kWorldBossLacksGold = 4,
    kWorldBossNoMorePurchases = 5,  // today
    kWorldBossNoPurchases = 6,      // for the player's VIP level
};

// The game system "worldboss": between two times of the day all players fight one boss together and share its hit
// points. This is what client and servers both check. Its settings are in the section "worldboss" of game_special.ini.
class CGsWorldBossMgr : public CGameSystemImp {
    QO_CLASS(CGsWorldBossMgr)

public:
    bool Init(const qo_lib::QoIni& config) override;

    struct SShowTime {
        bool isOpen;
        uint32_t seconds;  // until that changes
    };
    SShowTime GetShowTime() const;
    uint32_t GetNextStart() const;  // in server time, and never now
    static constexpr int kDaysOfYear = 366;
    uint32_t GetBossDay() const;            // the year, in such days, and the day of it
    const SWorldBossInfo* GetBoss() const;  // the boss that stays until then; null for a day without one
    uint8_t GetBossWeekday() const;         // the boss's weekday, for worldbossreward.csv

    static int GetEnterLevel();
    static int GetLowestHeroLevel();
    static uint32_t GetCoolTime();

    EWorldBossError CheckEnter(const CGameUser& user) const;
    EWorldBossError CheckFight(const CGameUser& user) const;
    EWorldBossError CheckCoolTime(const CGameUser& user) const;
    EWorldBossError CheckUpPowerGold(CGameUser& user) const;
    EWorldBossError CheckUpPowerDiamond(CGameUser& user) const;

    static int CoolTimePrice(const CGameUser& user);  // of the next purchase, in diamonds; after its check
    int PowerGold(CGameUser& user) const;
    int PowerDiamonds(CGameUser& user) const;

private:
    uint32_t m_start = 0;  // seconds since midnight
    uint32_t m_end = 0;
    qo_lib::QoExpr* m_powerGold = nullptr;
    qo_lib::QoExpr* m_powerDiamonds = nullptr;
};

CGsWorldBossMgr* WorldBossSystem_Shared();  // null without a world
