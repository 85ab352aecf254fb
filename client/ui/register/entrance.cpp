// The entrance to the daily sign-in. Its red dot means that today's gift is waiting.

#include "client/ui/framework/entrances.h"
#include "common/systems/register/register_system.h"

namespace {

const RegisterEntrance entrance(kFuncSignIn, [](SEntrance& signIn) { signIn.isMarked = CGsRegisterMgr::CheckCanGet; });

}  // namespace
