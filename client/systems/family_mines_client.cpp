/*
 * Runs the client's side of the families' war for the mines: it holds the mines as the server told
 * them, keeps the phase up to date and carries a fight from the request to its report. A fight
 * needs a fixed order. The defender is looked at first and becomes m_opponent, then the start is
 * requested and noted in m_awaited, the answer builds the scene and moves the note to m_fight, and
 * the result is sent from there. Place -1 in either note means that there is no such fight.
 */
#include "client/systems/family_mines_client.h"

#include <algorithm>
#include <utility>

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/stations.h"
#include "client/systems/mining_client.h"
#include "common/model/creature/npc.h"
#include "common/model/map/map.h"
#include "common/model/user/user.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

qo_lib::QoEventDefine CEV_FAMILY_MINES("FamilyMines", "");
qo_lib::QoEventDefine CEV_MINE_DEFENDERS("MineDefenders", "i");
qo_lib::QoEventDefine CEV_MINE_DEFENDER("MineDefender", "pb");
qo_lib::QoEventDefine CEV_MINE_DEFENCE_SET("MineDefenceSet", "");
qo_lib::QoEventDefine CEV_MINE_DAY_REWARD("MineDayReward", "");

namespace {

// Constructed with the program's static objects, it registers the part under the mining system;
// FamilyMines later finds the instance through it.
const RegisterSystemPart<CFamilyMinesClt> part(kMiningSystemName);

// The base of the eleven attributes from the hit points to the dodge.
void Strengthen(CGameNpc& defender, double factor) {
    for (int attr = kAttrMaxHp; attr <= kAttrDodge; ++attr) {
        SAttrValue& value = defender.data[static_cast<EAttr>(attr)];
        // The base is changed for good and the fraction is cut off: 105 with a factor of 1.3 gives
        // 136. A second call on the same hero would multiply again.
        value.SetBase(Truncate(value.GetBase() * factor));
    }
    // Comes after the loop, so that it works with the raised maximum of hit points.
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
    // The clock may reach a new phase before the server has told of it. The question goes out only
    // when the link can send at once, and after one at time 1000 the next waits until 1005. An
    // answer with the new phase ends the asking.
    if (step.phase != m_phase && GetServerTime() >= m_nextAsking && App()->Link().SendsAtOnce()) {
        m_nextAsking = GetServerTime() + kPause;
        Send_GetFamilyMining();
    }
    return step;
}

LineUp CFamilyMinesClt::GetOwnDefence() const {
    const CFamilyMiningInfo* mine = GetUser() ? m_mines.Find(m_mines.FindMineOf(GetUser()->family.id)) : nullptr;
    // m_ownDefence isn't cleared when the player stops defending, so the mine's list of defenders
    // decides whether it still counts.
    return mine && mine->FindDefense(GetUser()->GetDbId()) ? m_ownDefence : kEmptyLineUp;
}

void CFamilyMinesClt::Send_GetFamilyMining() const {
    Ask(c2s_mining::kGetFamilyMines);
}
void CFamilyMinesClt::Send_GetFamilyDefanse(int32_t place) const {
    Ask(c2s_mining::kGetDefenders, place);
}
void CFamilyMinesClt::Send_FamilyApply(int32_t place) const {
    Ask(c2s_mining::kApply, place);
}
void CFamilyMinesClt::Send_GetFamilyDefenseHero(int32_t place, uint64_t memberId) const {
    Ask(c2s_mining::kGetEnemy, place, memberId);
}
void CFamilyMinesClt::Send_GetFamilyFriendHero(int32_t place, uint64_t memberId) const {
    Ask(c2s_mining::kGetDefence, place, memberId);
}
void CFamilyMinesClt::Send_FamilySetHero(int32_t place, const LineUp& heroes) const {
    Ask(c2s_mining::kSetDefence, place, heroes);
}
void CFamilyMinesClt::Send_GetDayReward() const {
    Ask(c2s_mining::kTakeDayReward);
}

void CFamilyMinesClt::Send_FamilyStartFight(int32_t place, const LineUp& heroes) {
    if (!GetUser()) return;
    GetUser()->GetMining().familyLineUp = heroes;
    // Keeps the defender's id with the place, because another popup may replace m_opponent before
    // the answer comes.
    m_awaited = {place, m_opponent.memberId};
    Ask(c2s_mining::kStartFamilyFight, place, m_opponent.memberId, heroes);
}

void CFamilyMinesClt::Send_FamilyFightResult() {
    // Taking the fight out makes the report go once: a second call finds place -1 and sends
    // nothing.
    const SFight fight = std::exchange(m_fight, {});
    if (!GetUser() || fight.place < 0) return;
    const bool won = GetUser()->GetMining().CheckFamilyFightOver();
    Ask(c2s_mining::kFamilyFought, won, fight.place, fight.defenderId);
}

void CFamilyMinesClt::RC_GetFamilyMining(CGameUser&, Form<&SFamilyMines::Serialize>&& told) {
    // The message is read into a copy, so one that can't be read leaves the known mines and the
    // phase untouched.
    CFamilyMines mines = m_mines;
    SFamilyMines list{mines};
    if (!told.Read(list)) return;
    m_mines = std::move(mines);
    // Caps the phase at kWarFighting, so that no greater value from a message gets into m_phase.
    m_phase = std::min(list.phase, kWarFighting);
    Broadcast(CEV_FAMILY_MINES);
}

void CFamilyMinesClt::RC_GetFamilyDefense(CGameUser& user, int32_t place,
                                          Rows<int16_t, CFamilyMiningHeroInfo> defenders,
                                          Rows<int16_t, uint64_t> alive) {
    CFamilyMiningInfo* mine = m_mines.Find(place);
    if (!mine) return;
    mine->defenders = std::move(defenders);
    // Set after the new defenders are in place, since it refers to them.
    mine->SetAlive(user.family.id, std::move(alive));
    Broadcast(CEV_MINE_DEFENDERS, place);
}

void CFamilyMinesClt::RC_FamilyApply(CGameUser&, Form<&SMineApplied::Serialize>&& told) {
    // Built on m_mines itself, with nothing copied back afterwards, so reading the message is what
    // updates the mines.
    SMineApplied applied{m_mines};
    if (!told.Read(applied)) return;
    if (applied.code != kMiningOk) return Broadcast(CEV_MINING_ERROR, int{applied.code});
    Broadcast(CEV_FAMILY_MINES);
}

void CFamilyMinesClt::RC_GetFamilyDefenseHero(CGameUser&, SMineOpponent opponent) {
    // This is also the defender that the next Send_FamilyStartFight goes against. The pointer in
    // the event leads to the member, whose content the next popup overwrites.
    m_opponent = std::move(opponent.defender);
    Broadcast(CEV_MINE_DEFENDER, static_cast<const CFamilyMiningHeroInfo*>(&m_opponent), false);
}

void CFamilyMinesClt::RC_GetFamilyFriendHero(CGameUser& user, const SMineDefence& told) {
    // Only the player's own slots are kept, for GetOwnDefence. Another member's defence just
    // passes through the event and is gone after it.
    if (told.defender.memberId == user.GetDbId()) m_ownDefence = told.defender.slots;
    Broadcast(CEV_MINE_DEFENDER, &told.defender, true);
}

void CFamilyMinesClt::RC_FamilySetHero(CGameUser&, int32_t place, Rows<int16_t, CFamilyMiningHeroInfo> defenders) {
    CFamilyMiningInfo* mine = m_mines.Find(place);
    if (!mine) return;
    mine->defenders = std::move(defenders);
    Broadcast(CEV_MINE_DEFENCE_SET);
    Broadcast(CEV_MINE_DEFENDERS, place);
}

void CFamilyMinesClt::RC_GetDayReward(CGameUser&, EMiningError code) {
    if (code != kMiningOk) return Broadcast(CEV_MINING_ERROR, int{code});
    Broadcast(CEV_MINE_DAY_REWARD);
}

void CFamilyMinesClt::RC_FamilyMiningInfo(CGameUser& user, uint32_t coolDownEnd, uint32_t rewardDay) {
    // Stored without an event, so whoever shows these values has to read them again.
    user.GetMining().familyFightCoolDownEnd = coolDownEnd;
    user.GetMining().familyRewardDay = rewardDay;
}

void CFamilyMinesClt::RC_FamilyFight(CGameUser& user, Result<EMiningError, SSentFighters> fighters) {
    // Taken out at once, so a repeated answer finds no awaited fight.
    const SFight fight = std::exchange(m_awaited, {});
    CFamilyMiningInfo* mine = m_mines.Find(fight.place);
    if (!mine) return;  // nobody waits for it any more
    if (fighters.code != kMiningOk) {
        if (fighters.code == kMiningDefenderBeaten) {
            // The server knows the defender as beaten already, so the local list catches up and is
            // shown before the error.
            mine->KillDefense(user.family.id, fight.defenderId);
            Broadcast(CEV_MINE_DEFENDERS, fight.place);
        }
        return Broadcast(CEV_MINING_ERROR, int{fighters.code});
    }
    Withdraw(c2s_mining::kFamilyFought);  // the last fight's outcome must not end this one
    // EnterFamilyFight builds the enemies from m_opponent. If the player has looked at another
    // defender since the request, the wrong heroes would appear, so no fight begins.
    if (m_opponent.memberId != fight.defenderId) return;
    // Noted only when the scene has started, otherwise Send_FamilyFightResult would report a fight
    // that never took place.
    if (EnterFamilyFight(fight.place, std::move(fighters.value.copies))) m_fight = fight;
}

bool CFamilyMinesClt::EnterFamilyFight(int32_t place, CFightCopies copies) const {
    constexpr uint32_t kUsualMap = 4;
    const uint32_t mapId = App()->Config().game["ttt"]["mapid"];
    // A configured id of 0 selects map 4. The error below logs the configured id, so a 0 there
    // means that the usual map was tried.
    CMap* map = BeginModeFight(mapId ? mapId : kUsualMap, kMapFamilyMine, "ttt", std::move(copies));
    if (!map) {
        qo_lib::qoLog().Error("minging family init scene error : mapid = %d", static_cast<int>(mapId));
        return false;
    }
    EnterOwnSide(*map, OwnCopies());
    const float power = MiningSystem_Shared()->GetFamilyMineKinds()[KindOfFamilyMine(place)].upPower;
    auto& enemies = GetUser()->GetMining().familyEnemies;
    // The heroes are held in the player's mining data because the battle goes on after this method
    // returns. The next fight replaces them.
    enemies = m_opponent.MakeHeroes();
    for (int i = 0; i < kLineUpSize; ++i) {
        CGameNpc* enemy = enemies[i].Get();
        if (!enemy) continue;
        // Stations count from 1 and empty slots keep their number: with slot 1 empty, slots 0 and
        // 2 stand at 1 and 3.
        AddEnemy(*map, *enemy, i + 1);
        // The mine's power can only help the defenders, by at most 30 percent: 0.8 becomes 1, 1.2
        // stays and 2 becomes 1.3.
        Strengthen(*enemy, std::clamp(power, 1.f, 1.3f));
    }
    BeginBattle();
    return true;
}
