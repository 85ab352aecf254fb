// The entrance to the ladder.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncPveOrvik, [](SEntrance& hall) {
    hall.gate = FromLevel("pveorvik", "enter_hall_level", "PVEOE_NOT_LEVEL");
});

}  // namespace
