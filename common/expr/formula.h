#pragma once

#include <cstdint>
#include <type_traits>

#include "common/expr/game_expression.h"

// One call of a formula function: the creatures that it affects, its arguments and the place for its result.
class CFormulaCall {
public:
    CFormulaCall(const SExprContent& context, bool reversed, int argumentCount, const qo_lib::ExprValue* arguments,
                 qo_lib::ExprValue& result)
        : content(context), reverse(reversed), count(argumentCount), m_arguments(arguments), m_result(result) {}

    int32_t Int(int index, int32_t absent = 0) const {
        return index < count ? m_arguments[index].GetInteger() : absent;
    }
    float Float(int index, float absent = 0) const { return index < count ? m_arguments[index].GetFloat() : absent; }
    bool Bool(int index) const { return index < count && m_arguments[index].GetBool(); }
    const char* Text(int index) const { return index < count ? m_arguments[index].GetString() : ""; }
    // what a lasting effect adds: the argument, or its negative when it runs in reverse
    int32_t Change(int index) const;

    // Always true, so that a query can end with it.
    template <class Value>
    bool Answer(Value value) const;

    const SExprContent& content;  // all slots are empty when no evaluation has a context
    const bool reverse;
    const int count;

private:
    const qo_lib::ExprValue* const m_arguments;
    qo_lib::ExprValue& m_result;
};

// A function for formulas: one line in the static table of its family, which registers itself.
//
//     {"AddHp", "amount [mode]", OnTarget<AddHp>},
//
// A call fails when it has fewer arguments than stand before the "[", and when the function returns false.
class CFormula : public qo_lib::QoExprFunc {
public:
    using Function = bool (*)(const CFormulaCall& call);

    CFormula(const char* name, const char* arguments, Function function);
    CFormula(const CFormula&) = delete;
    CFormula& operator=(const CFormula&) = delete;

    bool OnCall(const qo_lib::QoExpr& expr, int count, const qo_lib::ExprValue* arguments,
                qo_lib::ExprValue& result) override;

private:
    const int m_leastArguments;
    const Function m_function;
};

template <class Subject>
bool CallOn(CGameCreature* slot, bool (*function)(Subject&, const CFormulaCall&), const CFormulaCall& call) {
    Subject* subject = ObjectCast<std::remove_const_t<Subject>>(slot);
    return subject && function(*subject, call);
}

// These pass the creature of one slot to a function. They fail when it isn't of the type of the function's first
// parameter: any creature, a hero or monster (CGameNpc), or the player (CGameUser).
template <auto kFunction>
bool OnTarget(const CFormulaCall& call) {
    return CallOn(call.content.target, kFunction, call);
}
template <auto kFunction>
bool OnSelf(const CFormulaCall& call) {
    return CallOn(call.content.self, kFunction, call);
}

template <class Value>
bool CFormulaCall::Answer(Value value) const {
    if constexpr (std::is_same_v<Value, bool>) {
        m_result.SetBool(value);
    } else if constexpr (std::is_integral_v<Value>) {
        m_result.SetInteger(static_cast<int32_t>(value));
    } else if constexpr (std::is_floating_point_v<Value>) {
        m_result.SetFloat(value);
    } else {
        m_result.SetString(value);
    }
    return true;
}
