/*
 * Places the children of a scroll view in one row or column; LineUp computes the content's length
 * and every position afresh.
 */
#include "engine/scrolling/list_view.h"

namespace engine {

void ListView::SetMargin(float margin) {
    m_margin = margin;
    LineUp();
}

void ListView::Clear() {
    // Removing the children may drop the last other reference to this list, which LineUp still
    // needs.
    const Ref<ListView> alive(this);
    RemoveChildren();
    LineUp();
}

void ListView::onEnter() {
    ScrollView::onEnter();
    LineUp();
}

Ref<Widget> ListView::cloneSelf() const {
    const Ref<ListView> copy = create<ListView>();
    copy->CopyScrollViewFrom(*this);
    copy->m_margin = m_margin;
    return copy;
}

void ListView::LineUp() {
    const bool sideBySide = Direction() == ScrollDirection::kHorizontal;
    const auto room = [&](const Node& cell) { return (sideBySide ? cell.Box().width : cell.Box().height) + m_margin; };
    const std::vector<Ref<Node>> cells = Children();

    // Each cell adds a margin, one too many: heights 10 and 20 with margin 5 give -5 + 15 + 25 =
    // 35.
    float length = -m_margin;
    for (const Ref<Node>& cell : cells) length += room(*cell);
    SetContentSizeInPlace(sideBySide ? Size{length, 0} : Size{0, length});

    Vec2 corner = ContentSize().At(kTopLeft);
    for (const Ref<Node>& cell : cells) {
        // Moving the cell by its box's distance from the corner works wherever its position lies
        // within the box.
        cell->SetPosition(cell->Position() + corner - cell->Box().At(kTopLeft));
        corner = corner + (sideBySide ? Vec2{1, 0} : Vec2{0, -1}) * room(*cell);
    }
}

}  // namespace engine
