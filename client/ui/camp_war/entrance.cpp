// The entrance to the camp war.

#include "client/ui/framework/entrances.h"

namespace {

const RegisterEntrance entrance(kFuncCampWar, [](SEntrance& war) {
    war.gate = FromLevel("campWar", "openLevel", "CAMPWARE_NOT_LEVEL");
});

}  // namespace
