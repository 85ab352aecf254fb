#include "localserver/fights/fights.h"

#include <algorithm>
#include <utility>

#include "common/battle/ai/ai_object.h"
#include "common/battle/operator/skill_operator.h"
#include "common/battle/skill/skill_container.h"
#include "common/battle/skill/skill_system.h"
#include "common/model/creature/action.h"
#include "common/model/creature/npc.h"
#include "common/model/user/user.h"
#include "common/protocol/map.h"
#include "common/protocol/skill.h"
#include "common/protocol/sync.h"
#include "common/systems/orvik/wait_room.h"
#include "localserver/fights/teller.h"
#include "localserver/realm/realm.h"

namespace localserver {
namespace {

// His screen takes these off the time that it is told, see the clock of the battle's screen.
constexpr int32_t kArenaLeadTime = 5000;
constexpr int32_t kOtherLeadTime = 500;

// A report has been on its way for a while, and the target has moved on meanwhile.
constexpr int kReachTolerance = 150;
constexpr int kTimeSlack = 500;

const FeatureEntry g_fights("fights", Make<Fights>);

}  // namespace

Fights::Fights() = default;
Fights::~Fights() = default;

bool Fights::Start() {
    m_teller = std::make_unique<Teller>(*this);
    Serve(c2s_sync::kMoveBegin, &Fights::Walk);
    Serve(c2s_sync::kMoveUpdate, &Fights::WalkTo);
    Serve(c2s_sync::kPoseBegin, &Fights::Pose);
    Serve(c2s_sync::kIdleBegin, &Fights::Stand);
    Serve(c2s_skill::kUse, &Fights::UseSkill);
    return true;
}

CMap* Fights::Open(uint32_t mapId, EMapType type, int32_t lengthMs) {
    CMap* map = MapSystem_Shared()->CreateMap(mapId);
    if (!map) return nullptr;
    map->type = type;
    map->serverValues.third = lengthMs + (type == kMapOrvikArena ? kArenaLeadTime : kOtherLeadTime);
    m_watchers[map->GetInstanceId()];
    return map;
}

void Fights::Close(CMap& map) {
    m_watchers.erase(map.GetInstanceId());
    MapSystem_Shared()->DestroyMap(&map);
}

CMap* Fights::FindMap(const Player& player) const {
    for (const auto& [mapId, roleIds] : m_watchers) {
        if (std::find(roleIds.begin(), roleIds.end(), player.roleId) != roleIds.end())
            return MapSystem_Shared()->FindMap(mapId);
    }
    return nullptr;
}

// Nothing of a fight waits for one who is gone.
std::vector<Player*> Fights::FindWatchers(const CMap* map) const {
    std::vector<Player*> players;
    const auto found = map ? m_watchers.find(map->GetInstanceId()) : m_watchers.end();
    if (found == m_watchers.end()) return players;
    for (const uint64_t roleId : found->second) {
        Player* player = GetRealm().players.FindByRole(roleId);
        if (player && player->IsConnected()) players.push_back(player);
    }
    return players;
}

void Fights::Join(Player& player, CMap& map) {
    const CGameNpc* hero = player.user->GetServerFightHero();
    if (!hero || hero->GetMap() != &map) return;
    SMapEntry entry;
    entry.mapId = static_cast<uint16_t>(map.GetMapId());
    entry.instanceId = map.GetInstanceId();
    entry.first = map.serverValues.first;
    entry.second = map.serverValues.second;
    entry.type = map.type;
    entry.third = map.serverValues.third;
    entry.x = hero->GetPosX();
    entry.direction = static_cast<int8_t>(hero->direction.x);
    entry.side = static_cast<uint8_t>(hero->side);
    player.Send(s2c_map::kEnter, entry);
    m_teller->TellAll(player, map);
    m_watchers[map.GetInstanceId()].push_back(player.roleId);
}

void Fights::Leave(Player& player) {
    const CMap* map = FindMap(player);
    if (!map) return;
    std::vector<uint64_t>& watchers = m_watchers[map->GetInstanceId()];
    watchers.erase(std::remove(watchers.begin(), watchers.end(), player.roleId), watchers.end());
    player.Send(s2c_map::kLeave);
    if (player.IsConnected()) player.SendWholeUser();  // else it comes when he is back
}

bool Fights::IsEngaged(const Player& player) const {
    return player.away || player.switchKey || player.user->orvik.state != kOrvikAway || HasJoined(player);
}

// What a player makes his hero do. Only the arena is steered, and nothing here is believed but his wish.

bool Fights::IsSteered(const CGameCreature& creature) {
    const CGameUser* master = creature.GetMaster();
    const CMap* map = creature.GetMap();
    const CAIObject* ai = creature.GetAI();
    return master && map && map->type == kMapOrvikArena && master->GetServerFightHero() == &creature &&
           (!ai || ai->switchedOff);
}

CGameNpc* Fights::FindSteered(const Player& player) {
    CGameNpc* hero = player.user->GetServerFightHero();
    return hero && IsSteered(*hero) && !hero->IsDead() && hero->charmCount == 0 ? hero : nullptr;
}

Reply Fights::Walk(Player& player, int8_t direction, uint8_t actionId) {
    const CGameNpc* own = player.user->GetServerFightHero();
    CGameNpc* hero = FindSteered(player);
    const bool walks =
        hero && actionId < CAction::kFirstServerId && hero->Action().SetMoveBy(direction < 0 ? -1 : 1, actionId);
    if (!walks && own && IsSteered(*own) && !own->IsDead()) m_teller->TellStop(*own, true);
    return Reply::None();
}

Reply Fights::WalkTo(Player& player, int16_t x) {
    if (CGameNpc* hero = FindSteered(player)) hero->Action().UpdateMoveTo(x);
    return Reply::None();
}

Reply Fights::Pose(Player& player, const std::string& pose, bool loop, uint8_t actionId) {
    constexpr char kOnlyPose[] = "win";
    CGameNpc* hero = FindSteered(player);
    const bool isAllowed = hero && pose == kOnlyPose && actionId < CAction::kFirstServerId;
    if (isAllowed && hero->Skills().GetUsingSkillId() == 0) hero->Action().SetPlayPose(pose, loop, actionId);
    return Reply::None();
}

Reply Fights::Stand(Player& player, uint8_t actionId) {
    CGameNpc* hero = FindSteered(player);
    const bool walks = hero && hero->Action().GetCurActionType() == ACT_MoveTo;
    if (walks && actionId < CAction::kFirstServerId) hero->Action().Set(ACT_Clear, actionId);
    return Reply::None();
}

// He reports each phase that his client begins by itself. The first one begins the use here, and his number stays the
// action's; the others have begun here already.
Reply Fights::UseSkill(Player& player, uint16_t skillId, uint8_t actionId, SGameTarget target) {
    if (!HasJoined(player)) return Reply::None();
    const Reply refusal(s2c_skill::kUseEnd, skillId, static_cast<uint8_t>(kResultCancelled));
    CGameNpc* hero = FindSteered(player);
    if (!hero || actionId >= CAction::kFirstServerId) return refusal;
    if (hero->Skills().GetUsingSkillId() == skillId && hero->Skills().GetRunningRelease()) {
        m_teller->Rename(*hero, hero->Action().GetCurActionId(), actionId);
        return Reply::None();
    }
    CSkillOperator_Clt* skills = SkillSystem_Shared()->GetOperator();
    CSkillInstance* skill = hero->Skills().FindSkill(skillId);
    if (!skill || !skills->CheckUseSkill(hero, skill, target, kReachTolerance, kTimeSlack)) {
        if (hero->Action().GetCurActionType() == ACT_MoveTo) hero->Action().Set(ACT_Clear);  // as he has for his player
        return refusal;
    }
    hero->Action().UseIdOnce(actionId);
    const bool begun = skills->StartRelease(*hero, *skill, target);
    hero->Action().UseIdOnce(0);
    return begun ? Reply::None() : refusal;
}

}  // namespace localserver
