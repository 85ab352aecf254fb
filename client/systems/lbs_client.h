#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "common/protocol/lbs.h"
#include "common/systems/lbs/lbs_fight_room.h"
#include "common/systems/lbs/lbs_system.h"
#include "engine/base/geometry.h"
#include "qo_lib/event.h"

class CGameCreature;

extern qo_lib::QoEventDefine CEV_LBS_HALL;       // the server lets the player in, or has sold a duel
extern qo_lib::QoEventDefine CEV_LBS_WAIT;       // the player's challenge has been sent; the answer is awaited
extern qo_lib::QoEventDefine CEV_LBS_WAIT_END;   // it is answered, or has got lost
extern qo_lib::QoEventDefine CEV_LBS_CANCELLED;  // the challenger isn't waiting any more
extern qo_lib::QoEventDefine CEV_LBS_ERROR;      // int LBSError

// The other player, who is being challenged or has challenged the player.
struct SDuelist {
    uint64_t id = 0;
    std::string name;
    int32_t serverId = 0;
};

// The game system "lbs" on the client: the player's challenges, those of others, and the messages about a duel.
//
// For a challenge the server moves the player to another game server. Every way out of it, and the end of each duel,
// closes that connection. Then the game stage brings the player home.
class CGsLBSMgrClt : public CGsLBSMgr {
    QO_CLASS(CGsLBSMgrClt)

public:
    static constexpr int kShownPlayers = 10;
    using ShowPositions = std::array<engine::Vec2, kShownPlayers>;

    bool Init(const qo_lib::QoIni& config) override;  // also fails when the places in the hall do not suit

    const ShowPositions& GetShowPositions() const { return m_showPositions; }

    void Send_EnterHall(bool open) const;
    void Send_BuyNum() const;
    void Send_FightAsk(const LineUp& heroes) const;              // challenges the player from SetClickUser
    void Send_FightAnswer(const std::optional<LineUp>& heroes);  // none refuses; only the first answer counts
    void Send_FightCancel() const;                               // and goes home
    static void GoHome();  // from the other game server; does nothing for a player who isn't there

    void SetClickUser(SDuelist opponent) { m_opponent = std::move(opponent); }
    const SDuelist& GetOpponent() const { return m_opponent; }

    // An open challenge from somebody else, until it is answered, cancelled or too late.
    const SDuelist* GetChallenger() const { return m_challenger ? &m_challenger->who : nullptr; }
    // Also true when the time to answer is over, because the window must then refuse it.
    bool HasPendingFightAsk() const { return m_challenger && m_challenger->isPending; }
    uint32_t GetAnswerTime() const { return m_challenger ? m_challenger->answerBy : 0; }  // in server time
    // True once for each challenge, when the city is there to show it.
    bool OpenFightAsk();
    bool HasFightAskWaiting() const;  // not shown yet, and there is still time to answer

private:
    struct SChallenge {
        SDuelist who;
        uint32_t answerBy = 0;
        bool isPending = true;  // not shown yet
    };

    bool ReadShowPositions(const qo_lib::QoIni& config);
    void ControlFirstHero() const;

    void RC_EnterHall(CGameUser& user, LBSError code, bool open, const SDuelCounts& counts, const LineUp& lineUp);
    void RC_BuyNum(CGameUser& user, const Result<LBSError, SDuelCounts>& counts);
    void RC_AcrossFightAsk(CGameUser& user, const SDuelChallenge& challenge);
    void RC_FightAskBack(CGameUser&, LBSError code);
    void RC_FightAnswerBack(CGameUser&, bool accepted);
    void RC_FightRoomState(CGameUser& user, LBSFightRoom::EState state);
    void RC_FightRoomInfo(CGameUser& user, int8_t result);
    void RC_FightCancel(CGameUser&, uint64_t challengerId);
    void Event_EnterWorld(CGameCreature* creature);
    void Event_LeaveWorld(CGameCreature* creature);
    void Event_Reconnect(CGameUser* user);
    void Event_FightRoomState(LBSFightRoom* room, int32_t state);

    ShowPositions m_showPositions;
    SDuelist m_opponent;
    std::optional<SChallenge> m_challenger;
};

CGsLBSMgrClt* LBSSystem();  // null without a world
