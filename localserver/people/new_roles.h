#pragma once

#include "qo_lib/ini.h"

class CGameUser;

namespace localserver {

// What a new role begins with.
class NewRoles {
public:
    bool Load();
    void Endow(CGameUser& user, int serverId) const;  // a user who has nothing yet

private:
    qo_lib::QoIni m_file;
};

}  // namespace localserver
