/*
 * Shows a row of tabs with one open page, and can save a picture of each page. The app sets the
 * design size before it makes the scene, because the scene lays itself out by the screen's size.
 * Tabs, keys and the stored index all lead to the same call, which removes the old page and builds
 * the next. Saving works by tapping the tabs through the headless host, so the gallery has to be
 * launched first.
 */
#include "gallery/gallery.h"

#include <filesystem>
#include <vector>

#include "engine/host/screen.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/services/settings.h"
#include "engine/tree/scene.h"
#include "gallery/look.h"
#include "gallery/pages.h"
#include "gallery/question.h"
#include "qo_lib/log.h"

namespace gallery {
namespace {

using namespace engine;

constexpr int kPageCount = static_cast<int>(std::size(kPages));
constexpr const char* kLastPageKey = "GalleryPage";
constexpr Size kLeastScreen{960, 640};
constexpr Size kBookSize{944, 544};
constexpr Size kTabSize{122, 46};
constexpr float kSecondsBeforePicture = 0.8f;

// The tabs and the one page that is open. Enter and Backspace change pages, and Back asks whether to leave.
class Book : public Scene {
public:
    bool init() override;

private:
    void Open(int index);
    void OnKey(Key key);

    const SheetHold m_sheet{"res/plist/gallery.plist"};
    std::vector<Button*> m_tabs;
    Node* m_cover = nullptr;
    Node* m_page = nullptr;
    int m_index = 0;
};

bool Book::init() {
    if (!m_sheet) return false;
    Put<Sprite>(At(ScreenMiddle()), "g_sky.png").StretchTo(ScreenSize());
    Put<Sprite>(At(ScreenMiddle().x, 0).Anchor(kBottom), "g_far.png");
    m_cover = &Put<NineSlice>(At(ScreenMiddle() - Vec2{0, 12}), "g_panel.png", kBookSize);
    m_cover->Put<Label>(At(kBookSize.width / 2, -17),
                        "Mouse: touch      Enter, Backspace: turn the page      Esc: back", Outlined(16));

    for (int i = 0; i < kPageCount; ++i) {
        // The tabs are 126 apart and centred on the book. With seven of them the first is at x =
        // 472 - 3 * 126 = 94 and the last at 850.
        const Vec2 place{kBookSize.width / 2 + (i - (kPageCount - 1) / 2.0f) * (kTabSize.width + 4),
                         kBookSize.height + kTabSize.height / 2 - 4};
        m_tabs.push_back(&PutButton(*m_cover, place, kPages[i].name, "g_tab.png", kTabSize));
        m_tabs.back()->SetZ(-1);
        m_tabs.back()->OnTap([this, i] { Open(i); });
    }
    ListenToKeys([this](Key key, bool pressed) {
        if (pressed) OnKey(key);
    });
    // A stored index that is out of range does no harm, since Open wraps it.
    Open(Settings().Integer(kLastPageKey));
    return true;
}

void Book::Open(int index) {
    // The remainder of a negative number is not positive in C++, hence the second step: with seven
    // pages -1 becomes -1 + 7 = 6, and 7 becomes 0.
    m_index = (index % kPageCount + kPageCount) % kPageCount;
    Settings().SetInteger(kLastPageKey, m_index);
    for (int i = 0; i < kPageCount; ++i) m_tabs[i]->SetFrame(i == m_index ? "g_tab_s.png" : "g_tab.png");

    if (m_page) m_page->Remove();
    m_page = &m_cover->Put<Node>(At(m_cover->Middle()).Anchor(kMiddle), kPageSize);
    kPages[m_index].build(*m_page);
}

void Book::OnKey(Key key) {
    // Whatever the key, an open question is closed first. Back then does nothing more, while Enter
    // and Backspace still turn the page.
    const bool wasAsking = CloseQuestion();
    if (key == Key::kEnter) Open(m_index + 1);
    if (key == Key::kBackspace) Open(m_index - 1);
    if (key == Key::kBack && !wasAsking) Ask("Leave the gallery?", Quit);
}

class Gallery : public App {
public:
    bool onLaunched() override {
        // The design area grows along one axis, so that nothing is stretched.
        const Size pixels = ScreenPixels();
        // For 1920 x 1080 pixels the ratios are 2 and 1.6875. The smaller one gives a design size
        // of about 1138 x 640, so neither side falls below the least screen.
        const float scale = std::min(pixels.width / kLeastScreen.width, pixels.height / kLeastScreen.height);
        SetDesignSize({pixels.width / scale, pixels.height / scale});

        const Ref<Book> book = create<Book>();
        if (book) ShowScene(book);
        return static_cast<bool>(book);
    }
};

}  // namespace

std::unique_ptr<App> MakeApp() {
    return std::make_unique<Gallery>();
}

bool SavePictures(Headless& host, const std::string& folder) {
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    host.Frames();
    for (const Page& page : kPages) {
        // PutButton names a tab by its title, which is the page's name. The result is used at
        // once, so the running scene must have such a node.
        const Node& tab = *RunningScene()->Find(page.name);
        host.Tap(tab.ToWorld(tab.Middle()));
        // Lets the actions of the new page run for a while before the picture is taken.
        host.Wait(kSecondsBeforePicture);
        const std::string path = folder + "/" + page.name + ".png";
        if (!SavePng(host.Picture(), path)) {
            qo_lib::qoLog().Error("The picture %s cannot be saved", path.c_str());
            return false;
        }
    }
    return true;
}

}  // namespace gallery
