// The ways to the two Orvik halls.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncOrvik, [](SEntrance& hall) {
    hall.gate = FromLevel("orvik", "enter_hall_level", "ORVIKE_NOT_LEVEL");
    hall.open = OpenAndRefresh;
});

const RegisterEntrance pveEntrance(kFuncPveOrvik,
                                   [](SEntrance& hall) { hall.gate = FromLevel("pveorvik", "enter_hall_level"); });

}  // namespace
