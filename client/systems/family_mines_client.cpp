#include "client/systems/family_mines_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "client/core/reactions.h"
#include "client/scene/battle/stations.h"
#include "client/systems/mining_client.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/record/record_io.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/protocol/mining.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

using qo_lib::QoPacket;

qo_lib::QoEventDefine CEV_FAMILY_MINES("FamilyMines", "");
qo_lib::QoEventDefine CEV_MINE_DEFENDERS("MineDefenders", "i");
qo_lib::QoEventDefine CEV_MINE_DEFENDER("MineDefender", "pb");
qo_lib::QoEventDefine CEV_MINE_DEFENCE_SET("MineDefenceSet", "");
qo_lib::QoEventDefine CEV_MINE_DAY_REWARD("MineDayReward", "");

namespace {

const RegisterSystemPart<CFamilyMinesClt> part(kMiningSystemName);

const RegisterReactions reactions("family mines' fights", [](CReactions& on) {
    on.Event(EVENT_USER_RECONNECT, [] {
        if (FamilyMines()) FamilyMines()->Report();
    });
});

constexpr int16_t kNoReply = 0;

template <class... Fields>
void SendTo(QoPacket& packet, int16_t replyId, Fields... fields) {
    if (GetUser()) App()->SendPacket(WriteFields(packet, fields...), replyId);
}

// The base of the eleven attributes from the hit points to the dodge.
void Strengthen(CGameNpc& defender, double factor) {
    for (int attr = kAttrMaxHp; attr <= kAttrDodge; ++attr) {
        SAttrValue& value = defender.data[static_cast<EAttr>(attr)];
        value.SetBase(Truncate(value.GetBase() * factor));
    }
    defender.data.Recover();
}

}  // namespace

CFamilyMinesClt* FamilyMines() {
    return part.Find();
}

void CFamilyMinesClt::RegisterCmds(CCmdChannel& channel) {
    using Self = CFamilyMinesClt;
    using namespace s2c_mining;
    static const Command<Self> kCommands[] = {
        {kFamilyMines, &Self::RC_GetFamilyMining, "s2c_mining_get_family_mining_back"},
        {kDefenders, &Self::RC_GetFamilyDefense, "s2c_mining_get_family_defense_back"},
        {kApplied, &Self::RC_FamilyApply, "s2c_mining_family_apply_back"},
        {kEnemy, &Self::RC_GetFamilyDefenseHero, "s2c_mining_get_family_defense_hero_back"},
        {kFamilyFightStarted, &Self::RC_FamilyFight, "s2c_mining_family_start_fight_back"},
        {kDefenceSet, &Self::RC_FamilySetHero, "s2c_mining_family_setHero_back"},
        {kDefence, &Self::RC_GetFamilyFriendHero, "s2c_mining_get_family_friend_hero_back"},
        {kDayRewardTaken, &Self::RC_GetDayReward, "s2c_mining_get_day_reward_back"},
        {kOwnFamilyWar, &Self::RC_FamilyMiningInfo, "s2c_mining_family_minning_info"},
    };
    channel.AddCmds(this, kCommands);
}

// Every countdown calls this at each tick, so an unanswered question waits for a while.
SWarStep CFamilyMinesClt::GetNextStepTime() {
    constexpr uint32_t kPause = 5;
    const SWarStep step = GetWarStep(GetServerTime());
    if (step.phase != m_phase && GetServerTime() >= m_nextAsking && App()->Link().SendsAtOnce()) {
        m_nextAsking = GetServerTime() + kPause;
        Send_GetFamilyMining();
    }
    return step;
}

LineUp CFamilyMinesClt::GetOwnDefence() const {
    const CFamilyMiningInfo* mine = GetUser() ? m_mines.Find(m_mines.FindMineOf(GetUser()->family.id)) : nullptr;
    return mine && mine->FindDefense(GetUser()->GetDbId()) ? m_ownDefence : kEmptyLineUp;
}

void CFamilyMinesClt::Send_GetFamilyMining() const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kGetFamilyMines), kNoReply);
}
void CFamilyMinesClt::Send_GetFamilyDefanse(int32_t place) const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kGetDefenders), s2c_mining::kDefenders, place);
}
void CFamilyMinesClt::Send_FamilyApply(int32_t place) const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kApply), s2c_mining::kApplied, place);
}
void CFamilyMinesClt::Send_GetFamilyDefenseHero(int32_t place, uint64_t memberId) const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kGetEnemy), s2c_mining::kEnemy, place, memberId);
}
void CFamilyMinesClt::Send_GetFamilyFriendHero(int32_t place, uint64_t memberId) const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kGetDefence), s2c_mining::kDefence, place, memberId);
}
void CFamilyMinesClt::Send_FamilySetHero(int32_t place, const LineUp& heroes) const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kSetDefence), s2c_mining::kDefenceSet, place, heroes);
}
void CFamilyMinesClt::Send_GetDayReward() const {
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kTakeDayReward), s2c_mining::kDayRewardTaken);
}

void CFamilyMinesClt::Send_FamilyStartFight(int32_t place, const LineUp& heroes) {
    if (!GetUser()) return;
    GetUser()->GetMining().familyLineUp = heroes;
    m_awaited = {place, m_opponent.memberId};
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kStartFamilyFight), s2c_mining::kFamilyFightStarted, place,
           m_opponent.memberId, heroes);
}

void CFamilyMinesClt::Send_FamilyFightResult() {
    const SFight fight = std::exchange(m_fight, {});
    if (!GetUser() || fight.place < 0) return;
    m_report = SReport{fight, GetUser()->GetMining().CheckFamilyFightOver()};
    Report();
}

void CFamilyMinesClt::Report() const {
    if (!m_report) return;
    const auto& [fight, won] = *m_report;
    SendTo(BeginWriteCmd(Packet(), c2s_mining::kFamilyFought), kNoReply, won, fight.place, fight.defenderId);
}

int CFamilyMinesClt::RC_GetFamilyMining(QoPacket& in) {
    CFamilyMines told = m_mines;
    uint8_t phase = kWarApplying;
    if (!told.SerializeFamilyList(in, phase) || !GetUser()) return kUnreadable;
    m_mines = std::move(told);
    m_phase = static_cast<EWarPhase>(std::min<uint8_t>(phase, kWarFighting));
    Broadcast(CEV_FAMILY_MINES);
    return kHandled;
}

int CFamilyMinesClt::RC_GetFamilyDefense(QoPacket& in) {
    int32_t place = -1;
    in << place;
    CFamilyMiningInfo unknown;
    CFamilyMiningInfo* mine = m_mines.Find(place);
    CFamilyMiningInfo told = mine ? *mine : unknown;
    const uint64_t familyId = GetUser() ? GetUser()->family.id : 0;
    if (!told.SerializeMembers(in) || !told.SerializeAlive(in, familyId) || !GetUser()) return kUnreadable;
    if (!mine) return kHandled;
    m_report.reset();
    *mine = std::move(told);
    Broadcast(CEV_MINE_DEFENDERS, place);
    return kHandled;
}

int CFamilyMinesClt::RC_FamilyApply(QoPacket& in) {
    uint8_t code = 0;
    int32_t place = -1;
    in << code << place;
    CFamilyMiningInfo unknown;
    CFamilyMiningInfo* mine = m_mines.Find(place);
    if (code == kMiningOk) (mine ? *mine : unknown).SerializeApplications(in);
    if (in.IsError() || !GetUser()) return kUnreadable;
    if (code != kMiningOk) {
        Broadcast(CEV_MINING_ERROR, int{code});
    } else {
        Broadcast(CEV_FAMILY_MINES);
    }
    return kHandled;
}

int CFamilyMinesClt::RC_GetFamilyDefenseHero(QoPacket& in) {
    CFamilyMiningHeroInfo told;
    in << told.memberId;
    if (!told.SerializeFriend(in) || !told.SerializeEnemy(in) || !GetUser()) return kUnreadable;
    m_opponent = std::move(told);
    Broadcast(CEV_MINE_DEFENDER, static_cast<const CFamilyMiningHeroInfo*>(&m_opponent), false);
    return kHandled;
}

int CFamilyMinesClt::RC_GetFamilyFriendHero(QoPacket& in) {
    CFamilyMiningHeroInfo told;
    in << told.memberId;
    if (!told.SerializeSlots(in) || !told.SerializeFriend(in) || !GetUser()) return kUnreadable;
    if (told.memberId == GetUser()->GetDbId()) m_ownDefence = told.slots;
    Broadcast(CEV_MINE_DEFENDER, static_cast<const CFamilyMiningHeroInfo*>(&told), true);
    return kHandled;
}

int CFamilyMinesClt::RC_FamilySetHero(QoPacket& in) {
    int32_t place = -1;
    in << place;
    CFamilyMiningInfo told;
    CFamilyMiningInfo* mine = m_mines.Find(place);
    if (!told.SerializeMembers(in) || !GetUser()) return kUnreadable;
    if (!mine) return kHandled;
    mine->defenders = std::move(told.defenders);
    Broadcast(CEV_MINE_DEFENCE_SET);
    Broadcast(CEV_MINE_DEFENDERS, place);
    return kHandled;
}

int CFamilyMinesClt::RC_GetDayReward(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    if (code != kMiningOk) {
        Broadcast(CEV_MINING_ERROR, int{code});
    } else {
        Broadcast(CEV_MINE_DAY_REWARD);
    }
    return kHandled;
}

int CFamilyMinesClt::RC_FamilyMiningInfo(QoPacket& in) {
    uint32_t coolDownEnd = 0;
    uint32_t rewardDay = 0;
    if ((in << coolDownEnd << rewardDay).IsError() || !GetUser()) return kUnreadable;
    GetUser()->GetMining().familyFightCoolDownEnd = coolDownEnd;
    GetUser()->GetMining().familyRewardDay = rewardDay;
    return kHandled;
}

int CFamilyMinesClt::RC_FamilyFight(QoPacket& in) {
    uint8_t code = 0;
    CFightCopies copies;
    in << code;
    if (in.IsError() || (code == kMiningOk && !ReadFightCopies(in, copies)) || !GetUser()) return kUnreadable;
    const SFight fight = std::exchange(m_awaited, {});
    CFamilyMiningInfo* mine = m_mines.Find(fight.place);
    if (!mine) return kHandled;  // nobody waits for it any more
    if (code != kMiningOk) {
        if (code == kMiningDefenderBeaten) {
            mine->KillDefense(GetUser()->family.id, fight.defenderId);
            Broadcast(CEV_MINE_DEFENDERS, fight.place);
        }
        Broadcast(CEV_MINING_ERROR, int{code});
        return kHandled;
    }
    m_report.reset();
    if (m_opponent.memberId == fight.defenderId && EnterFamilyFight(fight.place, std::move(copies))) m_fight = fight;
    return kHandled;
}

bool CFamilyMinesClt::EnterFamilyFight(int32_t place, CFightCopies copies) const {
    constexpr uint32_t kUsualMap = 4;
    const uint32_t mapId = App()->Config().game["ttt"]["mapid"];
    CMap* map = BeginModeFight(mapId ? mapId : kUsualMap, kMapFamilyMine, "ttt", std::move(copies));
    if (!map) {
        qo_lib::qoLog().Error("minging family init scene error : mapid = %d", static_cast<int>(mapId));
        return false;
    }
    EnterOwnSide(*map);
    const float power = MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(place)].upPower;
    auto& enemies = GetUser()->GetMining().familyEnemies;
    enemies = m_opponent.MakeHeroes();
    for (int i = 0; i < kLineUpSize; ++i) {
        CGameNpc* enemy = enemies[i].Get();
        if (!enemy) continue;
        AddEnemy(*map, *enemy, i + 1);
        Strengthen(*enemy, std::clamp(power, 1.f, 1.3f));
    }
    BeginBattle();
    return true;
}
