#pragma once

#include <memory>

#include <SDL.h>

#include "desktop/options.h"
#include "desktop/speaker.h"
#include "engine/host/engine.h"

namespace desktop {

// The engine's host on a desk: one window with its GL context, the mouse as a finger, Escape as the Back key.
// A minimised window is a phone's background. The picture keeps the shape of the options' size, between black bars.
class Window : private engine::Host {
public:
    static std::unique_ptr<Window> Open(const Options& options);  // null when there is no display or no GL
    ~Window() override;

    // Until the app quits or the window is closed; false when the app does not start.
    bool Run(std::unique_ptr<engine::App> app);

private:
    explicit Window(Options options) : m_options(std::move(options)) {}

    std::string AssetFolder() const override { return m_options.assetFolder; }
    std::string WritableFolder() const override { return m_options.writableFolder; }
    std::string PrivateFolder() const override { return m_options.privateFolder; }
    engine::AudioDevice* Speaker() override { return m_speaker.get(); }
    void ShowKeyboard(engine::Keyboard) override { SDL_StartTextInput(); }
    void HideKeyboard() override { SDL_StopTextInput(); }
    void ShowMessage(const std::string& message, const std::string& title) override;

    void Handle(const SDL_Event& event, engine::Engine& game);
    void HandleChange(const SDL_WindowEvent& change, engine::Engine& game);
    void HandleButton(const SDL_MouseButtonEvent& button, engine::Engine& game) const;
    engine::Size Pixels() const;
    engine::Rect Picture() const;              // in the window's pixels, from its bottom left
    engine::Vec2 ToPixel(int x, int y) const;  // of the picture, from its top left

    const Options m_options;
    SDL_Window* m_window = nullptr;
    SDL_GLContext m_context = nullptr;
    std::unique_ptr<desktop::Speaker> m_speaker;
    bool m_minimised = false;
};

}  // namespace desktop
