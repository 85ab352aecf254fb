#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "engine/text/label.h"
#include "engine/widgets/image_view.h"

namespace engine {

// Darkens a pressed widget that has no picture of its own for that.
constexpr Color kPressedShade{185, 185, 185};

// A picture with a title that reacts to the finger. It can be touched from the start.
//
//     frame.Put<Button>(At(200, 50), "button_47.png", "button_47_s.png").SetTitle("OK").OnTap([this] { Close(); });
//
// A state without its own picture or title shows the normal one: darker while pressed, grey while not bright.
// A plain button takes the size of its normal picture, or of its title when it has no picture. A size set later only
// changes the area that can be hit; picture and title stay in the middle.
class Button : public Widget {
public:
    enum State { kNormal, kPressed, kDisabled };  // the last one also while it isn't bright

    explicit Button(std::string_view normalFrame = {}, std::string_view pressedFrame = {});

    bool SetFrame(std::string_view name, State state = kNormal);  // false for an unknown frame, which changes nothing
    // From now on the pictures fill the size, like those of an image view.
    Button& Stretch(Size size);
    Button& Slice(Size size, std::optional<Rect> centre = {});

    const std::string& GetTitle() const { return m_titles[kNormal]->text; }
    Button& SetTitle(std::string text);  // keeps its style
    Button& SetTitle(std::string text, TextStyle style, State state = kNormal);

    // Its parts, to be measured and placed in needsLayout. The button decides what they show.
    ImageView& Background() { return *m_background; }
    Label& Title() { return *m_title; }

protected:
    // Puts background and title in the middle after every change of size, picture, title or state. An override calls
    // its base first.
    virtual void needsLayout();

    void onResized() override;
    void onStateChanged() override;
    Ref<Widget> cloneSelf() const override;

private:
    struct Caption {
        std::string text;
        TextStyle style;
    };

    State CurrentState() const;
    void ShowPicture();
    void ShowTitle();

    std::array<Frame, 3> m_frames;                                // by state
    std::array<std::optional<Caption>, 3> m_titles{{Caption()}};  // the normal one always exists
    const Ref<ImageView> m_background;
    const Ref<Label> m_title;
};

}  // namespace engine
