/*
 * Implements the conversions between the views of a value and the operators that join two values.
 * CombineExprValues chooses the arithmetic by the types of both sides: floats if one is a float,
 * texts if both are texts, and otherwise integers, where a bool counts as 0 or 1. Division stands
 * apart and gives a float. The result replaces the left value together with its type, so "1+2=3"
 * adds first and ends as the bool true.
 */
#include <climits>
#include <cmath>
#include <cstring>

#include "qo_lib/expr_term.h"

namespace qo_lib {
namespace {

constexpr float kTolerance = 1e-5f;

bool IsNearZero(float value) {
    return value > -kTolerance && value < kTolerance;
}

// Converting a float outside the range of int is undefined, so the limits are tested first: 3e9
// becomes 2147483647. The limit is 2 to the power of 31, because a float can't hold 2147483647
// exactly.
int Saturate(float value) {
    constexpr float kLimit = 2147483648.0f;
    if (std::isnan(value)) return 0;
    if (value >= kLimit) return INT_MAX;
    return value <= -kLimit ? INT_MIN : static_cast<int>(value);
}

// Sums, differences and products are computed as unsigned, because the overflow of an int is
// undefined. So 2147483647+1 gives -2147483648.
int Wrap(unsigned value) {
    return static_cast<int>(value);
}

// A template, so that integers are compared as such. As floats, 16777217 and 16777216 would be
// equal.
template <class Number>
void CompareOrder(ExprOperator link, ExprValue& left, Number l, Number r) {
    switch (link) {
        case ExprOperator::kGreater:
            return left.SetBool(l > r);
        case ExprOperator::kGreaterEqual:
            return left.SetBool(l >= r);
        case ExprOperator::kLess:
            return left.SetBool(l < r);
        case ExprOperator::kLessEqual:
            return left.SetBool(l <= r);
        default:
            return;
    }
}

void CombineFloats(ExprOperator link, ExprValue& left, float l, float r) {
    switch (link) {
        case ExprOperator::kAdd:
            return left.SetFloat(l + r);
        case ExprOperator::kSubtract:
            return left.SetFloat(l - r);
        case ExprOperator::kMultiply:
            return left.SetFloat(l * r);
        case ExprOperator::kEqual:
            return left.SetBool(IsNearZero(l - r));
        case ExprOperator::kNotEqual:
            return left.SetBool(l - r < -kTolerance || l - r > kTolerance);
        default:
            return CompareOrder(link, left, l, r);
    }
}

void CombineIntegers(ExprOperator link, ExprValue& left, int l, int r) {
    const unsigned ul = static_cast<unsigned>(l);
    const unsigned ur = static_cast<unsigned>(r);
    switch (link) {
        case ExprOperator::kAdd:
            return left.SetInteger(Wrap(ul + ur));
        case ExprOperator::kSubtract:
            return left.SetInteger(Wrap(ul - ur));
        case ExprOperator::kMultiply:
            return left.SetInteger(Wrap(ul * ur));
        case ExprOperator::kEqual:
            return left.SetBool(l == r);
        case ExprOperator::kNotEqual:
            return left.SetBool(l != r);
        default:
            return CompareOrder(link, left, l, r);
    }
}

// Not inlined, so that joining numbers doesn't save registers for the strings that are built here.
[[gnu::noinline]] void CombineTexts(ExprOperator link, ExprValue& left, const char* l, const char* r) {
    switch (link) {
        case ExprOperator::kAdd:
            return left.SetString((std::string(l) + r).c_str());
        case ExprOperator::kEqual:
            return left.SetBool(std::strcmp(l, r) == 0);
        case ExprOperator::kNotEqual:
            return left.SetBool(std::strcmp(l, r) != 0);
        default:
            return;
    }
}

}  // namespace

void ExprValue::SetFloat(float value) {
    // The truth uses the tolerance and the integer is cut off, so 0.5 is true with the int 0,
    // while 0.000001 is false.
    SetNumber(kFloat, Saturate(value), !IsNearZero(value), value);
}

void ExprValue::SetString(const char* text) {
    // Copies of the value share the old text, so it is replaced and not changed in place.
    m_text = std::make_shared<std::string>(text ? text : "");
    m_type = kString;
}

// A text beside a number counts as 0. Where an operation has no meaning for texts, the left value stays.
bool CombineExprValues(ExprOperator link, ExprValue& left, const ExprValue& right) {
    const int texts = (left.GetType() == ExprValue::kString) + (right.GetType() == ExprValue::kString);
    if (link == ExprOperator::kDivide) {
        if (texts > 0) return true;
        // A divisor within the tolerance fails too, not just 0.
        if (IsNearZero(right.GetFloat())) return false;
        left.SetFloat(left.GetFloat() / right.GetFloat());
    } else if (left.GetType() == ExprValue::kFloat || right.GetType() == ExprValue::kFloat) {
        CombineFloats(link, left, left.GetFloat(), right.GetFloat());
    } else if (texts == 2) {
        CombineTexts(link, left, left.GetString(), right.GetString());
    } else if (texts == 0 || (link != ExprOperator::kSubtract && link != ExprOperator::kMultiply)) {
        // Beside an integer, a text still takes part in sums and comparisons: "a"+5 gives 5.
        // Subtraction and multiplication leave the left value, so 5*"a" stays 5, whereas 5.0*"a"
        // is joined as floats and gives 0.
        CombineIntegers(link, left, left.GetInteger(), right.GetInteger());
    }
    return true;
}

bool NegateExprValue(ExprValue& value) {
    switch (value.GetType()) {
        case ExprValue::kInteger:
            value.SetInteger(Wrap(0u - static_cast<unsigned>(value.GetInteger())));
            return true;
        case ExprValue::kFloat:
            value.SetFloat(-value.GetFloat());
            return true;
        // Bools and texts can't be negated, so "-(1=1)" makes the evaluation fail.
        default:
            return false;
    }
}

}  // namespace qo_lib
