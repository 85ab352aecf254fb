#pragma once

#include <functional>
#include <limits>
#include <string>
#include <type_traits>
#include <vector>

#include "qo_lib/csv.h"
#include "qo_lib/csv_place.h"

namespace qo_lib {
class QoExpr;
}

// Whether a column of this type keeps the number. An unsigned one takes those below 0, as -1 may stand for the largest.
template <class Number>
constexpr bool HoldsNumber(int number) {
    if constexpr (std::is_enum_v<Number>) {
        return HoldsNumber<std::underlying_type_t<Number>>(number);
    } else if constexpr (std::is_same_v<Number, bool> || sizeof(Number) >= sizeof(int)) {
        return true;
    } else {
        using Limits = std::numeric_limits<Number>;
        return number <= Limits::max() && (number >= Limits::min() || std::is_unsigned_v<Number>);
    }
}

// A number that has just been read from a cell or its list. The log tells when the column is too small for it.
template <class Number>
Number Shorten(int number) {
    if (!HoldsNumber<Number>(number)) qo_lib::CheckNumber(std::to_string(number).c_str(), "", false);
    return static_cast<Number>(number);
}

// How a cell becomes a member. Lists are separated by ";". Empty items are skipped, and the others are appended.
template <class Number, class = std::enable_if_t<std::is_arithmetic_v<Number> || std::is_enum_v<Number>>>
void ReadCell(const qo_lib::QoCsvValue& cell, Number& number) {
    if constexpr (std::is_floating_point_v<Number>) {
        number = static_cast<Number>(cell.Double());
    } else if constexpr (std::is_same_v<Number, uint32_t>) {
        number = cell.Dword();
    } else {
        number = Shorten<Number>(cell.Int());
    }
}
void ReadCell(const qo_lib::QoCsvValue& cell, std::string& text);
void ReadCell(const qo_lib::QoCsvValue& cell, std::vector<int>& list);
void ReadCell(const qo_lib::QoCsvValue& cell, std::vector<float>& list);
void ReadCell(const qo_lib::QoCsvValue& cell, std::vector<std::string>& list);
void ReadCell(const qo_lib::QoCsvValue& cell, qo_lib::QoExpr*& formula);  // GameExpr() owns it; null for no text
void ReadCell(const qo_lib::QoCsvValue& cell, std::vector<qo_lib::QoExpr*>& formulas);

// The items of a text, without the empty ones.
template <class Item>
std::vector<Item> SplitList(const std::string& text, const char* separators = ";");

// A line of a table's list of columns: the column's name, and the member that takes it or a function that reads it.
//     const Column<SGoldHand> kColumns[] = {
//         {"ID",      &SGoldHand::use},
//         {"minutes", [](const QoCsvValue& cell, SGoldHand& row) { row.seconds = cell.Int() * 60; }},
template <class Row>
struct Column {
    using Reader = std::function<void(const qo_lib::QoCsvValue&, Row&)>;

    template <class Member>
    Column(const char* title, Member Row::*member)
        : name(title), read([member](const qo_lib::QoCsvValue& cell, Row& row) { ReadCell(cell, row.*member); }) {}
    Column(const char* title, Reader reader) : name(title), read(std::move(reader)) {}

    const char* name;
    Reader read;
};

template <class Columns, class Row>
void ReadColumns(const qo_lib::QoCsvLine& line, const Columns& columns, Row& row) {
    for (const Column<Row>& column : columns) column.read(line[column.name], row);
}
