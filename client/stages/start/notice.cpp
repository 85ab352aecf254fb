/*
 * Holds one announcement for the whole process and shows it in a window. setNotice cuts the text
 * into title and body, and init fails when none is held, so it has to come first. The window puts
 * rich labels in place of the layout's title and body, and the body scrolls inside the page.
 */
#include "client/stages/start/notice.h"

#include <algorithm>
#include <optional>

#include "client/stages/start/title_picture.h"
#include "client/ui/framework/rich_label.h"
#include "client/ui/framework/ui_constants.h"
#include "common/data/language.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

enum Tag { kBody = 6, kTitle = 7, kPage = 8, kClose = 11 };

struct SNotice {
    std::string title;
    std::string body;
};

std::optional<SNotice> g_notice;

Ref<CGameRichLabel> MakeLabel(const std::string& text, float wrapWidth) {
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    label->setText(text, kWhite, MyFont, 20, wrapWidth, 0);
    return label;
}

// Each line may be a text that travels as a key.
std::string TellLines(const std::string& page) {
    std::string told;
    for (size_t begin = 0; begin < page.size();) {
        // The last line has no break after it, so the end of the page stands in for one. A break
        // at the very end is kept and starts no further line.
        const size_t end = std::min(page.find('\n', begin), page.size());
        told += TellText(page.substr(begin, end - begin)) + (end < page.size() ? "\n" : "");
        begin = end + 1;
    }
    return told;
}

}  // namespace

void CGameNotice::setNotice(const std::string& text) {
    const size_t first = text.find('#');
    if (first == std::string::npos) return;
    const size_t second = text.find('#', first + 1);
    if (second == std::string::npos) return;
    // From "1#Hello#Text#2" the title is "Hello" and the body "Text#2": only the first two marks
    // separate, later ones belong to the body.
    g_notice = {text.substr(first + 1, second - first - 1), text.substr(second + 1)};
}

void CGameNotice::ForgetNotice() {
    g_notice.reset();
}

bool CGameNotice::init() {
    if (!g_notice) return false;
    LoadPlist({kLoginSheet});
    if (!LoadLayout("res/Announ_1.ExportJson")) return false;

    FitWidth(*Replace(kTitle, MakeLabel(TellLines(g_notice->title), 0)), Get(kTitle).Width());

    auto& page = Get<ScrollView>(kPage);
    // The wrap width is read from the layout's body before Replace puts the new label there.
    CGameRichLabel& body = *Replace(kBody, MakeLabel(TellLines(g_notice->body), Get(kBody).Width()));
    page.SetContentSize({page.Width(), body.GetHeight()});
    page.SetBounces(body.GetHeight() > page.Height());
    // Heights count from the bottom, so the body is moved to the upper edge of the content.
    body.SetY(page.ContentSize().height);

    OnTap(kClose, [this] { Touch_Close(); });
    return HasAllWidgets();
}

void CGameNotice::Touch_Close() {
    if (m_onClose) m_onClose();
    CloseSoon();
}
