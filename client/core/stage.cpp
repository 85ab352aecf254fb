#include "client/core/stage.h"

#include "client/core/base_scene.h"
#include "client/core/client_events.h"
#include "client/core/game_client.h"
#include "client/ui/framework/loading_mask.h"
#include "client/ui/framework/tip_box.h"
#include "common/world/events.h"
#include "qo_lib/packet.h"

QO_DEFINE_ABSTRACT_CLASS(CGameStage, qo_lib::QoObject)

CGameStage::CGameStage() = default;
CGameStage::~CGameStage() = default;

bool CGameStage::IsCurrent() const {
    return App() && App()->GetCurStage() == this;
}

void CGameStage::RunScene(engine::Ref<CGameBaseScene> scene) {
    m_scene = std::move(scene);
    engine::ShowScene(m_scene);
}

void CGameStage::ForgetScene() {
    m_scene = nullptr;
}

int CGameStage::BroadcastCloseReason(qo_lib::QoPacket& in) {
    std::string reason;
    if (!in.ReadString(reason)) return kUnreadable;
    Broadcast(CEV_SYS_CLOSE_REASON, reason.c_str());
    return kHandled;
}

void CGameStage::ShowBox(engine::Node* scene, const std::string& text, std::function<void()> onOk) {
    if (!scene) return;
    CloseLoadingAction(scene);
    CGameTipBox& box = *scene->Add(engine::create<CGameTipBox>(), kAboveAllWindows);
    box.closesOnOutsideTouch = !onOk;
    box.onOk = std::move(onOk);
    box.OpenTip(text);
}
