/*
 * Fills a page with two cards of widgets and a form that is loaded from a layout file. The first
 * card reports touches through one shared handler, the second copies a pattern with its children,
 * and the form ties a slider, a bar and a box to one value before it asks a question. The handlers
 * hold plain references and pointers to neighbouring nodes, so those nodes must live as long as
 * the widgets that call them.
 */
#include <cmath>
#include <cstdlib>

#include "engine/layout/layout.h"
#include "engine/pictures/sprite.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/menu_item.h"
#include "engine/widgets/slider.h"
#include "engine/widgets/text.h"
#include "gallery/look.h"
#include "gallery/pages.h"
#include "gallery/question.h"

namespace gallery {
namespace {

using namespace engine;

// Indexed by the number of a TouchPhase, so the order here must follow that of the enum.
constexpr const char* kPhaseNames[] = {"began", "moved", "ended", "cancelled"};

void PutButtons(Node& card) {
    Label& heard = card.Put<Label>(At(223, 30), "Press one, and let go inside or outside.", TextStyle(16, kMuted));
    // Holds the label by reference, which outlives this function because the label belongs to the
    // card, as do the widgets that report to it.
    const auto tell = [&heard](Widget& widget, TouchPhase phase, const Touch&) {
        heard.SetText(widget.Name() + ": " + kPhaseNames[static_cast<int>(phase)]);
    };

    Button& plain = PutButton(card, {83, 228}, "Button");
    plain.SetFrame("g_button_s.png", Button::kPressed);
    plain.OnTouch(tell);
    Button& dim = PutButton(card, {223, 228}, "Not bright", "g_button_green.png");
    dim.SetBright(false);
    dim.OnTouch(tell);
    Button& disabled = PutButton(card, {363, 228}, "Disabled", "g_button_blue.png");
    disabled.SetEnabled(false);
    disabled.OnTouch(tell);

    const std::pair<const char*, Widget*> others[] = {
        {"image", &card.Put<ImageView>(At(83, 132), "g_icon_5.png")},
        {"menu item", &card.Put<MenuItem>(At(223, 132), "g_icon_6.png", "g_icon_7.png")},
        {"text", &card.Put<Text>(At(363, 132), "Touch me", Outlined(22))},
    };
    for (const auto& [name, widget] : others) {
        // The name is what the shared handler writes in front of the phase.
        widget->SetName(name);
        widget->OnTouch(tell);
        PutCaption(card, {widget->Position().x, 76}, name);
    }
}

void PutClones(Node& card) {
    // Never joins the page: it serves only to be copied, and goes when the last reference to it
    // does.
    const auto pattern = create<ImageView>("g_portrait_1.png");
    pattern->Put<ImageView>(At(pattern->Middle()), "g_rim_5.png");
    pattern->Put<ImageView>(At(40, 2).Scale(0.8f), "g_star.png");
    // The name lets each clone find its own copy of the dot.
    pattern->Put<ImageView>(At(76, 76), "g_dot.png").SetName("news");
    for (int i = 0; i < 4; ++i) {
        ImageView& clone = *card.Add(pattern->Clone<ImageView>(), At(67 + i * 104, 84));
        clone.SetFrame(Numbered("g_portrait_", i, 4));
        // The search runs once, when the handler is made, and finds the dot inside this clone. The
        // result is used without a check, so the pattern must keep a child of that name.
        clone.OnTap([news = clone.Find("news")] { news->SetVisible(!news->IsVisible()); });
    }
}

void PutForm(Node& page) {
    Widget* form = page.Add(LoadLayout("res/gallery/recruit.ExportJson"), At(454, 0));
    if (!form) return;
    auto* name = form->Find<EditBox>("name");
    auto* wage = form->Find<EditBox>("wage");
    auto* offer = form->Find<Slider>("offer");
    auto* loyalty = form->Find<LoadingBar>("loyalty");
    auto* answer = form->Find<Text>("answer");
    auto* recruit = form->Find<Button>("Recruit");
    // If one of the widgets is missing from the layout, the form stays on the page but none of its
    // handlers is set.
    if (!name || !wage || !offer || !loyalty || !answer || !recruit) return;

    const auto pay = [=](float percent) {
        offer->SetPercent(percent);
        loyalty->SetPercent(percent);
        // Reads the value back from the slider instead of using the argument, so that the box
        // agrees with the slider. It shows whole numbers: 49.6 becomes "50".
        wage->SetText(std::to_string(std::lround(offer->Percent())));
    };
    offer->OnChange(pay);
    // Text that doesn't start with a number counts as 0, and "42x" as 42.
    wage->editBoxEditingDidEnd = [=] { pay(std::strtof(wage->GetText().c_str(), nullptr)); };
    recruit->OnTap([=] {
        const std::string who = name->GetText().empty() ? "A stranger" : name->GetText();
        // The question hangs on the scene and not on this form, so its handler keeps the name as
        // it was when asked, and a counted reference to the text it will change.
        Ask(who + " asks for " + wage->GetText() + " gold a day. Agreed?",
            [who, shown = Ref<Text>(answer)] { shown->SetText(who + " has joined."); });
    });
}

}  // namespace

void BuildWidgets(Node& page) {
    PutButtons(PutCard(page, {0, 196, 446, 304}, "Things to press"));
    PutClones(PutCard(page, {0, 0, 446, 188}, "Clones of one widget"));
    PutForm(page);
}

}  // namespace gallery
