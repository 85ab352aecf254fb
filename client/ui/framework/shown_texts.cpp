/*
 * Collects the texts on a screen by walking the node tree, parents before children. Gather appends
 * each text it finds to one list, and FindShownText searches that list.
 */
#include "client/ui/framework/shown_texts.h"

#include "client/ui/framework/rich_label.h"
#include "engine/widgets/button.h"
#include "engine/widgets/text.h"

using namespace engine;

namespace {

std::string TextOf(const Node& node) {
    if (const auto* label = dynamic_cast<const Label*>(&node)) return label->GetText();
    if (const auto* text = dynamic_cast<const Text*>(&node)) return text->GetText();
    if (const auto* rich = dynamic_cast<const CGameRichLabel*>(&node)) return rich->getString();
    if (const auto* button = dynamic_cast<const Button*>(&node)) return button->GetTitle();
    return {};
}

void Gather(const Node& node, std::vector<SShownText>& texts) {
    // A hidden node hides its whole subtree, so the children aren't visited either.
    if (!node.IsVisible()) return;
    if (std::string text = TextOf(node); !text.empty()) texts.push_back({&node, std::move(text)});
    if (dynamic_cast<const CGameRichLabel*>(&node)) return;  // its children are pieces of its text
    for (const Ref<Node>& child : node.Children()) Gather(*child, texts);
}

}  // namespace

std::vector<SShownText> ShownTexts(const Node& root) {
    std::vector<SShownText> texts;
    Gather(root, texts);
    return texts;
}

const Node* FindShownText(const Node& root, std::string_view text) {
    const Node* foremost = nullptr;
    for (const SShownText& shown : ShownTexts(root)) {
        // Doesn't stop at the first match: later entries lie further to the front, so the last
        // match is the foremost.
        if (shown.text == text) foremost = shown.node;
    }
    return foremost;
}
