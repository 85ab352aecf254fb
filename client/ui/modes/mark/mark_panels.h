#pragma once

#include <cstdint>

#include "client/ui/framework/base_layer.h"
#include "common/protocol/mark.h"

// The two panels that slide out beside the marks: one raises a mark, the other washes it. Their window places them.
class CMarkPanels {
public:
    explicit CMarkPanels(CGameBaseLayer& window);  // adds them to it, hidden
    bool AreLoaded() const { return m_levelUp.HasAllWidgets() && m_wash.HasAllWidgets(); }

    engine::Node& LevelUp() const { return *m_levelUp.Root(); }
    engine::Node& Wash() const { return *m_wash.Root(); }

    void ReloadUpLevel(int place);
    void ReloadWash(int place);

private:
    void ChooseMode(EMarkWash mode);
    void TouchEvent_Button_UpLevel();
    void TouchEvent_Button_Wash();
    void Settle(EWashChoice choice) const;

    CGameBaseLayer& m_window;
    CWidgets m_levelUp;
    CWidgets m_wash;
    int m_place = 0;
    EMarkWash m_mode;
};

void ShowMarkError(int error);  // an EMarkError
