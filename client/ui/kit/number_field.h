#pragma once

#include <functional>

#include "engine/widgets/edit_box.h"

// Makes a layout's edit box ("numeric", "limit": 5) a field for a number. The owner is told when the player has done
// typing, before whatever he touches next acts. No digits are 0.
//
//     OnNumber(Get<EditBox>(kCount), [this](int typed) { SetCount(typed); });
//     Get<EditBox>(kCount).SetText(std::to_string(m_count));  // says nothing to the owner
void OnNumber(engine::EditBox& field, std::function<void(int number)> onTyped);
