/*
 * Keeps one count in step between a slider, a number field and buttons, and hands it to a callback
 * on OK. Ask() sets the maximum and has to follow init(); until then the count can only be 0.
 */
#include "client/ui/kit/count_chooser.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/ui/kit/number_field.h"
#include "engine/widgets/slider.h"

using namespace engine;

namespace {

enum WidgetTag { kSlider = 1, kClose = 2, kPicture = 3, kOk = 4, kClear = 5, kAll = 6, kMaximum = 11, kNumber = 13 };

constexpr float kWhole = 100;

}  // namespace

bool CCountChooser::init() {
    if (!LoadLayout("res/enchant_2.ExportJson")) return false;
    SetReturn(&Get(kClose));
    OnNumber(Get<EditBox>(kNumber), [this](int typed) { Choose(typed); });
    Get<Slider>(kSlider).OnChange([this](float percent) {
        // Rounds to the nearest count: half of 7 is 3.5 and gives 4. Choose() is not used, as it
        // would move the slider to 57 percent while the player drags it.
        m_count = static_cast<int>(std::floor(percent * m_maximum / kWhole + 0.5f));
        ShowNumber();
    });
    OnTap(kOk, [this] { Confirm(); });
    OnTap(kClear, [this] { Choose(0); });
    OnTap(kAll, [this] { Choose(m_maximum); });
    return HasAllWidgets();
}

void CCountChooser::Ask(const Ref<Node>& picture, int chosen, int maximum, Callback onOk) {
    Replace(kPicture, picture);
    m_maximum = std::max(0, maximum);
    m_onOk = std::move(onOk);
    SetText(kMaximum, FormatText("/ %d", m_maximum));
    Choose(chosen);
}

void CCountChooser::Choose(int count) {
    m_count = std::clamp(count, 0, m_maximum);
    Get<Slider>(kSlider).SetPercent(m_maximum > 0 ? m_count * kWhole / m_maximum : 0);
    ShowNumber();
}

void CCountChooser::ShowNumber() {
    Get<EditBox>(kNumber).SetText(std::to_string(m_count));
}

void CCountChooser::Confirm() {
    const int count = m_count;
    // Count and callback are taken out first, because closing may destroy this object. The emptied
    // m_onOk makes a second OK do nothing.
    const Callback onOk = std::exchange(m_onOk, {});
    CloseUI();
    if (onOk) onOk(count);
}
