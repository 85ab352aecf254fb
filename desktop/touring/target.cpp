/*
 * Turns a description into nodes by running a chain of filters, each of which takes the nodes
 * found by the one before. Methods such as Tag, Text or Nth return a longer copy and leave the
 * original as it was. Nothing is searched until Find, Count or With calls FindFrom, which starts
 * at a root and finally drops what a finger could not reach. The order from back to front is kept
 * along the way, because Find takes the last node as the foremost.
 */
#include "desktop/touring/target.h"

#include <cxxabi.h>

#include <algorithm>
#include <memory>

#include "client/ui/framework/shown_texts.h"
#include "client/ui/framework/windows.h"
#include "desktop/touring/wording.h"
#include "engine/host/screen.h"
#include "engine/pictures/sheets.h"
#include "engine/pictures/sprite.h"
#include "engine/scrolling/scroll_view.h"
#include "engine/tree/parallax.h"
#include "engine/widgets/button.h"

namespace desktop {
namespace {

using namespace engine;
using Nodes = Target::Nodes;

Vec2 MiddleOf(const Node& node) {
    return node.ToWorld(node.Middle());
}

bool IsWithinReach(const Node& node) {
    if (!node.IsRunning() || !node.IsShown()) return false;  // a new scene runs only from the next frame
    // A node beyond the screen still counts if a scroller could bring it in.
    return Rect::Of(ScreenSize()).Contains(MiddleOf(node)) || ScrollerHiding(node, MiddleOf(node));
}

Frame FrameOf(Node& node) {
    if (const auto* sprite = dynamic_cast<Sprite*>(&node)) return sprite->GetFrame();
    if (const auto* image = dynamic_cast<ImageView*>(&node)) return image->GetFrame();
    if (auto* button = dynamic_cast<Button*>(&node)) return button->Background().GetFrame();
    return {};
}

// Keeps the order of the remaining nodes, on which Find relies.
void Keep(Nodes& nodes, const std::function<bool(Node*)>& fits) {
    nodes.erase(std::remove_if(nodes.begin(), nodes.end(), std::not_fn(fits)), nodes.end());
}

}  // namespace

// Climbs from the node to the nearest ancestor that keeps the point out of reach. The point is in
// world coordinates and is converted for each scroll view. On a screen 1000 wide, a point in the
// city at x = 150 or 850 is refused, one at 500 is not.
const Node* ScrollerHiding(const Node& node, Vec2 point) {
    constexpr float kBesideHud = 200;  // the HUD's buttons are along the edges
    for (const Node* above = node.Parent(); above; above = above->Parent()) {
        if (dynamic_cast<const ScrollView*>(above) && !Rect::Of(above->GetSize()).Contains(above->ToLocal(point))) {
            return above;
        }
        const bool isAside = point.x < kBesideHud || point.x > ScreenSize().width - kBesideHud;
        if (dynamic_cast<const Parallax*>(above) && isAside) return above->Parent();
    }
    return nullptr;
}

Target Screen() {
    return {};
}

Target Window(EFUNC_TYPE id) {
    return {"window " + std::to_string(id), [id] { return FindWindow(id); }};
}

Target::Target(const char* keyOrText) : Target(Screen().Text(std::string(keyOrText))) {
}

Target::Target(std::string description, std::function<Node*()> find) : m_description(std::move(description)) {
    // Ignores the nodes handed in, so the search starts afresh from what the function returns.
    // Inside With, such a target asks whether the node exists at all, not whether it lies within
    // the candidate.
    m_filters.push_back([find](const Nodes&) {
        Node* node = find();
        return node ? Nodes{node} : Nodes{};
    });
}

Target Target::Then(const std::string& description, Filter filter) const {
    Target longer = *this;
    longer.m_description += (m_description.empty() ? "" : " > ") + description;
    longer.m_filters.push_back(std::move(filter));
    return longer;
}

Target Target::Below(const std::string& description, std::function<bool(Node&)> fits) const {
    return Then(description, [fits](const Nodes& places) {
        Nodes found;
        for (Node* place : places) {
            for (Node* node : ShownNodes<Node>(*place)) {
                // The place itself is not below itself. When places are nested, the inner one's
                // nodes turn up twice, hence the check for duplicates.
                if (node != place && fits(*node) && !std::count(found.begin(), found.end(), node))
                    found.push_back(node);
            }
        }
        return found;
    });
}

Target Target::Reading(const std::string& keyOrText, std::function<std::string(const char*)> fill) const {
    return Then('"' + keyOrText + '"', [keyOrText, fill](const Nodes& places) {
        // The key is looked up during the search, not when the target is made, so a kept target
        // follows a change of language. What is no key is taken as the text itself.
        const std::string format = fill(TextOfKey(keyOrText).value_or(keyOrText).c_str());
        Nodes found;
        for (const Node* place : places) {
            for (const SShownText& shown : ShownTexts(*place)) {
                if (FitsFormat(shown.text, format)) found.push_back(const_cast<Node*>(shown.node));
            }
        }
        return found;
    });
}

Target Target::Tag(int tag) const {
    return Below("tag " + std::to_string(tag), [tag](Node& node) { return node.Tag() == tag; });
}

Target Target::Picture(const std::string& frameName) const {
    return Below(frameName, [frameName](Node& node) {
        const Frame shown = FrameOf(node);
        const Frame wanted = shown ? PeekFrame(frameName) : Frame{};
        // Without the test of wanted, a node that has no picture would match, since two empty
        // frames are equal.
        return wanted && shown.texture == wanted.texture && shown.area == wanted.area;
    });
}

Target Target::With(const Target& content) const {
    return Then("with (" + content.m_description + ")", [content](Nodes nodes) {
        Keep(nodes, [&content](Node* node) { return !content.FindFrom(node).empty(); });
        return nodes;
    });
}

Target Target::Nth(size_t index) const {
    return Then("number " + std::to_string(index), [index](Nodes nodes) {
        // Nodes out of reach are dropped before counting, or they would shift the numbers.
        Keep(nodes, [](Node* node) { return IsWithinReach(*node); });
        const auto place = [](const Node* node) {
            // World y grows upwards, so its negative puts the top row first. Rounding joins nodes
            // of one row: middles at 300.2 and 299.8 both give -300, and then x decides.
            return std::pair(-std::lround(MiddleOf(*node).y), MiddleOf(*node).x);
        };
        std::stable_sort(nodes.begin(), nodes.end(), [&](Node* a, Node* b) { return place(a) < place(b); });
        return index < nodes.size() ? Nodes{nodes[index]} : Nodes{};
    });
}

Target Target::At(Vec2 share) const {
    Target aimed = *this;
    aimed.m_share = share;
    return aimed;
}

Nodes Target::FindFrom(Node* root) const {
    // Null means the running scene; without one, nothing is found.
    if (!root) root = RunningScene();
    if (!root) return {};
    Nodes nodes{root};
    for (const Filter& filter : m_filters) nodes = filter(std::move(nodes));
    // Only the end result has to be within reach. A window on the way to it may have its middle
    // elsewhere.
    Keep(nodes, [](Node* node) { return IsWithinReach(*node); });
    return nodes;
}

Node* Target::Find() const {
    const Nodes nodes = FindFrom(nullptr);
    return nodes.empty() ? nullptr : nodes.back();
}

Vec2 Target::PointOn(const Node& found) const {
    return found.ToWorld(found.GetSize().At(m_share));
}

std::string Target::NameOf(const std::type_info& type) {
    // The demangled name is allocated with malloc, so it is released with free. If demangling
    // fails, the raw name serves for the description.
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      free);
    return name ? name.get() : type.name();
}

}  // namespace desktop
