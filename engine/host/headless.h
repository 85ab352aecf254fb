#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/host/engine.h"
#include "engine/render/image.h"

namespace engine {

class OffscreenSurface;

// A host without a display, for tests and tours, with methods for touches and keys. Time passes only when a test says
// so. Frames are recorded and only drawn when somebody asks for a picture.
class Headless : private Host {
public:
    Headless(std::string assetFolder, std::string writableFolder, Size pixels, AudioDevice* speaker = nullptr);
    ~Headless() override;

    Engine& GetEngine() { return *m_engine; }

    void Frames(int count = 1);
    void Wait(float seconds);  // in whole frames

    // Points are in the world. Every step of a finger or key is followed by a frame.
    void Press(Vec2 point, int finger = 0);
    void Move(Vec2 point, int finger = 0);
    void Lift(Vec2 point, int finger = 0);
    void Tap(Vec2 point);
    void Drag(Vec2 from, Vec2 to, int steps = 8);
    void Strike(Key key);
    void Type(const std::string& text);

    Image Picture();     // the current screen; empty when the machine has no GL
    void LoseSurface();  // like a phone in the background

    const std::optional<Keyboard>& ShownKeyboard() const { return m_keyboard; }
    const std::vector<std::string>& Messages() const { return m_messages; }

private:
    std::string AssetFolder() const override { return m_assetFolder; }
    std::string WritableFolder() const override { return m_writableFolder; }
    std::string PrivateFolder() const override { return m_writableFolder + "/private"; }
    AudioDevice* Speaker() override { return m_speaker; }
    void ShowKeyboard(Keyboard keyboard) override { m_keyboard = keyboard; }
    void HideKeyboard() override { m_keyboard.reset(); }
    void ShowMessage(const std::string& message, const std::string&) override { m_messages.push_back(message); }

    void TouchAt(TouchPhase phase, Vec2 point, int finger);

    const std::string m_assetFolder;
    const std::string m_writableFolder;
    AudioDevice* const m_speaker;
    std::optional<Keyboard> m_keyboard;
    std::vector<std::string> m_messages;
    std::unique_ptr<OffscreenSurface> m_surface;
    Size m_surfacePixels;
    std::unique_ptr<Engine> m_engine;  // declared last, so that it ends while the rest still exists
};

}  // namespace engine
