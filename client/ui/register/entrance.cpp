// The way to the daily sign-in. Its red dot says that today's gift waits.

#include "client/ui/framework/entrances.h"
#include "common/systems/register/sign_in.h"

namespace {

bool RegisterTip(CGameUser& user) {
    return CheckCanGet(user);
}

const RegisterEntrance entrance(kFuncSignIn, [](SEntrance& signIn) { signIn.isMarked = RegisterTip; });

}  // namespace
