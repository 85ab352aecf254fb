#pragma once

#include <functional>

#include "engine/widgets/edit_box.h"

// Makes a layout's edit box ("numeric", "limit": 5) a field for a number. The owner is called when the player has
// finished typing, before the next thing that the player taps reacts. Without digits the number is 0.
//
//     OnNumber(Get<EditBox>(kCount), [this](int typed) { SetCount(typed); });
//     Get<EditBox>(kCount).SetText(std::to_string(m_count));  // doesn't call the owner
void OnNumber(engine::EditBox& field, std::function<void(int number)> onTyped);
