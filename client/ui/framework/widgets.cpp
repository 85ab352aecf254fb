#include "client/ui/framework/widgets.h"

#include "engine/layout/layout.h"
#include "engine/widgets/button.h"
#include "qo_lib/log.h"

using namespace engine;

namespace {

constexpr float kButtonPadding = 20;  // of both sides together

TextStyle WithOutline(const TextStyle& style) {
    return style.outline > 0 ? style : style.Outlined();
}

void FitIntoButton(Text& text) {
    // Only a text that is a direct child of a button is fitted. On a button 120 wide it may take
    // 100.
    if (const auto* button = dynamic_cast<Button*>(text.Parent())) FitWidth(text, button->Width() - kButtonPadding);
}

void Translate(Node& node) {
    if (auto* text = dynamic_cast<Text*>(&node)) {
        text->SetStyle(WithOutline(text->Style()));
        text->SetText(LanStringFind(text->FirstText().c_str()));
        // This comes last, because the width to fit is that of the translated words.
        FitIntoButton(*text);
    } else if (auto* button = dynamic_cast<Button*>(&node); button && !button->GetTitle().empty()) {
        button->SetTitle(LanStringFind(button->GetTitle().c_str()), WithOutline(button->Title().Style()));
        FitWidth(button->Title(), button->Width() - kButtonPadding);
    }
    for (const Ref<Node>& child : node.Children()) Translate(*child);
}

}  // namespace

Ref<Widget> LoadGameLayout(const std::string& file) {
    const Ref<Widget> root = LoadLayout(file);
    if (!root) return root;
    Translate(*root);
    // NoteMissing recognises a layout by the slash in its name, as in "res/Golden.ExportJson". A
    // root that has a name of its own keeps it.
    if (root->Name().empty()) root->SetName(file);  // so that a mistake in it can be told
    return root;
}

void FitWidth(Node& node, float width) {
    // The scale is set on each call, so a text that becomes shorter gets back to 1. A node 440
    // wide in a width of 220 gets 0.5, and a width of 0 or less sets no limit.
    node.SetScale(width > 0 && node.Width() > width ? width / node.Width() : 1);
}

CTagPath::CTagPath(std::initializer_list<CTagPath> steps) {
    for (const CTagPath& step : steps) m_steps.insert(m_steps.end(), step.m_steps.begin(), step.m_steps.end());
}

Node* CTagPath::FindBelow(Node* root) const {
    const auto find = [&root](const auto& tagOrName) { return root->Find(tagOrName); };
    // The lambda refers to root itself, so each step searches below the result of the step before.
    // After a step that finds nothing, root stays null.
    for (const Step& step : m_steps) root = root ? std::visit(find, step) : nullptr;
    return root;
}

std::string CTagPath::ToString() const {
    std::string text;
    for (const Step& step : m_steps) {
        const int* tag = std::get_if<int>(&step);
        text += (text.empty() ? "" : "/") + (tag ? std::to_string(*tag) : std::get<std::string>(step));
    }
    return text;
}

void CWidgets::OnTap(const CTagPath& path, std::function<void()> action, SPress press) {
    Widget& button = Get(path);
    if (press.margin == 0) {
        // A caption takes touches of its own, so it has to ask the button whether a tap counts
        // now. It holds a copy of the action, because the original is moved into the button's
        // handler at the end.
        const auto tapped = [&button, action] {
            if (button.IsEnabled() && button.IsTouchable()) action();
        };
        for (const Ref<Node>& child : button.Children()) {
            auto* caption = dynamic_cast<Text*>(child.Get());
            if (caption && caption->Position().y < 0) MakeButton(*caption, tapped, {1});
        }
    }
    MakeButton(button, std::move(action), press);
}

void CWidgets::SetText(const CTagPath& path, std::string text) {
    Text& widget = Get<Text>(path);
    widget.SetText(std::move(text));
    // The scale belongs to the former text and has to be worked out again.
    FitIntoButton(widget);
}

void CWidgets::Allow(const CTagPath& path, bool allowed) {
    Widget& button = Get(path);
    button.SetEnabled(allowed);
    button.SetBright(allowed);
}

void CWidgets::NoteMissing(const CTagPath& path, Ref<Node> loose) {
    const Node* layout = m_root;
    while (layout && layout->Name().find('/') == std::string::npos) layout = layout->Parent();
    qo_lib::qoLog().Error("%s has no widget %s of the kind that is needed",
                          layout ? layout->Name().c_str() : "the layout", path.ToString().c_str());
    const Ref<Node> parent = create<Node>();  // owners put things beside a widget, too
    parent->Add(loose);
    m_loose.emplace_back("", parent);
    m_loose.emplace_back(path.ToString(), std::move(loose));
}
