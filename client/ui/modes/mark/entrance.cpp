// The entrance to the marks.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncMarks, [](SEntrance& marks) {
    marks.gate = FromLevel("mark", "enter_level", "UI_ENDHANT_LEVEL");
});

}  // namespace
