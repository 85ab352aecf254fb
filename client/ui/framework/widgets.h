#pragma once

#include <functional>
#include <initializer_list>
#include <string>
#include <type_traits>
#include <utility>
#include <variant>
#include <vector>

#include "client/ui/framework/press.h"
#include "common/data/language.h"
#include "engine/widgets/text.h"

// A layout whose texts and titles are language keys. Each shows its text in the player's language, with an outline, and
// on a button no wider than the button. Null for a missing or damaged file.
engine::Ref<engine::Widget> LoadGameLayout(const std::string& file);

// Draws a node smaller when it is wider than this, otherwise in its own size.
void FitWidth(engine::Node& node, float width);

// Identifies a widget of a layout: a tag or a name, or several that lead to it. Each is searched for anywhere below the
// one before, the nearer levels first.
class CTagPath {
public:
    CTagPath(int tag) : m_steps{Step(tag)} {}
    CTagPath(const char* name) : m_steps{Step(name)} {}
    CTagPath(const std::string& name) : m_steps{Step(name)} {}
    CTagPath(std::initializer_list<CTagPath> steps);

    engine::Node* FindBelow(engine::Node* root) const;
    std::string ToString() const;

private:
    using Step = std::variant<int, std::string>;

    std::vector<Step> m_steps;
};

// The widgets of one layout by their tags or names. It borrows the root.
//
//     SetText(kName, hero.GetName());
//     Format(kLevel, hero.level);                       // the layout's own key is the format: "Level %d"
//     OnTap({kFooter, kSell}, [this] { Sell(); });
//     Get<ImageView>("Image_head").SetFrame(row.head);
//
// Layouts come with updates, so a widget may be missing. That is logged, and a loose one takes the calls in its place:
// the owner sets everything up without tests, and asks HasAllWidgets at the end. It is the same one each time, with all
// that was put on it.
class CWidgets {
public:
    explicit CWidgets(engine::Node* root = nullptr) : m_root(root) {}

    template <class T = engine::Widget>
    T& Get(const CTagPath& path) {
        if (T* found = dynamic_cast<T*>(path.FindBelow(m_root))) return *found;
        for (const auto& [missing, standIn] : m_loose) {
            T* known = missing == path.ToString() ? dynamic_cast<T*>(standIn.Get()) : nullptr;
            if (known) return *known;
        }
        engine::Ref<T> loose;
        if constexpr (std::is_default_constructible_v<T>) {
            loose = engine::create<T>();
        } else {
            loose = engine::create<T>(engine::Size());
        }
        NoteMissing(path, loose);
        return *loose;
    }

    void SetText(const CTagPath& path, std::string text);
    template <class... Arguments>
    void Format(const CTagPath& path, const Arguments&... arguments) {
        SetText(path, FormatText(LanStringFind(Get<engine::Text>(path).FirstText().c_str()), arguments...));
    }
    void Show(const CTagPath& path, bool visible) { Get(path).SetVisible(visible); }
    void Allow(const CTagPath& path, bool allowed);  // or the button is grey, and nothing comes of a tap
    void OnTap(const CTagPath& path, std::function<void()> action, SPress press = {});  // and on a caption below it

    // Hides a placeholder and puts the node in its place, beside it in the tree. Null gives null.
    template <class T>
    T* Replace(const CTagPath& path, const engine::Ref<T>& node) {
        engine::Widget& placeholder = Get(path);
        placeholder.SetVisible(false);
        return (placeholder.Parent() ? placeholder.Parent() : &placeholder)->Add(node, placeholder.GetPlacement());
    }

    engine::Node* Root() const { return m_root; }
    bool HasAllWidgets() const { return m_root && m_loose.empty(); }

protected:
    void SetRoot(engine::Node* root) { m_root = root; }

private:
    void NoteMissing(const CTagPath& path, engine::Ref<engine::Node> loose);

    engine::Node* m_root;
    std::vector<std::pair<std::string, engine::Ref<engine::Node>>> m_loose;  // by their paths
};
