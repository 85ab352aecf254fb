#pragma once

#include <functional>

#include "engine/widgets/image_view.h"

// The tabs of a window, of which one is chosen. It is a member of that window.
//
//     m_tabs.Add(Get<ImageView>(kAllTab), [this] { ShowItems(kAll); });  // the first is chosen, and is not called
//     m_tabs.Add(Get<ImageView>(kEquipTab), [this] { ShowItems(kEquip); });
//
// The layout says how they look: the first as a chosen tab, the others as the rest, each with its caption as child 1.
// A tab takes the chosen look when a finger comes down on it, and keeps it when the finger is lifted there.
class CTabs {
public:
    void Add(engine::ImageView& tab, std::function<void()> onChosen);

private:
    void MoveLookTo(engine::ImageView& tab);

    engine::ImageView* m_chosen = nullptr;
    engine::ImageView* m_lookingChosen = nullptr;
};
