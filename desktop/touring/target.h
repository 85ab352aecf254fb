#pragma once

#include <functional>
#include <string>
#include <vector>

#include "client/ui/framework/function_ids.h"
#include "common/data/language.h"
#include "engine/tree/node.h"

namespace desktop {

// Something that a player sees, described the way a player would. Each call searches within the results of the previous
// ones.
//
//     "BUTTON_OK"                                              a text, by its key or as displayed
//     Window(kFuncUserInfo).Tag(kRename)
//     Window(kFuncMail).Kind<TableCell>().Nth(0)               the first row
//     Screen().Kind<TableCell>().With("Mira").Text("BUTTON_KICK")
//
// It is only a description and holds no node, so it can be kept for any time. When several nodes match, the foremost
// one is meant. Hidden nodes and those beyond the screen don't match, unless a list or the city can be scrolled to
// them.
class Target {
public:
    using Nodes = std::vector<engine::Node*>;  // from back to front

    Target(const char* keyOrText);
    Target(const std::string& keyOrText) : Target(keyOrText.c_str()) {}
    // For what only the model knows, such as a hero in a fight. Null is "not there".
    Target(std::string description, std::function<engine::Node*()> find);

    // A placeholder of the text matches anything, unless the arguments fill it.
    template <class... Arguments>
    Target Text(const std::string& keyOrText, const Arguments&... arguments) const {
        return Reading(keyOrText, [=](const char* format) { return FormatText(format, arguments...); });
    }
    Target Tag(int tag) const;
    Target Picture(const std::string& frameName) const;
    template <class T>
    Target Kind() const {
        return Below(NameOf(typeid(T)), [](engine::Node& node) { return dynamic_cast<T*>(&node) != nullptr; });
    }

    Target With(const Target& content) const;  // only those that contain this
    Target Nth(size_t index) const;            // from 0, as one reads: row by row, from the top left
    Target At(engine::Vec2 share) const;       // where the finger lands on it, if not in the middle: At(kTopLeft)

    engine::Node* Find() const;  // or null
    size_t Count() const { return FindFrom(nullptr).size(); }
    engine::Vec2 PointOn(const engine::Node& found) const;
    const std::string& Description() const { return m_description; }

private:
    friend Target Screen();
    using Filter = std::function<Nodes(Nodes)>;

    Target() = default;
    static std::string NameOf(const std::type_info& type);
    Target Then(const std::string& description, Filter filter) const;
    Target Below(const std::string& description, std::function<bool(engine::Node&)> fits) const;
    Target Reading(const std::string& keyOrText, std::function<std::string(const char*)> fill) const;
    Nodes FindFrom(engine::Node* root) const;  // null: the running scene

    std::string m_description;
    std::vector<Filter> m_filters;
    engine::Vec2 m_share = engine::kMiddle;
};

Target Screen();
Target Window(EFUNC_TYPE id);

// The list or the city that must be dragged before a finger can reach this point of the node, or null.
const engine::Node* ScrollerHiding(const engine::Node& node, engine::Vec2 point);

}  // namespace desktop
