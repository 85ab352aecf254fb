// The way to the tower.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncTower, [](SEntrance& tower) { tower.open = OpenAndRefresh; });

}  // namespace
