// The way to the daily sign-in. Its red dot says that today's gift waits.

#include "client/ui/framework/entrances.h"
#include "common/systems/register/register_system.h"

namespace {

const RegisterEntrance entrance(kFuncSignIn, [](SEntrance& signIn) { signIn.isMarked = CGsRegisterMgr::CheckCanGet; });

}  // namespace
