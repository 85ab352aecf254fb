/*
 * Passes the number in an edit box to its owner when editing ends.
 */
#include "client/ui/kit/number_field.h"

#include <cstdlib>

void OnNumber(engine::EditBox& field, std::function<void(int number)> onTyped) {
    field.editBoxEditingDidEnd = [&field, onTyped = std::move(onTyped)] {
        onTyped(std::atoi(field.GetText().c_str()));
    };
}
