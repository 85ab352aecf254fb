#pragma once

#include <memory>

class CGameUser;

namespace localserver {

struct DestroyUser {
    void operator()(CGameUser* user) const;
};

// Somebody with his heroes, to look at or to fight: a user of the world for as long as this handle lives. He has no
// link, nothing happens to him by the clock, and what is done to him is forgotten. One person may have several copies.
using UserCopy = std::unique_ptr<CGameUser, DestroyUser>;

UserCopy MakeBlankUser();

}  // namespace localserver
