#include "client/systems/mining_client.h"

#include <utility>

#include "client/core/game_client.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/mode_fight.h"
#include "common/model/creature/creature_events.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/hero/hero_container.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsMiningMgrClt, CGsMiningMgr, 0)

qo_lib::QoEventDefine CEV_MINING_HALL("MiningHall", "");
qo_lib::QoEventDefine CEV_MINING_FOUND("MiningFound", "");
qo_lib::QoEventDefine CEV_MINING_LINE_UP_DONE("MiningLineUpDone", "");
qo_lib::QoEventDefine CEV_MINE_COLLECTED("MineCollected", "iii");
qo_lib::QoEventDefine CEV_PLUNDER_COLLECTED("PlunderCollected", "iii");
qo_lib::QoEventDefine CEV_PLUNDER_LIST("PlunderList", "");
qo_lib::QoEventDefine CEV_PLUNDER_FIGHTS("PlunderFights", "d");
qo_lib::QoEventDefine CEV_MINING_ERROR("MiningError", "i");

namespace {

constexpr int16_t kNoReply = 0;
constexpr char kFightSettings[] = "ttt";

LineUp WithoutGaps(LineUp heroes) {
    CloseGaps(heroes);
    return heroes;
}

// Shows the player the text for a code, unless the code is 0.
bool IsRefused(uint8_t code) {
    if (code != kMiningOk) Broadcast(CEV_MINING_ERROR, int{code});
    return code != kMiningOk;
}

bool IsPlundering() {
    const CMap* map = FightMap();
    return map && map->type == kMapPlunder && !map->settled;
}

}  // namespace

CGsMiningMgrClt* MiningSystem() {
    return FindSystem<CGsMiningMgrClt>(kMiningSystemName);
}

bool CGsMiningMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsMiningMgr::Init(config)) return false;
    using Self = CGsMiningMgrClt;
    using namespace s2c_mining;
    static const Command<Self> kCommands[] = {
        {kMines, &Self::RC_Info, "s2c_mining_info"},
        {kHallEntered, &Self::RC_EnterHall, "s2c_mining_enter_hall_back"},
        {kPlunderList, &Self::RC_GetPlunderList, "s2c_mining_get_plunder_list_back"},
        {kPlunderFights, &Self::RC_GetPlunderFight, "s2c_mining_get_plunder_figh_back"},
        {kMineOpened, &Self::RC_HeroesSent, "s2c_mining_open_mining_back"},
        {kHeroesChanged, &Self::RC_HeroesSent, "s2c_mining_change_mining_hero_back"},
        {kFound, &Self::RC_SearchMining, "s2c_mining_search_mining_back"},
        {kPlunder, &Self::RC_PlunderInfo, "s2c_mining_plunder_info"},
        {kPlunderReward, &Self::RC_PlunderReward, "s2c_mining_plunder_reward"},
        {kPlunderFought, &Self::RC_PlunderFight, "s2c_mining_plunder_fight_back"},
        {kMineCollected, &Self::RC_MiningReward, "s2c_mining_mining_reward_back"},
        {kPlunderCollected, &Self::RC_PlunderRewardBack, "s2c_mining_plunder_reward_back"},
        {kPlundersBought, &Self::RC_BuyTimeBack, "s2c_mining_buy_time_back"},
        {kPlundersLeft, &Self::RC_PlunderTime, "s2c_mining_plunder_time_info"},
        {kFightEntered, &Self::RC_EnterFight, "s2c_mining_enter_fight_back"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_CRE_LEAVEWORLD, this, &Self::Event_CrePostLeaveWorld);
    Listen(EVENT_ROSTER_READ, this, &Self::Event_RosterRead);
    Listen(EVENT_USER_RECONNECT, this, &Self::Event_Reconnect);
    return true;
}

// With the id of its reply, the player waits for that.
template <class... Fields>
void CGsMiningMgrClt::Send(int16_t id, int16_t replyId, Fields... fields) const {
    if (GetUser()) App()->SendPacket(WriteFields(BeginWriteCmd(Packet(), id), fields...), replyId);
}

void CGsMiningMgrClt::Send_EnterHall() const {
    Send(c2s_mining::kEnterHall, kNoReply);
}
void CGsMiningMgrClt::Send_OpenMining(uint8_t kind, uint8_t levelIndex, const LineUp& heroes) const {
    Send(c2s_mining::kOpenMine, s2c_mining::kMineOpened, kind, levelIndex, WithoutGaps(heroes));
}
void CGsMiningMgrClt::Send_ChangeHero(uint32_t mineId, const LineUp& heroes) const {
    Send(c2s_mining::kChangeHeroes, s2c_mining::kHeroesChanged, mineId, WithoutGaps(heroes));
}
void CGsMiningMgrClt::Send_MiningReward(uint32_t mineId) const {
    Send(c2s_mining::kCollectMine, s2c_mining::kMineCollected, mineId);
}
void CGsMiningMgrClt::Send_GetPlunderList() const {
    Send(c2s_mining::kGetPlunderList, s2c_mining::kPlunderList);
}
void CGsMiningMgrClt::Send_GetPlunderFight(uint32_t plunderId) const {
    if (!GetUser()) return;
    if (GetUser()->GetMining().CheckHavePlunderFight(plunderId)) return Broadcast(CEV_PLUNDER_FIGHTS, plunderId);
    Send(c2s_mining::kGetPlunderFights, s2c_mining::kPlunderFights, plunderId);
}
void CGsMiningMgrClt::Send_SearchMining() const {
    Send(c2s_mining::kSearch, s2c_mining::kFound);
}
void CGsMiningMgrClt::Send_PlunderReward() const {
    Send(c2s_mining::kCollectPlunder, kNoReply);
}
void CGsMiningMgrClt::Send_BuyTime() const {
    Send(c2s_mining::kBuyPlunders, s2c_mining::kPlundersBought);
}

void CGsMiningMgrClt::Send_EnterFight(const LineUp& heroes) {
    if (!GetUser()) return;
    GetUser()->GetMining().lineUp = WithoutGaps(heroes);
    m_awaitsFight = true;
    Send(c2s_mining::kEnterFight, s2c_mining::kFightEntered, GetUser()->GetMining().lineUp);
}

void CGsMiningMgrClt::Send_PlunderFight() {
    if (!GetUser()) return;
    CUserMiningInfo& mining = GetUser()->GetMining();
    for (int place = 0; place < kLineUpSize; ++place) {
        const CGameNpc* fighter = App()->selfFightHeroes[place].Get();
        SBabelHeroState* state = mining.heroStates.Find(mining.lineUp[place]);
        if (fighter && state) *state = SBabelHeroState::Of(*fighter);
    }
    SPlunderFought& report = m_report.emplace();
    report.plunder.fights = {mining.CreateFightInfo()};
    report.states = mining;
    Report();
    mining.RemoveDeadHeroInfo();
}

void CGsMiningMgrClt::Report() {
    if (!m_report) return;
    QoPacket& out = BeginWriteCmd(Packet(), c2s_mining::kPlunderFought);
    m_report->Serialize(out);
    App()->SendPacket(out);
}

void CGsMiningMgrClt::Event_CrePostLeaveWorld(CGameCreature* creature) {
    if (GetUser() && creature == GetUser()) m_awaitsFight = false;
}

// The heroes are new, and so are their marks. An answer may have been lost on its way.
void CGsMiningMgrClt::Event_RosterRead(CGameUser* user) {
    if (!user || user != GetUser()) return;
    m_awaitsFight = false;
    user->GetMining().MarkMiners();
}

int CGsMiningMgrClt::RC_Info(QoPacket& in) {
    if (!GetUser()) return kUnreadable;
    CUserMiningInfo news(*GetUser());
    if (!news.SerializeMining(in)) return kUnreadable;
    GetUser()->GetMining().mines = std::move(news.mines);
    GetUser()->GetMining().MarkMiners();
    return kHandled;
}

int CGsMiningMgrClt::RC_EnterHall(QoPacket& in) {
    const int result = RC_Info(in);
    if (result == kHandled) Broadcast(CEV_MINING_HALL);
    return result;
}

int CGsMiningMgrClt::RC_GetPlunderList(QoPacket& in) {
    if (!GetUser()) return kUnreadable;
    CUserMiningInfo news(*GetUser());
    if (!news.SerializePlunder(in)) return kUnreadable;
    GetUser()->GetMining().plunders = std::move(news.plunders);
    Broadcast(CEV_PLUNDER_LIST);
    return kHandled;
}

int CGsMiningMgrClt::RC_GetPlunderFight(QoPacket& in) {
    uint32_t plunderId = 0;
    if (!in.ReadUint(plunderId) || !GetUser()) return kUnreadable;
    CUserMiningInfo news(*GetUser());
    news.plunders = GetUser()->GetMining().plunders;
    if (!news.SerializePlunderFight(in, plunderId)) return kUnreadable;
    GetUser()->GetMining().plunders = std::move(news.plunders);
    Broadcast(CEV_PLUNDER_FIGHTS, plunderId);
    return kHandled;
}

int CGsMiningMgrClt::RC_HeroesSent(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    if (!IsRefused(code)) Broadcast(CEV_MINING_LINE_UP_DONE);
    return kHandled;
}

int CGsMiningMgrClt::RC_SearchMining(QoPacket& in) {
    bool found = false;
    if (!in.ReadBool(found) || !GetUser()) return kUnreadable;
    if (found) {
        Broadcast(CEV_MINING_FOUND);
    } else {
        GetUser()->GetMining().plunder.targetId = 0;
        Broadcast(CEV_MINING_ERROR, int{kMiningNothingFound});
    }
    return kHandled;
}

// Enemies on the map stay as they are in their fight. Its end tells the server more than this message knows.
int CGsMiningMgrClt::RC_PlunderInfo(QoPacket& in) {
    if (!GetUser()) return kUnreadable;
    CUserMiningInfo news(*GetUser());
    if (!news.SerializeSelfPlunder(in)) return kUnreadable;
    if (IsPlundering()) return kHandled;
    CUserMiningInfo& mining = GetUser()->GetMining();
    mining.plunder = std::move(news.plunder);
    static_cast<SPlunderStates&>(mining) = news;
    return kHandled;
}

int CGsMiningMgrClt::RC_PlunderReward(QoPacket& in) {
    CSelfPlunderInfo::Reward reward;
    if (!reward.Serialize(in) || !GetUser()) return kUnreadable;
    GetUser()->GetMining().plunder.reward = reward;
    GetUser()->GetMining().plunder.targetId = 0;
    return kHandled;
}

int CGsMiningMgrClt::RC_PlunderFight(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    m_report.reset();
    IsRefused(code);
    return kHandled;
}

int CGsMiningMgrClt::RC_MiningReward(QoPacket& in) {
    SMineYield yield;
    if (!yield.Serialize(in) || !GetUser()) return kUnreadable;
    if (!IsRefused(yield.code)) {
        Broadcast(CEV_MINE_COLLECTED, int{yield.kind}, int{yield.amount}, int{yield.diamonds});
    }
    return kHandled;
}

int CGsMiningMgrClt::RC_PlunderRewardBack(QoPacket&) {
    if (!GetUser()) return kHandled;
    const auto reward = std::exchange(GetUser()->GetMining().plunder.reward, {});
    Broadcast(CEV_PLUNDER_COLLECTED, int{reward.kind}, int{reward.amount}, int{reward.diamonds});
    return kHandled;
}

int CGsMiningMgrClt::RC_BuyTimeBack(QoPacket& in) {
    uint8_t code = 0;
    if (!in.ReadByte(code) || !GetUser()) return kUnreadable;
    if (!IsRefused(code)) Broadcast(CEV_MINING_HALL);
    return kHandled;
}

int CGsMiningMgrClt::RC_PlunderTime(QoPacket& in) {
    int16_t left = 0;
    int16_t bought = 0;
    if ((in << left << bought).IsError() || !GetUser()) return kUnreadable;
    GetUser()->GetMining().plundersLeft = left;
    GetUser()->GetMining().plundersBought = bought;
    return kHandled;
}

int CGsMiningMgrClt::RC_EnterFight(QoPacket& in) {
    uint8_t code = 0;
    CFightCopies copies;
    if (!in.ReadByte(code) || (code == kMiningOk && !ReadFightCopies(in, copies)) || !GetUser()) return kUnreadable;
    const bool isAwaited = std::exchange(m_awaitsFight, false);
    if (code != kMiningOk) Broadcast(CEV_MINING_LINE_UP_DONE);
    if (IsRefused(code) || !isAwaited) return kHandled;
    m_report.reset();

    const uint32_t mapId = App()->Config().game[kFightSettings]["mapid"];
    CMap* map = BeginModeFight(mapId ? mapId : 4, kMapPlunder, kFightSettings, std::move(copies));
    if (!map) {
        qo_lib::qoLog().Error("minging init scene error : mapid = %d", static_cast<int>(mapId));
        return kHandled;
    }
    CUserMiningInfo& mining = GetUser()->GetMining();
    EnterOwnSide(*map, {}, [&mining](int place) { return mining.heroStates.Find(mining.lineUp[place]); });
    EnterEnemies(*map, mining.plunder.mine.guards, mining.enemyStates);
    BeginBattle();
    return kHandled;
}
