// The way to the expeditions: the window opens at once, and the server's answer fills it.

#include "client/systems/explore_client.h"
#include "client/ui/framework/entrances.h"
#include "client/ui/framework/windows.h"
#include "common/data/script_config.h"

namespace {

const RegisterEntrance entrance(kFuncExplore, [](SEntrance& explore) {
    explore.gate = FromLevel([] { return CGsCfg::ExploreOpenLevel; });
    explore.open = [](EFUNC_TYPE id, EFUNC_TYPE back) {
        if (OpenWindow(id, back) && SysExplore_Clt()) SysExplore_Clt()->SenderOpen(0);
    };
});

}  // namespace
