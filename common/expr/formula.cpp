#include "common/expr/formula.h"

#include <string_view>

#include "common/model/arithmetic.h"

namespace {

int CountRequired(std::string_view arguments) {
    int words = 0;
    char previous = ' ';
    for (const char letter : arguments.substr(0, arguments.find('['))) {
        if (previous == ' ' && letter != ' ') ++words;
        previous = letter;
    }
    return words;
}

}  // namespace

int32_t CFormulaCall::Change(int index) const {
    return reverse ? WrapSub(0, Int(index)) : Int(index);
}

CFormula::CFormula(const char* name, const char* arguments, Function function)
    : QoExprFunc(name), m_leastArguments(CountRequired(arguments)), m_function(function) {
    g_listStaticExprFunc().push_back(this);
}

bool CFormula::OnCall(const qo_lib::QoExpr&, int count, const qo_lib::ExprValue* arguments, qo_lib::ExprValue& result) {
    static const SExprContent kNoContent;
    if (count < m_leastArguments) return false;
    const CGameExpression& evaluator = *GameExpr();
    const SExprContent* content = evaluator.GetContent();
    return m_function({content ? *content : kNoContent, evaluator.IsReverse(), count, arguments, result});
}
