#pragma once

#include "platform/java/java_part.h"

namespace desktop {

// Answers the game's requests to the phone's app while it exists. Dialogs and short texts are drawn above the game's
// own scenes, videos end at once, addresses are printed, and the position is always the same.
class JavaStandIn : private platform::JavaPart {
public:
    JavaStandIn() { platform::SetJavaPart(this); }
    ~JavaStandIn() override { platform::SetJavaPart(nullptr); }

private:
    void Call(const std::string& method, const std::vector<std::string>& texts) override;
};

}  // namespace desktop
