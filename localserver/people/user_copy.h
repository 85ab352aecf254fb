#pragma once

#include <memory>

class CGameUser;

namespace localserver {

struct DestroyUser {
    void operator()(CGameUser* user) const;
};

// A player with heroes, to look at or to fight: a user of the world while this handle exists. The copy has no link, its
// clock stands still, and changes to it are lost. One player may have several copies.
using UserCopy = std::unique_ptr<CGameUser, DestroyUser>;

UserCopy MakeBlankUser();

}  // namespace localserver
