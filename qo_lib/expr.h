#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace qo_lib {

class QoExpr;
struct ExprTerm;

// A value in a formula: a number in three views, or a text. The int view of a float is truncated and stays within the
// range of an int.
class ExprValue {
public:
    enum Type { kBool = 1, kInteger, kFloat, kString };

    Type GetType() const { return m_type; }
    int GetInteger() const { return m_integer; }
    bool GetBool() const { return m_bool; }
    float GetFloat() const { return m_float; }
    const char* GetString() const { return m_type == kString && m_text ? m_text->c_str() : ""; }

    void SetInteger(int value) { SetNumber(kInteger, value, value != 0, static_cast<float>(value)); }
    void SetBool(bool value) { SetNumber(kBool, value, value, value); }
    void SetFloat(float value);
    void SetString(const char* text);  // the number views keep their values
    void Clean() { m_text.reset(); }   // frees the text

private:
    void SetNumber(Type type, int integer, bool truth, float real) {
        m_type = type;
        m_bool = truth;
        m_integer = integer;
        m_float = real;
    }

    Type m_type = kInteger;
    bool m_bool = false;
    int m_integer = 0;
    float m_float = 0;
    std::shared_ptr<const std::string> m_text;  // shared, so that copying allocates nothing
};

// A function that formulas call by its name. Usually it is a static object, which outlives the managers that
// use it.
//
// It checks the number and types of its arguments itself, and gets ten at most. It may evaluate other formulas,
// even "expr", the one that is calling it. Returning false makes the whole evaluation fail.
class QoExprFunc {
public:
    explicit QoExprFunc(const char* name, int retType = 0, int number = 0)
        : m_name(name), m_retType(retType), m_number(number) {}
    virtual ~QoExprFunc() = default;

    // The result is the int 0 until the function sets it.
    virtual bool OnCall(const QoExpr& expr, int count, const ExprValue* arguments, ExprValue& result) = 0;
    // Used by QoExprManager::GetString: writes a text into the buffer, which holds "size" zeros.
    virtual bool OnGetStr(char* buffer, int size, const QoExpr& expr, int count, const ExprValue* arguments);

    const std::string& GetName() const { return m_name; }
    int RetType() const { return m_retType; }
    int GetNumber() const { return m_number; }

private:
    const std::string m_name;
    const int m_retType;
    const int m_number;
};

// One parsed formula: a chain of terms that is evaluated from left to right.
class QoExpr {
public:
    const char* GetText() const { return m_text.c_str(); }

private:
    friend class QoExprManager;

    std::string m_text;
    std::vector<ExprTerm> m_chain;
    ExprValue m_result;
};

// Parses formulas, owns them and evaluates them.
//
// An expression exists until DestroyExpr or the manager's end. A function may destroy any expression, even
// the one that is calling it; its memory is freed with the next evaluation. Destroying one twice is refused, but
// a new expression may have the same address by then, so forget the pointer. Failed operations leave
// their reason in GetError. For the main thread only.
class QoExprManager {
public:
    using ExprValue = qo_lib::ExprValue;

    QoExprManager();
    QoExprManager(const QoExprManager&) = delete;
    QoExprManager& operator=(const QoExprManager&) = delete;
    virtual ~QoExprManager();

    bool AddFunc(QoExprFunc* function);  // borrowed
    QoExprFunc* FindFunc(std::string_view name) const;

    QoExpr* Analyse(const char* text);
    void DestroyExpr(QoExpr* expr);

    // The result is valid until this expression is evaluated again. Null when the evaluation failed.
    const ExprValue* Execute(QoExpr* expr);
    // The text that the formula's function gives for display, through OnGetStr. It is always terminated.
    bool GetString(QoExpr* expr, char* buffer, int size);

    const char* GetError() const { return m_error.c_str(); }

private:
    struct TextBuffer;

    bool Evaluate(QoExpr& expr, const TextBuffer* output);
    bool RunChain(const QoExpr& expr, const std::vector<ExprTerm>& chain, const TextBuffer* output, ExprValue& value);
    bool JoinTerm(const QoExpr& expr, const ExprTerm& term, ExprValue& value);
    bool RunTerm(const QoExpr& expr, const ExprTerm& term, const TextBuffer* output, ExprValue& value);
    bool Call(const QoExpr& expr, const ExprTerm& term, const TextBuffer* output, ExprValue& value);

    std::map<std::string, QoExprFunc*, std::less<>> m_functions;
    std::map<const QoExpr*, std::unique_ptr<QoExpr>> m_exprs;
    std::vector<std::unique_ptr<QoExpr>> m_destroyed;  // while formulas were running
    int m_depth = 0;                                   // nested calls
    std::unique_ptr<ExprValue[]> m_arguments;          // their arguments, by depth
    std::string m_error;
};

}  // namespace qo_lib
