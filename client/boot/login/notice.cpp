/*
 * Keeps the program's one notice, cut into a title and a body.
 */
#include "client/boot/login/notice.h"

#include <optional>

namespace {

struct SNotice {
    std::string title;
    std::string body;
};

std::optional<SNotice> g_notice;

}  // namespace

// Fewer than two hash signs leave the earlier notice standing. "x#News#Hello #1" gives the title
// "News" and the body "Hello #1".
void CGameNotice::setNotice(const std::string& text) {
    const size_t first = text.find('#');
    if (first == std::string::npos) return;
    const size_t second = text.find('#', first + 1);
    if (second == std::string::npos) return;
    g_notice = {text.substr(first + 1, second - first - 1), text.substr(second + 1)};
}

void CGameNotice::ForgetNotice() {
    g_notice.reset();
}
