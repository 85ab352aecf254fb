#pragma once

#include <cstdint>
#include <string>

// The last login on this device. Its password is only stored in the protected store.
struct SSavedLogin {
    int16_t serverId = 0;
    std::string account;
    std::string password;
};

// On the first start it is empty, and is saved so. A password that an older version has left among the settings is
// moved into the protected store.
SSavedLogin ReadLocalLoginData();
void WriteLocalLoginData(const SSavedLogin& login);
