/*
 * Makes texts in code, restyles them, and carries the look of a layout's texts over to them. The
 * setters take the present style, change one part of it and set it again as a whole, so the rest
 * of the look stays. The free functions for plain texts and input fields start from the present
 * style in the same way.
 */
#include "client/ui/kit/ui_text.h"

#include "client/ui/framework/rich_label.h"
#include "common/data/language.h"
#include "engine/widgets/edit_box.h"

using namespace engine;

CGameUiText::CGameUiText(std::string text, TextStyle style) : Text(std::move(text), std::move(style)) {
}

Ref<CGameUiText> CGameUiText::create(std::string text, std::string font, float fontSize, Size dimensions, Align across,
                                     VerticalAlign down) {
    TextStyle style = TextStyle(fontSize).Aligned(across, down);
    style.font = std::move(font);
    if (dimensions.width > 0) style.area = dimensions;
    // The qualifier is needed, since this class's own create hides the engine's.
    return engine::create<CGameUiText>(std::move(text), std::move(style));
}

void CGameUiText::setDimensions(float width, float height) {
    if (width > 0) SetStyle(Style().Wrapped(width, height));
}

void CGameUiText::enableOutline(Color color, float width) {
    SetStyle(Style().Outlined(color, width));
}

void CGameUiText::setHorizontalAlignment(Align across) {
    // Aligned takes both directions at once, so the other one is passed on as it is.
    SetStyle(Style().Aligned(across, Style().verticalAlign));
}

void CGameUiText::setVerticalAlignment(VerticalAlign down) {
    SetStyle(Style().Aligned(Style().align, down));
}

Ref<Widget> CGameUiText::cloneSelf() const {
    // The copy starts from the first text and then receives the present one, so it keeps both.
    const Ref<CGameUiText> copy = engine::create<CGameUiText>(FirstText(), Style());
    copy->SetText(GetText());
    return copy;
}

void TextCopy(CGameUiText& text, const Text& sample) {
    // Only alignment, size and colour come from the sample. The font and the outline remain the
    // text's own.
    TextStyle style = text.Style().Aligned(sample.Style().align, sample.Style().verticalAlign);
    style.size = sample.Style().size;
    style.color = sample.Style().color;
    text.SetStyle(std::move(style));
    text.Place(sample.GetPlacement());
}

void TextCopy(CGameRichLabel& label, const Text& sample) {
    label.setFontSize(sample.Style().size);
    label.setColor(sample.GetColor());
    label.Place(sample.GetPlacement());
}

void InviteTyping(EditBox& field, Color color) {
    field.SetPlaceholder(LanStringFind("TEXT_FIELD_PLACE_HOLDER"), TextStyle(field.Style().size, color));
}

void FitText(Text& text, Size room) {
    constexpr float kSmallest = 12;
    // Measures with the wrapping already in place, since a smaller size also changes where lines
    // break. The size drops by 1 at a time and no further once it is 12 or less, so a very long
    // text can still be higher than the room.
    TextStyle style = text.Style().Wrapped(room.width);
    while (style.size > kSmallest && MeasureText(text.GetText(), style).height > room.height) --style.size;
    text.SetStyle(std::move(style));
}
