/*
 * Decorates a portrait that the caller owns: masks, rims and bars become its children at z 10 and
 * above. Nothing is looked up or removed first, so a second call adds a second set.
 */
#include "client/ui/kit/head_marks.h"

#include <algorithm>

#include "client/ui/kit/ui_text.h"
#include "common/data/language.h"
#include "common/model/creature/creature.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/loading_bar.h"

using namespace engine;

void PutHeadMask(Node& head, const char* textKey) {
    Node& mask = head.Put<Sprite>(At(head.Middle()).Z(10), "decorate_26.png");
    if (!textKey) {
        mask.Put<Sprite>(At(mask.Middle()).Scale(1.3f), "decorate_24.png");
        return;
    }
    // Counters the head's own scale to keep the words legible: at scale 0.5 the size is 16 / 0.5 =
    // 32, shown as 16, while at full scale it is 22.
    auto& text = mask.Put<CGameUiText>(
        At(mask.Middle()), LanStringFind(textKey),
        TextStyle(std::max(22.f, 16 / head.Scale().y)).Outlined().Wrapped(98).Aligned(Align::kCentre));
    FitText(text, {98, 90});
}

void PutHeadBars(Node& head, float hitPoints, int fury, float height) {
    const struct {
        const char* picture;
        float y;
        float share;
    } kBars[] = {
        {"progress_04.png", height, hitPoints},
        {"progress_03.png", height - 10, static_cast<float>(fury) / CGameCreature::kMaxFury},
    };
    for (const auto& bar : kBars) {
        const Vec2 place{head.Width() / 2, bar.y};
        head.Put<Sprite>(At(place).Z(10), "rim_03.png");
        // Both shares count from 0 to 1; the clamp holds a share of 1.2 at 100 percent.
        head.Put<LoadingBar>(At(place).Z(11), bar.picture).SetPercent(std::clamp(bar.share, 0.f, 1.f) * 100);
    }
}
