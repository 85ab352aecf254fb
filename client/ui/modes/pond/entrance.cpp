// The entrance to the wishing pond.

#include "client/ui/framework/entrances.h"
#include "common/data/script_config.h"

namespace {

const RegisterEntrance entrance(kFuncPond,
                                [](SEntrance& pond) { pond.gate = FromLevel([] { return CGsCfg::PondLevel; }); });

}  // namespace
