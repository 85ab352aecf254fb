#pragma once

#include <functional>
#include <string>

#include "client/ui/framework/base_layer.h"

// The announcement over the title screen. The window is only created when setNotice has received one.
class CGameNotice : public CGameBaseLayer {
public:
    // "ignored#title#body", the body in a rich label's markup. Any other text changes nothing. What is taken outlasts
    // a restart of the client.
    static void setNotice(const std::string& text);
    static void ForgetNotice();

    bool init() override;
    void setCallBack(std::function<void()> onClose) { m_onClose = std::move(onClose); }

private:
    void Touch_Close();

    std::function<void()> m_onClose;
};
