// Draws a tree from back to front.
#include "engine/render/canvas.h"
#include "engine/tree/node.h"
#include "engine/tree/stage.h"

namespace engine {

// What a node inherits from above.
struct Node::Look {
    Color tint;
    const Material* material = nullptr;
    bool grey = false;
};

void Node::DrawTree(Canvas& canvas, const Transform& parentToWorld, const Look& inherited) const {
    if (!m_visible) return;
    const Paint paint{parentToWorld * ToParentSpace(), inherited.tint == kWhite ? m_tint : m_tint * inherited.tint,
                      m_material ? m_material.Get() : inherited.material, m_grey || inherited.grey};
    // Without anything below or a clip, the looks and the sorted list aren't needed.
    if (m_below.empty() && !m_clips) return draw(canvas, paint);

    const Look ofParts{paint.tint, paint.material, paint.grey};
    // Children start from what this node inherited, so its own material and grey reach only its
    // parts. The two flags work separately: with color alone, children take this node's color but
    // keep the opacity from above.
    Look ofChildren = inherited;
    if (m_cascadesColor) ofChildren.tint = paint.tint.WithOpacity(inherited.tint.a);
    if (m_cascadesOpacity) ofChildren.tint.a = paint.tint.a;
    const auto drawBelow = [&](const Node& node) {
        node.DrawTree(canvas, paint.toWorld, node.m_role == Role::kPart ? ofParts : ofChildren);
    };

    // Pushed before the first drawing, so the clip also holds for nodes behind this one and for
    // its own picture.
    if (m_clips) canvas.PushClip(paint.toWorld.Apply(Rect::Of(m_size)));
    const auto& below = Below();
    // Both loops share this index. It relies on Below() putting negative z first.
    size_t next = 0;
    while (next < below.size() && below[next]->m_z < 0) drawBelow(*below[next++]);
    draw(canvas, paint);
    while (next < below.size()) drawBelow(*below[next++]);
    if (m_clips) canvas.PopClip();
}

void Stage::Draw(Canvas& canvas) const {
    if (m_scene) m_scene->DrawTree(canvas, {}, {});
    if (m_notification) m_notification->DrawTree(canvas, {}, {});
}

}  // namespace engine
