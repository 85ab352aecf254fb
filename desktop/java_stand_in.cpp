/*
 * Answers the calls that the game makes to the phone's Java side. Call looks up the method in a
 * table by name and number of texts and posts its handler to the main thread. Handlers show a
 * dialog or a short text, print an address, or report straight back through CallsFromJava. A
 * dialog reports back later, when a button or key answers it.
 */
#include "desktop/java_stand_in.h"

#include <cstdio>

#include "client/ui/framework/message_frame.h"
#include "client/ui/framework/ui_constants.h"
#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sheets.h"
#include "engine/services/main_thread.h"
#include "engine/text/label.h"
#include "engine/tree/scene.h"

namespace desktop {
namespace {

using namespace engine;
using Texts = std::vector<std::string>;

constexpr int kAheadOfTheGame = -10000;
constexpr double kLatitude = 49.4777;  // the same on every machine: players on one machine are neighbours
constexpr double kLongitude = 10.9887;

// Like the phone's, it takes all touches and keys: Escape is its negative button, Enter the positive one.
class SystemDialog : public ColorLayer, private TypingTarget {
public:
    // Title, message, negative and positive caption.
    explicit SystemDialog(const Texts& texts) : ColorLayer({0, 0, 0, 150}) {
        SwallowTouches(kAheadOfTheGame);
        const TextStyle body = TextStyle(22).Wrapped(400).Aligned(Align::kCentre);
        // The message gets at least 60, and 190 more go to the title and the buttons. A text 100
        // high makes a frame of 290, a single short line one of 250.
        const float height = std::max(MeasureText(texts[1], body).height, 60.0f) + 190;
        auto& frame = Put<NineSlice>(At(Middle()), "ui_0001.png", Size{480, height});
        frame.Put<Label>(At(240, height - 48), texts[0], TextStyle(28, {251, 216, 96}).Outlined());
        frame.Put<Label>(At(240, height / 2 + 8), texts[1], body.Outlined());

        auto& negative = frame.Put<Button>(At(340, 56), "button_0002.png");
        auto& positive = frame.Put<Button>(At(140, 56), "button_47.png", "button_47_s.png");
        positive.Stretch(negative.GetSize());
        SetCaption(negative, texts[2], TextStyle(24));
        SetCaption(positive, texts[3], TextStyle(24));
        negative.OnTap([this] { Answer(false); });
        positive.OnTap([this] { Answer(true); });
    }

    // Keys arrive only with the typing focus, so it is taken on entering and given back on
    // leaving.
    void onEnter() override { FocusTyping(*this, {}); }
    void onExit() override { EndTyping(*this); }

private:
    void Answer(bool positive) {
        positive ? platform::CallsFromJava().OnPositive() : platform::CallsFromJava().OnNegative();
        // Fetched before Remove, which takes the dialog off its parent and may free it; after that
        // no member may be used.
        const Node& parent = *Parent();
        Remove();
        for (const Ref<Node>& other : parent.Children()) {
            // The dialogs that remain take the focus in turn, so the last among the children ends
            // up with the keys.
            if (auto* below = dynamic_cast<SystemDialog*>(other.Get())) FocusTyping(*below, {});
        }
    }

    void OnKey(Key key, bool pressed) override {
        // Reacts to the press and not to the release, so one keystroke answers once. Backspace is
        // ignored, and a key other than Enter counts as negative.
        if (pressed && key != Key::kBackspace) Answer(key == Key::kEnter);
    }
    void OnTyped(std::string_view) override {}
    void OnFocusLost() override {}

    // Initialised before the constructor's body runs, so the sheet is held when the buttons are
    // made and for as long as the dialog lives.
    const SheetHold m_sheet{kCommonSheet};
};

void ShowDialog(const Texts& texts) {
    NotificationNode()->Add(create<SystemDialog>(texts));
}

void ShowShortText(const Texts& texts) {
    // Removes itself after the wait and reports nothing back.
    NotificationNode()
        ->Put<Label>(At(ScreenMiddle().x, 80), texts[0], TextStyle(24).Outlined(kBlack, 2))
        .Run(act::Sequence({act::Wait(2), act::Remove()}));
}

void PrintAddress(const Texts& texts) {
    std::printf("The phone would open %s\n", texts[0].c_str());
}

// A handler reads its texts by index without checking, so textCount must cover the highest index
// that it uses.
const struct {
    const char* name;
    size_t textCount;
    void (*run)(const Texts&);
} kMethods[] = {
    {"ShowSysDialog", 4, ShowDialog},
    {"ShortText", 1, ShowShortText},
    {"DoOpenUrl", 1, PrintAddress},
    {"DoVerDownload", 1, PrintAddress},
    {"playVideo", 1, [](const Texts&) { platform::CallsFromJava().playFinish(); }},
    {"requestBaiDuLocation", 0, [](const Texts&) { platform::CallsFromJava().UpdateBaiDu(kLatitude, kLongitude); }},
};

}  // namespace

// An unknown method or a wrong number of texts does nothing: ShowSysDialog with three texts is
// ignored.
void JavaStandIn::Call(const std::string& method, const Texts& texts) {
    for (const auto& row : kMethods) {
        if (method != row.name || texts.size() != row.textCount) continue;
        // The texts are copied because the handler may run after this call has returned.
        PostToMainThread([run = row.run, texts] {
            // Tested when the handler runs. Without a notification node the call is dropped and
            // not kept for later, even one that would just report back.
            if (NotificationNode()) run(texts);
        });
    }
}

}  // namespace desktop
