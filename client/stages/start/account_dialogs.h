#pragma once

#include <string>

#include "client/ui/framework/base_layer.h"

// Asks for an own account and its password, which the start stage has checked by the login server; a second dialog
// on top of it registers a new one. Its owner closes it when the server has agreed.
class DengluAndZhuce : public CGameBaseLayer {
public:
    DengluAndZhuce() : CGameBaseLayer(0) {}  // the title picture stays bright

    bool init() override;

    void setZhanghao(const std::string& account);
    void setMima(const std::string& password);

private:
    void denglu();
    void zhuce();
};

// The language key of the first rule that the input breaks; null when all hold.
const char* FindAccountFault(const std::string& account, const std::string& password, const std::string& confirmation);
