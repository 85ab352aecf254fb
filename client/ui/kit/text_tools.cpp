/*
 * Formats numbers and labels, puts the values of formulas into texts, and lays texts out in a row.
 * Expr_ReplaceStr passes what stands between two "$" to Evaluate, which runs it and lets Printed
 * turn the result into text; when either has no value, the formula stays. Both makers of text rows
 * share SideBySide, and the other functions are independent of each other.
 */
#include "client/ui/kit/text_tools.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "common/data/language.h"
#include "common/expr/game_expression.h"
#include "qo_lib/log.h"

using namespace engine;

namespace {

std::optional<std::string> Printed(const qo_lib::ExprValue& value) {
    switch (value.GetType()) {
        case qo_lib::ExprValue::kInteger:
            return FormatText("%'d", value.GetInteger());
        case qo_lib::ExprValue::kFloat: {
            // Looks at the hundredths: 2.5 leaves 50 and prints as "2.50", while 3.005 leaves
            // about 0.5 and prints as "3".
            const bool isWhole = std::fmod(std::abs(value.GetFloat()) * 100, 100.f) < 1;
            return isWhole ? FormatText("%'d", std::lround(value.GetFloat())) : FormatText("%.2f", value.GetFloat());
        }
        case qo_lib::ExprValue::kString:
            return value.GetString();
        default:
            return std::nullopt;
    }
}

std::optional<std::string> Evaluate(const std::string& formula, const SExprContent& context) {
    qo_lib::QoExpr* expr = GameExpr()->AnalyseExpr(formula.c_str());
    if (!expr) return std::nullopt;
    const qo_lib::ExprValue* value = GameExpr()->ExecuteExpr(expr, context);
    // The value is copied into a string before the expression is destroyed, so nothing refers to
    // it afterwards.
    const std::optional<std::string> printed = value ? Printed(*value) : std::nullopt;
    GameExpr()->DestroyExpr(expr);
    return printed;
}

Ref<Node> SideBySide(const std::vector<Ref<Text>>& texts, float gap) {
    const Ref<Node> row = create<Node>();
    Size size;
    for (const Ref<Text>& text : texts) {
        if (!text) continue;
        // Counting children rather than entries keeps a leading null from adding a gap. Texts 40
        // and 30 wide with a gap of 2 put the second at 42 and make the row 72 wide.
        if (row->ChildCount() > 0) size.width += gap;
        row->Add(text, At(size.width, 0).Anchor(kBottomLeft));
        size = {size.width + text->Width(), std::max(size.height, text->Height())};
    }
    row->SetSize(size);
    row->SetAnchor(kMiddle);
    return row;
}

}  // namespace

std::string numToThreeString(uint64_t number) {
    std::string text = std::to_string(number);
    // Works from the end, so a comma never shifts the places still to come: "1234567" becomes
    // "1234,567", then "1,234,567".
    for (size_t digits = text.size(); digits > 3; digits -= 3) text.insert(digits - 3, ",");
    return text;
}

std::string LevelText(int level) {
    return FormatText(LanStringFind("LEVEL_SHORT"), level);
}

std::string Labelled(const std::string& label, const std::string& value) {
    return FormatText(LanStringFind("LABELLED"), label, value);
}

Color CountColor(int64_t owned, int64_t needed) {
    return owned < needed ? Color{255, 110, 90} : Color{120, 255, 120};
}

std::string GetPointNum(int count) {
    // A negative count would turn into a huge size, so it is raised to 0.
    return std::string(std::max(count, 0), '.');
}

bool displayPoint(float value) {
    return std::ceil(value) > value;
}

std::string myWrap(std::string_view text, size_t length) {
    // With length 0 the loop below would never advance.
    if (length == 0) return std::string(text);
    std::string wrapped;
    for (size_t start = 0; start <= text.size(); start += length) wrapped.append(text.substr(start, length)) += '\n';
    return wrapped;
}

std::string keyOfDownloadedVersion(const std::string& address) {
    return address.empty() ? "" : "current-version-code" + std::to_string(std::hash<std::string>()(address));
}

void Expr_ReplaceStr(std::string& text, const SExprContent& context) {
    // An even count gives every opening "$" a closing one, on which the search below relies.
    if (std::count(text.begin(), text.end(), '$') % 2 != 0) {
        qo_lib::qoLog().Error("[Expr_ReplaceStr] the string is not valid (str=%s)", text.c_str());
        return;
    }
    for (size_t open = text.find('$'); open != std::string::npos;) {
        // The length includes both signs: for "$a+1$" it is 5, and the formula is the 3 characters
        // between them.
        const size_t length = text.find('$', open + 1) + 1 - open;
        const std::optional<std::string> value = Evaluate(text.substr(open + 1, length - 2), context);
        if (value) text.replace(open, length, *value);
        // Goes on behind the inserted value or the unchanged formula, so a "$" within a value is
        // never taken for an opening one.
        open = text.find('$', open + (value ? value->size() : length));
    }
}

Ref<Node> CreateMutilNode(const std::vector<Ref<Text>>& texts) {
    // A list of nulls only still gives a node, without children or size.
    return texts.empty() ? nullptr : SideBySide(texts, 0);
}

Ref<Node> CreateSecLabel(const Ref<Text>& first, const Ref<Text>& second) {
    return first ? SideBySide({first, second}, 2) : nullptr;
}

void CopyNode(const Node& from, Node& to) {
    to.Place(from.GetPlacement());
}

void setNodeOpacity(Node& node, uint8_t opacity) {
    for (const Ref<Node>& child : node.Children()) setNodeOpacity(*child, opacity);
    node.SetOpacity(opacity);
}
