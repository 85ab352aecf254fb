// What the game stage itself does when the model's events happen. The features' reactions are in their own files: see
// reactions.h.

#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/scene/hub/play_scene.h"
#include "client/stages/game/game_stage.h"
#include "client/systems/sync/sync_system.h"
#include "common/model/creature/creature_events.h"
#include "common/world/events.h"

void CGameStageGame::ListenToModel() {
    Listen(CEV_SET_USER, this, &CGameStageGame::Event_SetUser);
    Listen(CEV_SET_CONTROL, this, &CGameStageGame::Event_SetControl);
    Listen(EV_UserEnterWorld, this, &CGameStageGame::Event_UserEnterWorld);
    // Entering a map and entering a battle share one handler, but leaving differs, because leaving
    // a map also removes the effect plists.
    Listen(EV_HeroEnterMap, this, &CGameStageGame::Event_HeroEnterBattle);
    Listen(EV_HeroEnterBattle, this, &CGameStageGame::Event_HeroEnterBattle);
    Listen(EV_HeroLeaveMap, this, &CGameStageGame::Event_HeroLeaveMap);
    Listen(EV_HeroLeaveBattle, this, &CGameStageGame::Event_HeroLeaveBattle);
    Listen(EV_CreLevelUp, this, &CGameStageGame::Event_CreLevelUp);
}

void CGameStageGame::Event_SetUser(CGameUser* user) {
    SetUser(user);
}

void CGameStageGame::Event_SetControl(CGameCreature* creature) {
    SetCtrlCre(creature);
}

void CGameStageGame::Event_UserEnterWorld() {
    // Without a scene nothing is touched, so the game speed and the automatic fight keep their
    // earlier values.
    if (!GetScene()) return;
    if (CGameSystemSyncClt* sync = SystemSync()) sync->OnGetServerTime();
    App()->setGameSpeed(1);
    App()->automaticFight = false;
}

// The stage lets go of its scene on the way into a fight, and the hub's data is read ahead because
// Event_HeroLeaveBattle runs the hub again.
void CGameStageGame::Event_HeroEnterBattle() {
    ForgetScene();
    App()->Preloads().ReadHub(CGamePlayScene::ReadAhead);
}

// The hub scene comes first and the removal last. The plists go even when this stage is not the
// current one.
void CGameStageGame::Event_HeroLeaveMap() {
    Event_HeroLeaveBattle();
    App()->Preloads().removeAllEfectPlist();
}

void CGameStageGame::Event_HeroLeaveBattle() {
    // If another stage is current, running the hub would replace that stage's scene.
    if (IsCurrent()) RunHubScene();
}

void CGameStageGame::Event_CreLevelUp() {
    App()->SendRegister(0);  // the chat shows the level beside each message
}
