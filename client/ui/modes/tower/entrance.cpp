// The entrance to the tower.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncTower, [](SEntrance& tower) {
    tower.gate = FromLevel("babel", "enter_level", "BABEL_NOT_LEVEL");
    tower.open = OpenAndRefresh;
});

}  // namespace
