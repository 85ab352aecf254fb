/*
 * Draws the system messages on whatever scene is running. Show hands a text to each place that its
 * flags name, and Tick then moves and fades the centre rows and the marquee. Their nodes are held
 * by Visitor objects, which add them to the running scene again after a change and take them away
 * when the row or band is destroyed. Pictures differ: they are given to the stage's scene and
 * remove themselves. The log keeps its lines here and only writes them into a label that the scene
 * may have.
 */
#include "client/systems/sync/system_messages.h"

#include <algorithm>

#include "client/core/base_scene.h"
#include "client/core/game_client.h"
#include "client/core/stage.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/tip_box.h"
#include "client/ui/framework/toast.h"
#include "client/ui/framework/window_dispatcher.h"
#include "client/ui/framework/windows.h"
#include "common/world/game_object.h"
#include "engine/host/screen.h"
#include "engine/pictures/sprite.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

// Above the hub's city and HUD, which would hide them.
constexpr int kGroundZ = 4;
constexpr int kWordsZ = 5;

// A node that belongs to no scene: it visits the running one, and leaves with its owner.
template <class T>
class Visitor {
public:
    // The node must not be null. It is in no scene until the first Follow, so creating a Visitor
    // shows nothing yet.
    Visitor(Ref<T> node, int z) : m_node(std::move(node)) { m_node->SetZ(z); }
    // A copy would share the node, and its destructor would take it off the screen while the first
    // one still needs it. A Row can't be copied or moved either, which is why it is built in place
    // with emplace_front.
    Visitor(const Visitor&) = delete;
    Visitor& operator=(const Visitor&) = delete;
    ~Visitor() { m_node->Remove(); }

    T* operator->() const { return m_node.Get(); }
    void Follow() const {
        if (RunningScene() && m_node->Parent() != RunningScene()) RunningScene()->Add(m_node);
    }

private:
    const Ref<T> m_node;
};

Node* StageScene() {
    return App()->GetCurStage() ? App()->GetCurStage()->GetScene() : nullptr;
}

}  // namespace

// The newest messages, one above the other with the newest lowest. Each fades in its last two seconds.
class CSystemMessages::CenterRows {
public:
    // The newest row is at the front, so the one dropped from a full list is the oldest. Tick(0)
    // places the rows at once instead of leaving the new one unplaced until the next frame.
    void Add(const std::string& text) {
        if (m_rows.size() == kRows) m_rows.pop_back();
        m_rows.emplace_front().label->SetText(text);
        Tick(0);
    }

    // Rows start with equal time and the oldest is at the back, so expired ones are found from
    // there. Removing them first also keeps the unsigned subtraction below from wrapping: with 10
    // ms left and 16 elapsed, the row is gone before it is counted down.
    void Tick(uint32_t elapsedMs) {
        while (!m_rows.empty() && m_rows.back().leftMs <= elapsedMs) m_rows.pop_back();
        Vec2 place{ScreenMiddle().x, ScreenSize().height - 150};
        for (Row& row : m_rows) {
            row.leftMs -= elapsedMs;
            Draw(row, place);
            place.y += 45;
        }
    }

private:
    static constexpr size_t kRows = 3;
    static constexpr uint32_t kFadeMs = 2000;
    static constexpr float kMargin = 20;

    struct Row {
        Visitor<Sprite> shade{create<Sprite>("shade_19.png"), kGroundZ};
        Visitor<Label> label{create<Label>("", TextStyle(40)), kWordsZ};
        uint32_t leftMs = 5000;
    };

    static void Draw(const Row& row, Vec2 place) {
        // Full until two seconds are left, then falling evenly: 5000 ms gives 255, 1000 ms gives
        // 127.
        const auto opacity = static_cast<uint8_t>(std::min(row.leftMs, kFadeMs) * 255 / kFadeMs);
        const float width = std::min(row.label->Width(), ScreenSize().width - 2 * kMargin);
        row.label.Follow();
        row.label->SetPosition(place);
        row.label->SetOpacity(opacity);
        // On a screen 1000 wide, a text of 1200 is limited to 960 and scaled by 0.8. An empty text
        // has no width to divide by.
        if (width > 0) row.label->SetScale(width / row.label->Width());  // a long text shrinks to the screen
        row.shade.Follow();
        row.shade->SetPosition(place);
        row.shade->SetOpacity(opacity);
        if (row.shade->Width() > 0) row.shade->SetScale({width / row.shade->Width(), 1});
    }

    // Declared before the rows, so it is destroyed after them and their sprites never outlive the
    // hold.
    const SheetHold m_sheet{kCommonSheet};
    std::deque<Row> m_rows;
};

// A band at the bottom, through which the messages run from right to left, one after the other.
class CSystemMessages::Marquee {
public:
    Marquee() { m_label->setWidth(0); }

    void Add(const std::string& text) {
        if (!text.empty()) m_waiting.push_back(text);
    }

    // An idle marquee takes the next text and places it in the same tick, at the right edge. With
    // nothing waiting, it only hides its two nodes.
    void Tick(uint32_t elapsedMs) {
        if (m_scrolling) {
            m_scrolledMs += elapsedMs;
        } else {
            TakeNext();
        }
        m_band->SetVisible(m_scrolling);
        m_label->SetVisible(m_scrolling);
        if (!m_scrolling) return;

        // That is 50 units a second: on a screen 1000 wide, a text of 300 needs 1300 units, or 26
        // seconds, to pass.
        const float x = ScreenSize().width - static_cast<float>(m_scrolledMs) * kUnitsPerMs;
        m_band.Follow();
        m_label.Follow();
        m_label->SetPosition({x, kMargin});
        // Ends once the text's right end has passed the left edge. The next tick then takes
        // another text or hides the band.
        m_scrolling = -x <= m_label->GetWidth();
    }

private:
    static constexpr float kUnitsPerMs = 0.05f;
    static constexpr float kMargin = 10;

    void TakeNext() {
        if (m_waiting.empty()) return;
        m_label->setString(m_waiting.front());
        m_waiting.pop_front();
        // Only after the new text is set, because the band takes its height from the label.
        m_band->SetSize({ScreenSize().width, m_label->GetHeight() + 2 * kMargin});
        m_scrolledMs = 0;
        m_scrolling = true;
    }

    Visitor<ColorLayer> m_band{create<ColorLayer>(Color{0, 0, 0, 100}), kGroundZ};
    Visitor<CGameRichLabel> m_label{create<CGameRichLabel>(), kWordsZ};
    std::deque<std::string> m_waiting;
    uint32_t m_scrolledMs = 0;
    bool m_scrolling = false;
};

// Both are defined here, where CenterRows and Marquee are complete. In the header a unique_ptr to
// them could not be destroyed.
CSystemMessages::CSystemMessages() = default;
CSystemMessages::~CSystemMessages() = default;

void CSystemMessages::Show(const std::string& text, uint8_t flags) {
    constexpr int kTipBoxZ = 1000000;  // over all popups, because it takes their touches
    if (flags & kSysMsgCenter) {
        if (!m_center) m_center = std::make_unique<CenterRows>();
        m_center->Add(text);
    }
    if (flags & kSysMsgMarquee) {
        if (!m_marquee) m_marquee = std::make_unique<Marquee>();
        m_marquee->Add(text);
    }
    if (flags & kSysMsgLog) Log(text);
    if ((flags & kSysMsgTipBox) && Windows()) Windows()->Add(create<CGameTipBox>(), kTipBoxZ)->OpenTip(text);
    if (flags & kSysMsgToast) ShowToast(text);
}

void CSystemMessages::Log(const std::string& line) {
    constexpr size_t kLines = 20;
    m_log.push_back(line);
    if (m_log.size() > kLines) m_log.pop_front();

    // Without the log panel the line is still kept, and it appears when a later line is logged
    // while the panel is there.
    Label* label = RunningScene() ? RunningScene()->Child<Label>({kLogPanelTag, kLogLabelTag}) : nullptr;
    if (!label) return;
    std::string text;
    for (const std::string& held : m_log) text += held + "\n";
    label->SetText(text);
}

void CSystemMessages::ShowPicture(const std::string& frameName) {
    Node* scene = App()->Stages().IsIn(kGameStage) ? StageScene() : nullptr;
    const Ref<Sprite> picture = Sprite::FromFrame(frameName);
    if (!scene || !picture) return;
    scene->Add(picture, At(ScreenMiddle().x, ScreenSize().height - 100).Anchor({0.5f, 1}).Z(10000));
    picture->Run(act::Sequence({act::Wait(1), act::FadeOut(1), act::Remove()}));
}

void CSystemMessages::Tick(uint32_t elapsedMs) {
    if (m_center) m_center->Tick(elapsedMs);
    if (m_marquee) m_marquee->Tick(elapsedMs);
}

// Destroying the rows and the marquee also takes their nodes off the scene, and texts still
// waiting are lost. A later Show makes them anew.
void CSystemMessages::Clear() {
    m_center.reset();
    m_marquee.reset();
    m_log.clear();
}
