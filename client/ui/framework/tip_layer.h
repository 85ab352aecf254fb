#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "client/ui/framework/base_layer.h"

namespace engine {
class Button;
}
class CMessageFrame;

// A question with an OK and a Cancel button, which both close it. Confirm in prompts.h is the short way to show one.
class CGameTipLayer : public CGameBaseLayer {
public:
    CGameTipLayer();

    void setTipText(const std::string& text);
    void setTouchOKText(const std::string& caption);
    void LeaveOnlyOk();  // for a text that asks nothing
    void setTouchOkCallBack(std::function<void()> action) { m_onOk = std::move(action); }
    void setTouchCancelCallBack(std::function<void()> action) { m_onCancel = std::move(action); }
    void CloseTip() { Remove(); }

    const std::string& GetText() const;

private:
    void Answer(std::function<void()> action);

    CMessageFrame* m_frame = nullptr;
    engine::Button* m_ok = nullptr;
    engine::Button* m_cancel = nullptr;
    std::function<void()> m_onOk;
    std::function<void()> m_onCancel;
};
