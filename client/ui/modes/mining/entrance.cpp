// The way to the mines.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncMining, [](SEntrance& mines) {
    mines.gate = FromLevel("mining", "enter_hall_level", "MNE_NOT_LEVEL");
});

}  // namespace
