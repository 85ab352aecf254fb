#pragma once

#include <string>

#include "engine/input/key.h"

namespace engine {

class AudioDevice;

// What the engine needs from the program around it: the phone's app, the window on a desktop, or a test.
class Host {
public:
    virtual ~Host() = default;

    virtual std::string AssetFolder() const = 0;
    virtual std::string WritableFolder() const = 0;
    // A folder for the key of the protected store. Only this user may read it, and backups of the writable folder must
    // not include it.
    virtual std::string PrivateFolder() const = 0;
    virtual AudioDevice* Speaker() = 0;  // null means silence

    virtual void ShowKeyboard(Keyboard keyboard) = 0;
    virtual void HideKeyboard() = 0;
    virtual void ShowMessage(const std::string& message, const std::string& title) = 0;
};

Host* CurrentHost();  // for the engine's own services; null while there is no Engine

// Shows a message in a box of the operating system, for times when no window of the game can show it.
void ShowSystemMessage(const std::string& message, const std::string& title);

}  // namespace engine
