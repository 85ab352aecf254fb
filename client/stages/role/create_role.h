#pragma once

#include <functional>
#include <string>

#include "client/ui/framework/base_layer.h"

// New players type their name here, or get a suggestion. The dialog is locked after an OK that has sent a request.
class CGameCreateRole : public CGameBaseLayer {
public:
    using OkCall = std::function<bool(const std::string& name)>;  // true when it has sent the request

    CGameCreateRole() : CGameBaseLayer(0) {}
    bool init() override;

    void setTouchOkCall(OkCall call) { m_onOk = std::move(call); }
    void Unlock() { m_ready = true; }

private:
    void ProposeName();
    void Submit();

    OkCall m_onOk;
    bool m_ready = true;
};
