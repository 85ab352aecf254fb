#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "common/model/user/line_up.h"

namespace qo_lib {
class QoDict;
class QoPacket;
}  // namespace qo_lib

class CGameUser;
struct SDropInfo;

// What a player has achieved in one stage.
struct SUserSubBattleInfo {
    static constexpr uint8_t kMaxStars = 3;
    static constexpr uint8_t kMaxPlays = 63;

    // An item drops when the plays reach the threshold; with a threshold of 0 nothing is counted.
    struct DropCounter {
        uint8_t count = 0;
        uint8_t threshold = 0;
    };
    using DropCounters = std::array<DropCounter, 5>;

    void BeginDay(uint32_t today);  // on another day: no plays and no purchases yet

    uint16_t id = 0;
    uint8_t stars = 0;
    uint8_t plays = 0;  // on that day
    uint8_t purchases = 0;
    uint32_t day = 0;
    DropCounters dropCounters;
};

enum EStarChestResult { kStarChestClosed, kStarChestUnknown, kStarChestTaken, kStarChestLacksStars };

// A player's progress in the campaign: stages, star chests, line-ups, and the fight that the player is entering.
class UserBattle {
public:
    enum ELineUp { kGeneral, kElite, kExplore };

    struct Drop {
        int32_t itemId = 0;
        uint8_t count = 0;
    };

    explicit UserBattle(CGameUser& user) : m_user(user) {}

    // The campaign has its own day numbers, and its day begins at midnight.
    static uint32_t GetNowDay();

    static ELineUp LineUpFor(int mapType);  // the line-up with which a fight of that type begins

    SUserSubBattleInfo* FindUserSubBattleInfo(uint32_t stageId);
    int GetBattleStar(uint32_t stageId) const;
    bool IsFinishSubBattle(uint32_t stageId) const { return GetBattleStar(stageId) > 0; }
    void SetBattleStar(uint32_t stageId, int stars);
    void AddBattleStar(uint32_t stageId, int stars);  // never lowers them

    void BeginDay();  // of all stages, when it is due; each stage also begins it when it is asked about
    int GetPlayBattlCount(uint32_t stageId) const;
    // Whether the player can play the stage again today. 0 plays a day means any number. It begins the stage's new day
    // when that is due.
    bool CheckSubBattlePlayCount(uint32_t stageId, int playsPerDay);
    void AddSubBattlePlayCount(uint32_t stageId, const SDropInfo* drops);
    void RecoverCountItem(uint32_t stageId, uint8_t threshold);  // the counters of the stage's drops begin again
    void ExchangeDropCounters(std::map<uint32_t, SUserSubBattleInfo::DropCounters>& counters);

    uint8_t FindUserStarGetInfo(uint32_t chapterId) const;  // the chests taken, as decimal digits: 101 is the outer two
    EStarChestResult CheckStarGet(uint32_t chapterId, unsigned chest) const;
    void AddStarGetCount(uint32_t chapterId, unsigned chest);

    // The combat values of the three line-ups.
    int GetToPvE_PTGs() const { return GetLineUpCombat(m_user, lineUps[kGeneral]); }
    int GetToPvE_JYGs() const { return GetLineUpCombat(m_user, lineUps[kElite]); }
    int GetToTXGs() const { return GetLineUpCombat(m_user, lineUps[kExplore]); }

    bool Serialize(qo_lib::QoPacket& packet);  // reading drops the stages without a star
    bool Load(qo_lib::QoDict& record);
    bool Save(qo_lib::QoDict& record);
    void Destroy();

    uint32_t nextGeneral = 0;  // the furthest stages that are open
    uint32_t nextElite = 0;
    std::array<LineUp, 3> lineUps = {kEmptyLineUp, kEmptyLineUp, kEmptyLineUp};

    // From the server's answer to entering a stage.
    uint32_t curStage = 0;
    std::array<int32_t, 3> enterValues{};
    std::array<std::vector<Drop>, 3> waveDrops;
    bool enterFlag = false;

private:
    SUserSubBattleInfo* MakeStage(uint32_t stageId);  // null for an id that no form could hold
    void SerializeStages(qo_lib::QoPacket& packet);

    CGameUser& m_user;
    std::map<uint32_t, SUserSubBattleInfo> m_stages;
    std::map<uint16_t, uint8_t> m_starChests;  // by chapter; a decimal digit for each chest
};
