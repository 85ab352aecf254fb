#pragma once

#include "engine/scrolling/scroll_view.h"

namespace engine {

// A scroll view that lines its children up by their boxes, from its top left: side by side when its direction is
// horizontal, else top down. It does so whenever one is appended and when it enters the scene.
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
