// The entrance to the family.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncFamily, [](SEntrance& family) {
    family.gate = FromLevel("family", "join_level");
    family.open = OpenAndRefresh;
});

}  // namespace
