/*
 * Converts the text of CSV cells into strings, lists and formulas for the ReadCell overloads that
 * aren't templates. List cells go through AppendItems to SplitList, which splits the text and, for
 * numbers, walks over it a second time to check each item. Formula cells are handed to GameExpr().
 */
#include "common/data/columns.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "common/expr/game_expression.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/util.h"

using qo_lib::QoCsvValue;

namespace {

template <class Item>
void AppendItems(const QoCsvValue& cell, std::vector<Item>& list) {
    for (Item& item : SplitList<Item>(cell.Str())) list.push_back(std::move(item));
}

// Splitting has read them in the same way: a whole number ends at a decimal point.
template <class Number>
void CheckNumbers(const std::string& text, const char* separators) {
    // Skips any run of separators first and stops at the terminating null, so "12;;7" yields two
    // items and a trailing ";" none.
    for (const char* item = text.c_str(); *(item += std::strspn(item, separators));) {
        const char* const itemEnd = item + std::strcspn(item, separators);
        char* end = nullptr;
        bool fits = true;
        if constexpr (std::is_integral_v<Number>) {
            // Reads with more bits than the target has and compares after the conversion:
            // 3000000000 doesn't survive the cast to a 32-bit int.
            const long long number = std::strtoll(item, &end, 10);
            fits = number == static_cast<Number>(number);
        } else {
            std::strtod(item, &end);
        }
        // For "12x" the parse ends at offset 2 of 3, so the item is passed on with "x" as its
        // unread rest. The minimum keeps that offset inside the copy.
        if (end != itemEnd || !fits) {
            const std::string alone(item, itemEnd);
            qo_lib::CheckNumber(alone.c_str(), &alone[static_cast<size_t>(std::min<const char*>(end, itemEnd) - item)],
                                fits);
        }
        item = itemEnd;
    }
}

}  // namespace

template <class Item>
std::vector<Item> SplitList(const std::string& text, const char* separators) {
    std::vector<Item> items;
    qo_lib::SplitString(text, items, separators, true);
    if constexpr (std::is_arithmetic_v<Item>) CheckNumbers<Item>(text, separators);
    return items;
}
// The template's body is visible only here, so another item type needs its own line or its callers
// won't link.
template std::vector<int> SplitList(const std::string&, const char*);
template std::vector<float> SplitList(const std::string&, const char*);
template std::vector<std::string> SplitList(const std::string&, const char*);

void ReadCell(const QoCsvValue& cell, std::string& text) {
    text = cell.Str();
}

void ReadCell(const QoCsvValue& cell, std::vector<int>& list) {
    AppendItems(cell, list);
}

void ReadCell(const QoCsvValue& cell, std::vector<float>& list) {
    AppendItems(cell, list);
}

void ReadCell(const QoCsvValue& cell, std::vector<std::string>& list) {
    AppendItems(cell, list);
}

void ReadCell(const QoCsvValue& cell, qo_lib::QoExpr*& formula) {
    formula = GameExpr()->AnalyseExpr(cell.Str());
}

void ReadCell(const QoCsvValue& cell, std::vector<qo_lib::QoExpr*>& formulas) {
    GameExpr()->AnalyseExprList(cell.Str(), formulas);
}
