// The ways to the two Orvik halls.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncOrvik, [](SEntrance& hall) { hall.open = OpenAndRefresh; });

const RegisterEntrance pveEntrance(kFuncPveOrvik,
                                   [](SEntrance& hall) { hall.gate = FromLevel("pveorvik", "enter_hall_level"); });

}  // namespace
