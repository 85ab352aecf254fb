/*
 * Replaces the formulas in a text by their results. Fill finds the braces and gives each formula
 * to a Reader, which calculates while it reads, without building a tree. Values are texts
 * throughout and become numbers only where an operator or function needs them. A fault does not
 * stop the Reader: the context keeps the first one, and Fill looks at it after each formula.
 * Definitions collects the SVG elements that the functions create on the way.
 */
#include "tools/draw_assets/formula.h"

#include <cmath>

#include "tools/draw_assets/functions.h"

namespace art {
namespace {

struct Operator {
    std::string_view sign;
    int strength;
    double (*apply)(double, double);  // null: compares texts
};

// A longer sign must come before a shorter one that it starts with: if "<" came first, it would
// match "<=" and leave the "=" behind.
const Operator kOperators[] = {
    {"==", 1, nullptr},
    {"!=", 1, nullptr},
    {"<=", 1, [](double a, double b) -> double { return a <= b; }},
    {">=", 1, [](double a, double b) -> double { return a >= b; }},
    {"<", 1, [](double a, double b) -> double { return a < b; }},
    {">", 1, [](double a, double b) -> double { return a > b; }},
    {"+", 2, [](double a, double b) { return a + b; }},
    {"-", 2, [](double a, double b) { return a - b; }},
    {"*", 3, [](double a, double b) { return a * b; }},
    {"/", 3, [](double a, double b) { return a / b; }},
    {"%", 3, [](double a, double b) { return std::fmod(a, b); }},
};

// Works a formula out while reading it. The first fault stays in the context and makes the result worthless.
class Reader {
public:
    // The text is only viewed, so it must outlive the reader.
    Reader(std::string_view text, Context& context) : m_rest(text), m_context(context) {}

    std::string Whole() {
        std::string value = Chain(1);
        SkipSpaces();
        if (!m_rest.empty()) m_context.Fault("unexpected \"" + std::string(m_rest) + "\"");
        return value;
    }

private:
    // Reads terms joined by operators of at least this strength.
    std::string Chain(int strength) {
        std::string left = Term();
        while (const Operator* op = TakeOperator(strength)) {
            // The right side takes only stronger operators, so equal ones group from the left: 8 -
            // 3 - 2 is 5 - 2 = 3. In 2 + 3 * 4 the right side takes the "*" and returns 12.
            const std::string right = Chain(op->strength + 1);
            left = op->apply ? m_context.Result(op->apply(m_context.Number(left), m_context.Number(right)))
                             : ToText((left == right) == (op->sign == "=="));
        }
        return left;
    }

    std::string Term() {
        // The sign applies to the next term alone, before any operator.
        if (Take("-")) return ToText(-m_context.Number(Term()));
        if (Take("(")) return Closed(Chain(1), ")");
        // Quoted text is kept as it is, spaces included.
        if (Take("'")) return Closed(TakeWhile([](unsigned char c) { return c != '\''; }), "'");
        const std::string word =
            TakeWhile([](unsigned char c) { return std::isalnum(c) || c == '_' || c == '.' || c == '#'; });
        if (word.empty()) return m_context.Fault("a value is missing");
        // Whether this is a proper colour is checked where a function uses it.
        if (word[0] == '#') return word;
        // The way through a number gives 1.0 and 1 the same text, which == and != depend on.
        if (const auto number = ToNumber(word)) return ToText(*number);
        if (Take("(")) {
            Arguments arguments;
            do {
                // A call without arguments fails here, since a value must follow the bracket.
                arguments.push_back(Chain(1));
            } while (Take(","));
            return Closed(Call(word, arguments, m_context), ")");
        }
        const Scope& scope = m_context.scope;
        // Values hide palette colours of the same name. A colour is returned by its name and
        // looked up when a function needs it.
        if (const auto found = scope.values.find(word); found != scope.values.end()) return found->second;
        return scope.palette->count(word) ? word : m_context.Fault("unknown name \"" + word + "\"");
    }

    std::string Closed(const std::string& value, const std::string& sign) {
        return Take(sign) ? value : m_context.Fault(sign + " is missing");
    }

    const Operator* TakeOperator(int strength) {
        for (const Operator& op : kOperators) {
            if (op.strength >= strength && Take(op.sign)) return &op;
        }
        return nullptr;
    }

    bool Take(std::string_view sign) {
        SkipSpaces();
        if (m_rest.substr(0, sign.size()) != sign) return false;
        m_rest.remove_prefix(sign.size());
        return true;
    }

    void SkipSpaces() {
        TakeWhile([](unsigned char c) { return c == ' '; });
    }

    // The character is unsigned because std::isalnum must not be given negative values.
    std::string TakeWhile(bool (*belongs)(unsigned char)) {
        size_t length = 0;
        while (length < m_rest.size() && belongs(m_rest[length])) ++length;
        std::string taken(m_rest.substr(0, length));
        m_rest.remove_prefix(length);
        return taken;
    }

    std::string_view m_rest;
    Context& m_context;
};

}  // namespace

std::string Definitions::Add(const std::string& tag, const std::string& rest) {
    // This creates the entry if it is new, so m_urls.size() already counts it and the first id is
    // "def1". The same element requested again gets the url it had.
    std::string& url = m_urls[tag + rest];
    if (url.empty()) {
        const std::string id = "def" + std::to_string(m_urls.size());
        m_svg += "<" + tag + " id='" + id + "' " + rest + "</" + tag + ">";
        url = "url(#" + id + ")";
    }
    return url;
}

std::string Fill(std::string_view text, const Scope& scope, const std::string& where) {
    std::string filled;
    for (size_t open; (open = text.find('{')) != text.npos;) {
        // The nearest brace ends the formula, even one within quotes.
        const size_t close = text.find('}', open);
        if (close == text.npos) {
            Fail(where, "} is missing");
            return {};
        }
        const std::string formula(text.substr(open + 1, close - open - 1));
        // A fresh context for each formula lets the message name the one at fault.
        Context context{scope, {}};
        // Results are appended, not read again, so braces in them have no effect.
        filled.append(text.substr(0, open)).append(Reader(formula, context).Whole());
        if (!context.fault.empty()) {
            Fail(where, context.fault + " in {" + formula + "}");
            return {};
        }
        text.remove_prefix(close + 1);
    }
    return filled.append(text);
}

bool IsTrue(std::string_view value) {
    // This compares text, so a quoted '0.0' counts as true.
    return !value.empty() && value != "0" && value != "none";
}

}  // namespace art
