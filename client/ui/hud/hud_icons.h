#pragma once

#include "client/ui/framework/function_ids.h"
#include "engine/tree/layer.h"

// The icons along the HUD's edges that do no more than open a window, and are known by its id.
class CHudIcons : public engine::Layer {
public:
    CHudIcons();

    engine::Node& Get(EFUNC_TYPE id) const { return *Child(id); }  // only for an id of its table
    void SetGlow(EFUNC_TYPE id, bool on);
    void ShowOpened();  // the icon that appears when its gate opens
    void ShowMarks();
    void ShowMark(EFUNC_TYPE id);  // nothing for an id without an icon

private:
    void PutMemberCards();
    void PutChannelButtons();
};
