#pragma once

#include "platform/java/java_part.h"

namespace desktop {

// Answers what the game asks of the phone's app, for as long as it lives. Dialogs and short texts are drawn above the
// game's own scenes, videos end at once, addresses are printed, and the desk always stands at
// the same place.
class JavaStandIn : private platform::JavaPart {
public:
    JavaStandIn() { platform::SetJavaPart(this); }
    ~JavaStandIn() override { platform::SetJavaPart(nullptr); }

private:
    void Call(const std::string& method, const std::vector<std::string>& texts) override;
};

}  // namespace desktop
