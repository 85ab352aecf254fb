/*
 * Creates users of the world whose timer is cleared, and gives them to handles that destroy them
 * there.
 */
#include "localserver/people/user_copy.h"

#include "common/model/user/user.h"
#include "common/world/world.h"

namespace localserver {

void DestroyUser::operator()(CGameUser* user) const {
    World()->DestroyObject(user, true);
}

UserCopy MakeBlankUser() {
    UserCopy user(World()->CreateUser());
    if (user) user->ClearTimer();
    return user;
}

}  // namespace localserver
