/*
 * Adds small decorations to nodes: a red dot that is found again by its tag, and looping effects
 * that are loaded by file or by table row.
 */
#include "client/ui/framework/marks.h"

#include "client/data/file_names.h"
#include "client/data/texiao_table.h"
#include "engine/pictures/sprite.h"

using namespace engine;

std::optional<Vec2> g_guideEffectPos;

namespace {

constexpr int kDotTag = 1010;  // and its z

}  // namespace

// The dot is created when it is first switched on, and later only shown or hidden. So its place
// comes from the size and inset of that first call.
void SetRedDot(Node& node, bool on, float inset) {
    Node* dot = node.Child(kDotTag);
    if (!dot && on) {
        const Placement corner = At(node.Width() - inset, node.Height() - inset).Anchor(kTopRight);
        dot = &node.Put<Sprite>(corner.Z(kDotTag).Tag(kDotTag), "decorate_06.png");
    }
    if (dot) dot->SetVisible(on);
}

bool HasRedDot(const Node& node) {
    return node.Child(kDotTag) && node.Child(kDotTag)->IsVisible();
}

Armature* AddEffect(Node& parent, const std::string& file, std::string_view movement, const Placement& placement) {
    const Ref<Armature> effect = Armature::FromFile(file);
    // Played before it is added, so a failure leaves the parent as it was.
    if (!effect || !effect->Play(movement, Armature::Loop::kForever)) return nullptr;
    return parent.Add(effect, placement);
}

Armature* AddTeXiao(Node& parent, uint32_t id) {
    const STeXiao* row = ResFindTeXiao(id);
    return row ? AddEffect(parent, GetTeXiaoName(row->name), row->action, At(parent.Middle())) : nullptr;
}
