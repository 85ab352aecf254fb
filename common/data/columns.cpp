#include "common/data/columns.h"

#include "common/expr/game_expression.h"
#include "qo_lib/csv_place.h"
#include "qo_lib/util.h"

using qo_lib::QoCsvValue;

namespace {

template <class Item>
void AppendItems(const QoCsvValue& cell, std::vector<Item>& list) {
    for (Item& item : SplitList<Item>(cell.Str())) list.push_back(std::move(item));
}

// Only a text with characters that no number has is checked item by item.
void CheckNumbers(const std::string& text, const char* separators) {
    const size_t odd = text.find_first_not_of(std::string("-.0123456789").append(separators));
    if (odd == std::string::npos) return;
    std::vector<std::string> items;
    qo_lib::SplitString(text, items, separators, true);
    for (const std::string& item : items) {
        char* end = nullptr;
        std::strtod(item.c_str(), &end);
        qo_lib::CheckNumberEnd(item.c_str(), end);
    }
}

}  // namespace

template <class Item>
std::vector<Item> SplitList(const std::string& text, const char* separators) {
    std::vector<Item> items;
    qo_lib::SplitString(text, items, separators, true);
    if constexpr (std::is_arithmetic_v<Item>) CheckNumbers(text, separators);
    return items;
}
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
