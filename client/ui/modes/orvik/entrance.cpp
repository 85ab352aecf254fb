// The entrance to the arena.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncOrvik, [](SEntrance& hall) {
    hall.gate = FromLevel("orvik", "enter_hall_level", "ORVIKE_NOT_LEVEL");
    hall.open = OpenAndRefresh;
});

}  // namespace
