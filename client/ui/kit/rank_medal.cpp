/*
 * Turns a picture into the mark for a rank, and reuses the number's text node when the same
 * picture is given another rank.
 */
#include "client/ui/kit/rank_medal.h"

#include <iterator>
#include <string>

#include "engine/widgets/image_view.h"
#include "engine/widgets/text.h"

using namespace engine;

namespace {

constexpr const char* kMedals[] = {"decorate_52.png", "decorate_53.png", "decorate_54.png"};
constexpr int kNumberTag = 1;
constexpr float kNumberScale = 0.8f;

}  // namespace

bool HasRankMedal(int rank) {
    return rank >= 1 && rank <= static_cast<int>(std::size(kMedals));
}

void ShowRankMedal(ImageView& picture, int rank) {
    // Ranks count from 1 and the array from 0: rank 3 takes kMedals[2], while 0 and 4 get the
    // disc.
    picture.SetFrame(HasRankMedal(rank) ? kMedals[rank - 1] : "decorate_56.png");
    auto* number = picture.Child<Text>(kNumberTag);
    if (!number)
        number = &picture.Put<Text>(At(0, 0).Tag(kNumberTag), "", GlyphStrip{"res/font/vip_number.png", {16, 24}});
    number->SetText(std::to_string(rank));
    number->SetPosition(picture.Middle() + Vec2{0, 1});
    // Three digits of 16 at a scale of 0.6 are 28.8 wide, instead of 38.4 at 0.8.
    number->SetScale(rank < 100 ? kNumberScale : kNumberScale * 0.75f);
}
