/*
 * Draws a mark as three stacked sprites and makes the opened layers pulse. PutMarkPicture gives
 * each opened layer a second sprite and hands it to CMarkGlows, whose Blink moves one opacity for
 * them together. Taking the sprites from their parent is enough to end their part in it.
 */
#include "client/ui/modes/mark/mark_picture.h"

#include <algorithm>

#include "common/data/language.h"
#include "common/data/mark_table.h"
#include "engine/pictures/sprite.h"

using namespace engine;

namespace {

constexpr int kPictures[] = {265, 269, 268, 271, 266, 270, 267};  // by type, from 1
constexpr const char* kLayers[] = {"_x", "_s", ""};

// The brightness of a layer that opens at level "opening", when the one before it has opened at level "before".
uint8_t Brightness(int level, int before, int opening) {
    constexpr int kUnlit = 95;  // its signs are still visible
    if (level <= before || opening <= before) return kUnlit;
    // A layer that opens at 20 after one at 10 gets 95 + 5 * 160 / 10 = 175 at level 15. The check
    // above also keeps the divisor above 0.
    return static_cast<uint8_t>(kUnlit + (level - before) * (255 - kUnlit) / (opening - before));
}

}  // namespace

void CMarkGlows::Blink() {
    constexpr int kFaintest = 20;
    constexpr int kBrightest = 255;
    m_opacity += m_step;
    // With a step of -4, 255 falls to 19 after 59 calls. The step turns and the clamp puts the
    // value back to 20, so the next call stays in range and doesn't turn it again.
    if (m_opacity < kFaintest || m_opacity > kBrightest) m_step = -m_step;
    m_opacity = std::clamp(m_opacity, kFaintest, kBrightest);

    const auto isGone = [](const Ref<Node>& layer) { return !layer->Parent(); };
    m_layers.erase(std::remove_if(m_layers.begin(), m_layers.end(), isGone), m_layers.end());
    for (const Ref<Node>& layer : m_layers) layer->SetOpacity(static_cast<uint8_t>(m_opacity));
}

void PutMarkPicture(Node& parent, int type, Vec2 position, float scale, CMarkGlows& glows, std::optional<int> level) {
    if (type < 1 || type > static_cast<int>(std::size(kPictures))) return;
    const SMarkExtraInfo* row = ResGetMarkExtra(type);
    const Placement place = At(position).Scale(scale).Z(1);
    int before = 0;
    for (size_t layer = 0; layer < std::size(kLayers); ++layer) {
        // Without a table row the layers open at level 0.
        const int opening = row && layer < row->levels.size() ? row->levels[layer] : 0;
        const std::string name = FormatText("%d%s.png", kPictures[type - 1], kLayers[layer]);
        auto& plain = parent.Put<Sprite>(place, "decorate_" + name);
        if (!level || *level >= opening) {
            glows.Add(&parent.Put<Sprite>(place, "decorate_huiguang_" + name));
        } else {
            const uint8_t light = Brightness(*level, before, opening);
            plain.SetColor({light, light, light});
        }
        before = opening;
    }
}
