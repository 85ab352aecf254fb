#pragma once

#include "engine/scrolling/scroll_view.h"

namespace engine {

// A scroll view that lines up its children from the top left: side by side when it scrolls horizontally, otherwise top
// down. It does so when a child is appended and when it enters the scene.
class ListView : public ScrollView {
public:
    using ScrollView::ScrollView;

    float Margin() const { return m_margin; }  // between two cells
    void SetMargin(float margin);

    template <class T>
    T* Append(const Ref<T>& cell) {
        T* added = Add(cell);
        LineUp();
        return added;
    }
    void Clear();

    void onEnter() override;

protected:
    Ref<Widget> cloneSelf() const override;

private:
    void LineUp();

    float m_margin = 0;
};

}  // namespace engine
