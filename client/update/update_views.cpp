/*
 * Builds the two views of an update and leaves all decisions to their owner. The question runs the
 * callbacks it was given and does not close itself. The progress display gets its numbers through
 * Show and changes its texts and bar when the entry or the whole percentage has changed.
 */
#include "client/update/update_views.h"

#include <algorithm>

#include "client/core/game_client.h"
#include "client/ui/framework/message_frame.h"
#include "client/ui/framework/widgets.h"
#include "engine/pictures/nine_slice.h"
#include "engine/pictures/progress.h"
#include "engine/pictures/sprite.h"
#include "engine/services/system_log.h"
#include "engine/text/label.h"

using namespace engine;

namespace {

constexpr Size kQuestionSize{380, 230};

// Heights are in the panel's coordinates, counted upwards: the title is at 185 of 230, and the
// lowest line at 95 stays above the buttons.
constexpr struct {
    const char* key;
    float size;
    Color color;
    float y;
} kQuestionLines[] = {
    {"UI_NEW_VERSION", 20, {252, 212, 162}, 185},
    {"UI_NEW_TIP_1", 18, kWhite, 130},
    {"UI_NEW_TIP_2", 18, kWhite, 95},
};

void PutAnswer(Node& panel, float share, const char* captionKey, std::function<void()> action) {
    auto& button = panel.Put<Button>(At(0, 0), "button_0002.png");
    // The size must be set before the position, which uses the height: 48 / 2 + 26 puts the centre
    // at 50. In a panel 380 wide, the shares 0.75 and 0.25 give 285 and 95.
    button.Stretch({132, 48});  // clear of the text above
    button.SetPosition({panel.Width() * share, button.Height() / 2 + 26});
    SetCaption(button, App() ? App()->Config().user["tip"][captionKey].value : captionKey, TextStyle(30));
    button.OnTap(std::move(action));
}

}  // namespace

CUpdateQuestion::CUpdateQuestion(std::function<void()> onOk, std::function<void()> onCancel)
    : ColorLayer({0, 0, 0, 125}) {
    auto& panel = Put<NineSlice>(At(Middle()), "ui_0001.png", kQuestionSize);
    for (const auto& line : kQuestionLines) {
        const TextStyle style = TextStyle(line.size, line.color).Outlined();
        FitWidth(panel.Put<Label>(At(panel.Middle().x, line.y), LanStringFind(line.key), style), panel.Width() - 40);
    }
    PutAnswer(panel, 0.75f, "ok", std::move(onOk));
    PutAnswer(panel, 0.25f, "cancel", std::move(onCancel));
}

CUpdateProgress::CUpdateProgress(size_t count) : m_count(count) {
    auto& rim = Put<Sprite>(At(Width() / 2, Height() / 4), "rim_01.png");
    m_bar = &rim.Put<Progress>(At(rim.Middle()), "progress_01.png");
    const TextStyle style = TextStyle(30).Outlined();
    m_numberText = &Put<Label>(At(Width() / 2 + 150, Height() / 3), "", style);
    m_sizeText = &Put<Label>(At(Width() / 2 - 150, Height() / 3), "", style);
    // m_number is still 0, so this first call passes the comparison in Show and fills in the
    // texts.
    Show(1, 0, 0);
}

void CUpdateProgress::Show(size_t number, uint64_t downloaded, uint64_t total) {
    // Multiplying first keeps the fraction: 300 of 1200 bytes give 30000 / 1200 = 25. The smaller
    // value caps this at 100 if more arrives than was announced, and an unknown total gives 0
    // instead of a division by zero.
    const int percent = total > 0 ? static_cast<int>(std::min(downloaded, total) * 100 / total) : 0;
    if (number == m_number && percent == m_percent) return;
    m_number = number;
    m_percent = percent;
    m_numberText->SetText(FormatText("%d/%d", number, m_count));
    m_bar->SetPercent(static_cast<float>(percent));
    m_sizeText->SetText(total > 0 ? FormatText(" %.0f kb / %.0f kb", downloaded / 1024.0, total / 1024.0) : "");
    SystemLog("downloading... %d%%", percent);
}
