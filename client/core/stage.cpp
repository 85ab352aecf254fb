/*
 * What the stages have in common: asking whether one is current, holding the scene it shows, and
 * announcing why the server closes the connection.
 */
#include "client/core/stage.h"

#include "client/core/base_scene.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "common/world/events.h"

QO_DEFINE_ABSTRACT_CLASS(CGameStage, qo_lib::QoObject)

CGameStage::CGameStage() = default;
CGameStage::~CGameStage() = default;

bool CGameStage::IsCurrent() const {
    // Without an application object no stage is current.
    return App() && App()->GetCurStage() == this;
}

void CGameStage::RunScene(engine::Ref<CGameBaseScene> scene) {
    m_scene = std::move(scene);
    engine::ShowScene(m_scene);
}

void CGameStage::ForgetScene() {
    m_scene = nullptr;
}

void CGameStage::RC_CloseReason(const std::string& reason) {
    Broadcast(CEV_SYS_CLOSE_REASON, reason.c_str());
}
