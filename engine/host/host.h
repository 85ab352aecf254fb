#pragma once

#include <string>

#include "engine/input/key.h"

namespace engine {

class AudioDevice;

// What the engine asks of the program around it: the phone's app, the window on a desk, a test.
class Host {
public:
    virtual ~Host() = default;

    virtual std::string AssetFolder() const = 0;
    virtual std::string WritableFolder() const = 0;
    // For the key of the protected store: a folder that only this user may read and that no backup of the writable
    // folder takes along.
    virtual std::string PrivateFolder() const = 0;
    virtual AudioDevice* Speaker() = 0;  // null: silence

    virtual void ShowKeyboard(Keyboard keyboard) = 0;
    virtual void HideKeyboard() = 0;
    virtual void ShowMessage(const std::string& message, const std::string& title) = 0;
};

Host* CurrentHost();  // for the engine's own services; null while there is no Engine

// A message in a box of the system's own, for when no window of the game can show it.
void ShowSystemMessage(const std::string& message, const std::string& title);

}  // namespace engine
