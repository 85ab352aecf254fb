/*
 * Runs the player's climb of the tower: it sends the requests, writes the server's messages into
 * the player's CBabelHeroInfo and stages the fights on this device. A fight begins with
 * Send_SaveInfo, which keeps the team and asks to enter; RC_EnterFight answers it, EnterFight
 * fills the map, and Send_Result turns the creatures left there into a report. Report applies the
 * outcome here before it goes out, and m_report holds it until RC_Result confirms it, so that
 * RC_FastTime can send it again after a reconnect.
 */
#include "client/systems/tower_client.h"

#include <algorithm>
#include <map>
#include <utility>

#include "client/core/game_client.h"
#include "client/core/requests.h"
#include "client/scene/battle/map_client.h"
#include "client/scene/battle/mode_fight.h"
#include "common/battle/skill/effect.h"
#include "common/data/resources.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/model/user/user_events.h"
#include "common/systems/family/family.h"
#include "common/systems/hero/hero_system.h"
#include "common/world/events.h"
#include "common/world/world.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"

using qo_lib::QoPacket;

QO_DEFINE_CLASS(CGsBabelMgrClt, CGsBabelMgr, 0)

qo_lib::QoEventDefine CEV_TOWER_TOLD("TowerTold", "");
qo_lib::QoEventDefine CEV_TOWER_FOUGHT("TowerFought", "");
qo_lib::QoEventDefine CEV_TOWER_REWARD("TowerReward", "p");
qo_lib::QoEventDefine CEV_TOWER_REFUSED("TowerRefused", "i");

namespace {

constexpr uint32_t kDefaultMap = 4;

// Dereferences the player unchecked, so a caller must know that there is one.
CBabelHeroInfo& Climb() {
    return GetUser()->GetBabel();
}

// Until the player has left the result. Messages that arrive in the meantime must not touch the creatures on the map.
bool IsFighting() {
    const CMap* map = FightMap();
    return map && map->type == kMapTower;
}

// A copy of the hired hero, because the family's own may disappear while the player is in the tower.
bool CopyHiredHero(const SHire& hired, CBabelHeroInfo::Hire& hire) {
    CGameNpc* hero = TakeHiredHero(*GetUser(), hired);
    QoPacket form(QoPacket::kMaxCapacity);
    form.BeginWrite();
    // Up to here the hire is untouched, so a hero that can't be found or written leaves it as it
    // was.
    if (!hero || !CGameSystemHero::WriteNpcDatabase(*hero, form)) return false;
    // Send_SaveGarrisonHero later sends these same bytes to the server.
    hire.data.bytes.assign(form.GetData(), form.GetData() + form.GetDataSize());
    return hire.MakeHero();
}

}  // namespace

CGsBabelMgrClt* BabelSystem() {
    return FindSystem<CGsBabelMgrClt>(kTowerSystemName);
}

bool CGsBabelMgrClt::Init(const qo_lib::QoIni& config) {
    if (!CGsBabelMgr::Init(config)) return false;
    using Self = CGsBabelMgrClt;
    using namespace s2c_tower;
    static const Command<Self> kCommands[] = {
        {kHeroes, &Self::RC_HeroInfo, "s2c_babel_hero_info"},
        {kEnemies, &Self::RC_Enemy, "s2c_babel_enemy"},
        {kEnemyStates, &Self::RC_EnemyInfo, "s2c_babel_enemy_info"},
        {kEnded, &Self::RC_Result, "s2c_babel_result_back"},
        {kWasReset, &Self::RC_Reset, "s2c_babel_reset_back"},
        {kChestTaken, &Self::RC_GetReward, "s2c_babel_get_reward_back"},
        {kHireState, &Self::RC_Garrison, "s2c_babel_garrison"},
        {kHire, &Self::RC_GarrisonHero, "s2c_babel_garrison_hero"},
        {kFastClimbs, &Self::RC_FastTime, "s2c_babel_fast_time"},
        {kClimbedFast, &Self::RC_FastFight, "s2c_babel_fast_fight_back"},
        {kEntered, &Self::RC_EnterFight, "s2c_babel_save_info_back"},
    };
    RegisterCmd(this, kCommands);
    Listen(EVENT_USER_RECONNECT, this, &Self::Event_Reconnect);
    return true;
}

void CGsBabelMgrClt::Send_SaveInfo(const SFightTeam& team) {
    if (!GetUser()) return;
    // Kept beyond this call, because EnterFight needs the team again when the server has answered.
    m_team = team;
    m_awaitsFight = true;
    // Must come before the requests: the line-up and the hire that they send are read from the
    // climb, not from m_team.
    SetTeam();
    Ask(c2s_tower::kSaveLineUp, Climb().lineUp);
    Send_SaveGarrison();
    Ask(c2s_tower::kEnter);
}

void CGsBabelMgrClt::SetTeam() const {
    CBabelHeroInfo& climb = Climb();
    const SHire& hire = m_team.hire;
    climb.lineUp = m_team.heroes;
    // Who is hired is settled once per climb. While the climb has a hire, another one in the team
    // is ignored, and if the family no longer offers the hero, the hire stays unset.
    if (const FamilyGarrisonInfo* place =
            climb.hire.IsSet() || !hire.IsSet() ? nullptr : FindGarrison(*GetUser(), hire.memberId, hire.heroId)) {
        climb.hire.memberId = hire.memberId;
        climb.hire.heroId = place->heroId;
        climb.hire.color = place->color;
        climb.hire.star = place->star;
        climb.hire.level = place->level;
    }
    // The place, unlike the hire itself, follows the team for each fight. With -1 the hired hero
    // sits this one out but keeps its state for a later fight.
    climb.hire.position = hire.IsSet() ? hire.place : -1;
}

void CGsBabelMgrClt::Send_Result(CMap& map) {
    if (!GetUser()) return;
    // Effects end before the states are read below, so that the report shows the fighters without
    // them.
    map.ForEachCreature([](CGameCreature& creature) {
        if (auto* npc = ObjectCast<CGameNpc>(&creature)) npc->Effects().EndAllEffects();
    });

    const CBabelHeroInfo& climb = Climb();
    SReport report;
    report.end.lineUp = climb.lineUp;
    for (int place = 0; place < kLineUpSize; ++place) {
        const CGameNpc* hero = App()->selfFightHeroes[place].Get();
        const CGameNpc* enemy = climb.enemies[place].Get();
        if (hero) report.end.heroes[place] = SBabelHeroState::Of(*hero);
        // A place without an enemy is reported with an explicit state, while an own place without
        // a hero keeps the entry that SReport starts with.
        report.end.enemies[place] = enemy ? SBabelHeroState::Of(*enemy) : SBabelHeroState{0, 0, true};
    }
    const CGameNpc* hired = climb.hire.hero.Get();
    // A hired hero that took no part has no new state, so the one from before the fight is
    // reported again.
    report.hired = hired && climb.hire.position >= 0 ? SBabelHeroState::Of(*hired) : climb.hire.state;
    Report(report);
}

void CGsBabelMgrClt::Report(const SReport& report) {
    // Stored before anything is sent, so that the outcome survives if the connection breaks during
    // the requests below.
    m_report = report;
    CBabelHeroInfo& climb = Climb();
    // IsFinishFloor judges the climb by these states, so they have to be in place before it is
    // asked.
    climb.UpdateHeroInfo(report.end);
    climb.hire.state = report.hired;
    if (climb.IsFinishFloor()) {
        GetUser()->tower.floorDone = true;
        // Climbing a lower floor again doesn't lower the record: with a best floor of 12,
        // finishing floor 9 leaves 12.
        GetUser()->tower.bestFloor = std::max(GetUser()->tower.bestFloor, climb.floor);
    }
    // The outcome goes out with the line-up that fought. The dead are removed after that, and the
    // line-up sent next is the one for the following fight.
    Ask(c2s_tower::kEnd, report.end);
    climb.RemoveDeadHeroInfo();
    Ask(c2s_tower::kSaveLineUp, climb.lineUp);
    Send_SaveGarrison();
}

void CGsBabelMgrClt::Send_SaveGarrison() const {
    if (Climb().hire.IsSet()) Ask(c2s_tower::kSaveHire, Climb().hire);
}

void CGsBabelMgrClt::Send_SaveGarrisonHero() const {
    Ask(c2s_tower::kSaveHiredHero, Climb().hire.data, Climb().hire.combat);
}

// The flag is cleared at once, so that a second tap doesn't ask again.
void CGsBabelMgrClt::Send_GetReward() const {
    if (GetUser() && std::exchange(GetUser()->tower.floorDone, false)) Ask(c2s_tower::kTakeChest);
}

void CGsBabelMgrClt::Send_Reset() const {
    Ask(c2s_tower::kReset);
}

void CGsBabelMgrClt::Send_FastFight() const {
    Ask(c2s_tower::kClimbFast);
}

void CGsBabelMgrClt::RC_HeroInfo(CGameUser& user, STowerHeroes&& heroes, STowerLineUp&& lineUp) {
    CBabelHeroInfo& climb = user.GetBabel();
    if (heroes.Read(climb) && lineUp.Read(climb)) Broadcast(CEV_TOWER_TOLD);
}

void CGsBabelMgrClt::RC_Enemy(CGameUser& user, STowerEnemies&& enemies) {
    CBabelHeroInfo told(user);
    if (!enemies.Read(told)) return;
    const int lastFloor = GetSpecialSetting("babel", "enter_max_floor");
    // The record may lie above the last floor that the settings allow: 120 with a last floor of
    // 100 becomes 100. This is done even during a fight, as it touches no creature.
    user.tower.bestFloor = std::min(user.tower.bestFloor, lastFloor);
    // The enemies on the map are the ones that the climb owns, so replacing them now would pull
    // them out of the fight.
    if (IsFighting()) return;

    CBabelHeroInfo& climb = user.GetBabel();
    climb.floor = told.floor;
    climb.enemyName = told.enemyName;
    climb.enemyPicture = told.enemyPicture;
    climb.enemyLevel = told.enemyLevel;
    climb.enemies = std::move(told.enemies);
    for (const COwnedNpc& enemy : climb.enemies) enemy.Get()->ResumeInitState(true);
}

void CGsBabelMgrClt::RC_EnemyInfo(CGameUser& user, STowerEnemyStates&& states) {
    CBabelHeroInfo told(user);
    // During a fight the message is read into a spare climb, and just the enemies' states are
    // taken over from it.
    if (!states.Read(IsFighting() ? told : user.GetBabel())) return;
    if (IsFighting()) user.GetBabel().enemyStates = told.enemyStates;
    Broadcast(CEV_TOWER_TOLD);
}

void CGsBabelMgrClt::RC_Result(CGameUser&, uint8_t /*status*/) {
    // The server knows the outcome, so a reconnect has nothing left to repeat.
    m_report.reset();
    Broadcast(CEV_TOWER_FOUGHT);
}

void CGsBabelMgrClt::RC_Reset(CGameUser& user) {
    // An empty hire also lets SetTeam accept another hired hero for the new climb.
    user.GetBabel().hire = {};
    Broadcast(CEV_TOWER_TOLD);
}

void CGsBabelMgrClt::RC_GetReward(CGameUser&, const STowerReward& reward) {
    STowerClimb gain;
    gain.gold = reward.gold;
    gain.patches = reward.patches;
    if (reward.itemId > 0) gain.items.push_back({reward.itemId, reward.itemCount});
    Broadcast(CEV_TOWER_TOLD);
    Broadcast(CEV_TOWER_REWARD, &gain);
}

void CGsBabelMgrClt::RC_Garrison(CGameUser& user, const SBabelHeroState& state) {
    user.GetBabel().hire.state = state;
}

void CGsBabelMgrClt::RC_GarrisonHero(CGameUser& user, CBabelHeroInfo::Hire hire, STowerHiredHero copy) {
    // The hired hero on the map belongs to the present hire, which therefore can't be replaced
    // until the fight has been left.
    if (IsFighting()) return;
    hire.TakeHero(std::move(copy.hero));
    user.GetBabel().hire = std::move(hire);
}

// The last of the server's messages after a login, which ends every report, or after a reconnect, which repeats it.
void CGsBabelMgrClt::RC_FastTime(CGameUser& user, uint8_t climbs) {
    user.GetBabel().fastFights = climbs;
    // Taken out whether or not it is used: after a login it is dropped, and after a reconnect
    // Report stores it anew.
    const std::optional<SReport> report = std::exchange(m_report, std::nullopt);
    if (std::exchange(m_wasReconnected, false) && report) Report(*report);
}

void CGsBabelMgrClt::RC_FastFight(CGameUser&, Result<BabelError, STowerClimb> gain) {
    if (gain.code != kBabelOk) return Broadcast(CEV_TOWER_REFUSED, int{gain.code});
    std::vector<SReward>& items = gain.value.items;
    // The map sorts the items by code and lists a code once, with the count that came first: {7,
    // 2}, {5, 1}, {7, 3} becomes {5, 1}, {7, 2}.
    std::map<int32_t, int32_t> byId;
    for (const SReward& item : items) byId.emplace(item.code, item.count);
    items.clear();
    for (const auto& [id, count] : byId) items.push_back({id, count});
    Broadcast(CEV_TOWER_TOLD);
    Broadcast(CEV_TOWER_REWARD, &gain.value);
}

void CGsBabelMgrClt::RC_EnterFight(CGameUser&, SSentFighters fighters) {
    if (std::exchange(m_awaitsFight, false)) EnterFight(std::move(fighters.copies));  // else it comes late, or twice
}

void CGsBabelMgrClt::EnterFight(CFightCopies copies) {
    m_report.reset();
    SetTeam();  // after a reconnect the server has sent the previous state of the climb
    // The tower may have a battlefield of its own, or share that of the mines.
    const qo_lib::QoIni& settings = App()->Config().game;
    const char* section = FindFightSetting("tower", "mapid").empty() ? "ttt" : "tower";
    const uint32_t chosenMap = settings[section]["mapid"];
    // A section without a map number, or with 0, falls back to map 4.
    const uint32_t mapId = chosenMap != 0 ? chosenMap : kDefaultMap;
    CMap* map = BeginModeFight(mapId, kMapTower, section, std::move(copies));
    if (!map) return qo_lib::qoLog().Error("babel init scene error : mapid = %d", mapId);

    CBabelHeroInfo& climb = Climb();
    CBabelHeroInfo::Hire& hire = climb.hire;
    // A copy is made just once per hire, when the hero first takes a place, and the server is sent
    // it then. If copying fails, the fight goes on without the hired hero.
    if (hire.position >= 0 && !hire.hero.Get() && CopyHiredHero(m_team.hire, hire)) Send_SaveGarrisonHero();
    // The function gives the state in which the fighter at a place starts. The hired hero's is
    // kept with the hire, the others' are found by the hero in the line-up; a hire position of -1
    // matches no place.
    EnterOwnSide(*map, OwnCopies(), {hire.hero.Get(), hire.position}, [&climb](int place) -> const SBabelHeroState* {
        return place == climb.hire.position ? &climb.hire.state : climb.heroStates.Find(climb.lineUp[place]);
    });
    map->AllotItem(1);
    EnterEnemies(*map, climb.enemies, climb.enemyStates);
    // Comes last, when both sides stand on the map with the wounds of earlier fights.
    BeginBattle();
}
