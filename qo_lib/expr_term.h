#pragma once

#include <vector>

#include "qo_lib/expr.h"

// The inside of a parsed formula, only for its parser and its evaluation.
namespace qo_lib {

enum class ExprOperator {
    kNone,
    kAdd,
    kSubtract,
    kMultiply,
    kDivide,
    kEqual,
    kNotEqual,
    kGreater,
    kGreaterEqual,
    kLess,
    kLessEqual,
};

// A constant or a call. A formula is a chain of terms, and so is each argument of a call.
struct ExprTerm {
    ExprOperator link = ExprOperator::kNone;  // joins the term to the one before it
    bool negated = false;
    QoExprFunc* function = nullptr;  // null for a constant
    ExprValue constant;
    std::vector<std::vector<ExprTerm>> arguments;
};

bool ParseExpr(const char* text, const QoExprManager& functions, std::vector<ExprTerm>& chain);

// Both change the value in place. False when the operation makes the evaluation fail.
bool CombineExprValues(ExprOperator link, ExprValue& left, const ExprValue& right);
bool NegateExprValue(ExprValue& value);

}  // namespace qo_lib
