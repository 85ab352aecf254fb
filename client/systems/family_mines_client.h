#pragma once

#include "client/scene/battle/mode_fight.h"
#include "common/protocol/mining.h"
#include "common/systems/mining/war_phase.h"
#include "common/world/events.h"
#include "common/world/system_part.h"

// the owners of the mines and the families that want them have changed
extern qo_lib::QoEventDefine CEV_FAMILY_MINES;
extern qo_lib::QoEventDefine CEV_MINE_DEFENDERS;  // int place: its defenders, or which of them are beaten
// const CFamilyMiningHeroInfo*, bool from the player's own family: the defender that the player has tapped.
extern qo_lib::QoEventDefine CEV_MINE_DEFENDER;
extern qo_lib::QoEventDefine CEV_MINE_DEFENCE_SET;  // the player's own team stands there
extern qo_lib::QoEventDefine CEV_MINE_DAY_REWARD;   // the player has claimed the day's reward

// The families' war for the five mines: a part of the game system "mining" with its own fights.
class CFamilyMinesClt : public CSystemPart {
public:
    const CFamilyMines& GetMines() const { return m_mines; }
    EWarPhase GetPhase() const { return m_phase; }  // from the server's last message
    LineUp GetOwnDefence() const;                   // empty while the player doesn't defend the family's mine
    // By the clock, for countdowns. When the phase differs from the server's, it asks for the mines again.
    SWarStep GetNextStepTime();

    void Send_GetFamilyMining() const;
    void Send_GetFamilyDefanse(int32_t place) const;
    void Send_FamilyApply(int32_t place) const;
    void Send_GetFamilyDefenseHero(int32_t place, uint64_t memberId) const;
    void Send_GetFamilyFriendHero(int32_t place, uint64_t memberId) const;
    void Send_FamilySetHero(int32_t place, const LineUp& heroes) const;
    // against the defender that the player has looked at last
    void Send_FamilyStartFight(int32_t place, const LineUp& heroes);
    void Send_FamilyFightResult();
    void Send_GetDayReward() const;

private:
    struct SFight {
        int32_t place = -1;  // -1 while none is awaited or fought
        uint64_t defenderId = 0;
    };

    void RegisterCmds(CCmdChannel& channel) override;

    void RC_GetFamilyMining(CGameUser&, Form<&SFamilyMines::Serialize>&& told);
    void RC_GetFamilyDefense(CGameUser& user, int32_t place, Rows<int16_t, CFamilyMiningHeroInfo> defenders,
                             Rows<int16_t, uint64_t> alive);
    void RC_FamilyApply(CGameUser&, Form<&SMineApplied::Serialize>&& told);
    void RC_GetFamilyDefenseHero(CGameUser&, SMineOpponent opponent);
    void RC_FamilyFight(CGameUser& user, Result<EMiningError, SSentFighters> fighters);
    void RC_FamilySetHero(CGameUser&, int32_t place, Rows<int16_t, CFamilyMiningHeroInfo> defenders);
    void RC_GetFamilyFriendHero(CGameUser& user, const SMineDefence& told);
    void RC_GetDayReward(CGameUser&, EMiningError code);
    void RC_FamilyMiningInfo(CGameUser& user, uint32_t coolDownEnd, uint32_t rewardDay);

    bool EnterFamilyFight(int32_t place, CFightCopies copies) const;

    CFamilyMines m_mines;
    EWarPhase m_phase = kWarApplying;
    uint32_t m_nextAsking = 0;
    SFight m_awaited;
    SFight m_fight;
    CFamilyMiningHeroInfo m_opponent;  // as shown by the last popup
    LineUp m_ownDefence = kEmptyLineUp;
};

CFamilyMinesClt* FamilyMines();  // null without a world
