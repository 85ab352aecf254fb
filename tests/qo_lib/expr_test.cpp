#include "qo_lib/expr.h"

#include <gtest/gtest.h>

#include <climits>
#include <cmath>
#include <cstring>
#include <functional>
#include <random>

using namespace qo_lib;

namespace {

// A formula function with its behaviour given by the test.
class Function : public QoExprFunc {
public:
    using Body = std::function<bool(int count, const ExprValue* arguments, ExprValue& result)>;
    Function(const char* name, Body body) : QoExprFunc(name), m_body(std::move(body)) {}

    bool OnCall(const QoExpr&, int count, const ExprValue* arguments, ExprValue& result) override {
        return m_body(count, arguments, result);
    }

private:
    Body m_body;
};

// Writes a text that fills any buffer.
class Shout : public QoExprFunc {
public:
    Shout() : QoExprFunc("Shout") {}
    bool OnCall(const QoExpr&, int, const ExprValue*, ExprValue&) override { return true; }
    bool OnGetStr(char* buffer, int size, const QoExpr&, int count, const ExprValue*) override {
        std::memset(buffer, 'A', static_cast<size_t>(size));
        return count == 0;
    }
};

class Expr : public testing::Test {
protected:
    Expr() {
        for (QoExprFunc* function : {&level, &count}) manager.AddFunc(function);
    }

    // The result with its type, "no parse" or "no result".
    std::string Run(const std::string& text) {
        QoExpr* expr = manager.Analyse(text.c_str());
        if (!expr) return "no parse";
        const ExprValue* value = manager.Execute(expr);
        if (!value) return "no result";
        switch (value->GetType()) {
            case ExprValue::kBool:
                return value->GetBool() ? "true" : "false";
            case ExprValue::kInteger:
                return "int " + std::to_string(value->GetInteger());
            case ExprValue::kFloat:
                return "float " + std::to_string(value->GetFloat());
            case ExprValue::kString:
                return std::string("text ") + value->GetString();
        }
        return "no type";
    }

    Function level{"Level", [](int, const ExprValue*, ExprValue& result) {
                       result.SetInteger(5);
                       return true;
                   }};
    Function count{"Count", [](int number, const ExprValue*, ExprValue& result) {
                       result.SetInteger(number);
                       return true;
                   }};
    QoExprManager manager;
};

std::string Repeat(const char* text, int times) {
    std::string all;
    for (int i = 0; i < times; ++i) all += text;
    return all;
}

}  // namespace

TEST_F(Expr, Results) {
    const struct {
        const char* formula;
        const char* result;
    } kCases[] = {
        // Strictly from left to right.
        {"1+2*3", "int 9"},
        {"2*3+1", "int 7"},
        {"1-2-3", "int -4"},
        {"1+(2*3)", "int 7"},
        {"-(2+3)*2", "int -10"},
        {"3>2=1", "true"},
        {" - 3 + -2", "int -5"},
        // Types.
        {"7/2", "float 3.500000"},
        {"5/0.5", "float 10.000000"},
        {"0.1+0.2=0.3", "true"},
        {"0.5!=0.5", "false"},
        {"2>=2", "true"},
        {"2.5<=2", "false"},
        {"(1=1)+1", "int 2"},
        {"\"a\" = \"a\"", "true"},
        {"\"a\"!=\"b\"", "true"},
        {"\"a\" + \"b\"", "text ab"},
        {"\"a\"-\"b\"", "text a"},
        {"\"a\"+4", "int 4"},
        {"\"a\"*4", "text a"},
        {"\"a\"/0", "text a"},
        {"\"a\"<1", "true"},
        // Numbers beyond the range.
        {"99999999999", "int 2147483647"},
        {"2147483647+1", "int -2147483648"},
        {"65536*65536", "int 0"},
        {"-(2147483647+1)", "int -2147483648"},
        {"5/0", "no result"},
        {"1/(2-2)", "no result"},
        {"-\"a\"", "no result"},
        {"-(1=1)", "no result"},
        // Calls.
        {"Level+1", "int 6"},
        {"1 + Level", "int 6"},
        {"Level () + 1", "int 6"},
        {"Count()", "int 0"},
        {"Count(1, (2), Count(3,4))", "int 3"},
        {"Count(1,2,3,4,5,6,7,8,9,10,11)", "int 10"},
        {"()", "int 0"},
        {"1,5", "int 1"},
        // What doesn't parse.
        {"Level +1", "no parse"},
        {"Count(1,,2)", "no parse"},
        {"Count(1,)", "no parse"},
        {"Count(1", "no parse"},
        {"Count(1))", "no parse"},
        {"1)+(2", "no parse"},
        {"Count(1)2", "no parse"},
        {"Unknown(1)", "no parse"},
        {"level", "no parse"},
        {"a==b", "no parse"},
        {"1==1", "no parse"},
        {"1!2", "no parse"},
        {"1+", "no parse"},
        {"+1", "no parse"},
        {"--1", "no parse"},
        {"\"", "no parse"},
        {"a\"b\"", "no parse"},
        {" ", "no parse"},
    };
    for (const auto& each : kCases) EXPECT_EQ(Run(each.formula), each.result) << each.formula;
}

TEST_F(Expr, FloatsBecomeTheNearestInteger) {
    const struct {
        float number;
        int integer;
    } kCases[] = {{-2.9f, -2},      {3e9f, INT_MAX},     {2147483648.0f, INT_MAX},
                  {-3e9f, INT_MIN}, {INFINITY, INT_MAX}, {-INFINITY, INT_MIN},
                  {NAN, 0}};
    for (const auto& each : kCases) {
        ExprValue value;
        value.SetFloat(each.number);
        EXPECT_EQ(value.GetInteger(), each.integer) << each.number;
    }
}

TEST_F(Expr, ErrorsNameTheFormula) {
    EXPECT_EQ(manager.Analyse("1+"), nullptr);
    EXPECT_STREQ(manager.GetError(), "The Expr String Is Error::::1+");
    EXPECT_EQ(manager.Analyse(""), nullptr);
    EXPECT_STREQ(manager.GetError(), "");
    EXPECT_EQ(manager.Execute(manager.Analyse("5/0")), nullptr);
    EXPECT_STREQ(manager.GetError(), "The Expr Execute Error:::::5/0");
    EXPECT_FALSE(manager.AddFunc(&level));
    EXPECT_STREQ(manager.GetError(), "ExprFuncLevelhas Existed");
}

TEST_F(Expr, HostileTextsNeitherCrashNorHang) {
    EXPECT_EQ(Run(Repeat("(", 100) + "Level" + Repeat(")", 100)), "int 5");
    EXPECT_EQ(Run(Repeat("(", 10000) + "1" + Repeat(")", 10000)), "no parse");
    EXPECT_EQ(Run(Repeat("Count(1,", 10000) + "1" + Repeat(")", 10000)), "no parse");
    EXPECT_EQ(Run(Repeat("1+", 200000) + "1"), "int 200001");

    constexpr const char* kPieces[] = {"(", ")", ",", "+", "-", "/", "!=", ">", " ", "\"", ".", "1", "Level", "Count("};
    std::mt19937 random(1);
    for (int i = 0; i < 20000; ++i) {
        std::string text;
        for (size_t length = random() % 12; length > 0; --length) {
            text += random() % 8 ? kPieces[random() % std::size(kPieces)] : std::string(1, static_cast<char>(random()));
        }
        Run(text);
    }
}

TEST_F(Expr, FunctionsMayEvaluateTheFormulaThatCallsThem) {
    QoExpr* factorial = nullptr;
    int n = 5;
    Function inner("Inner", [&](int, const ExprValue*, ExprValue& result) {
        if (n == 0) {
            result.SetInteger(1);
            return true;
        }
        --n;
        const ExprValue* value = manager.Execute(factorial);
        ++n;
        if (value) result = *value;
        return value != nullptr;
    });
    Function number("N", [&](int, const ExprValue*, ExprValue& result) {
        result.SetInteger(n > 0 ? n : 1);
        return true;
    });
    manager.AddFunc(&inner);
    manager.AddFunc(&number);
    factorial = manager.Analyse("N*Inner");
    EXPECT_EQ(manager.Execute(factorial)->GetInteger(), 120);

    n = INT_MAX;  // without end
    EXPECT_EQ(manager.Execute(factorial), nullptr);
    n = 3;
    EXPECT_EQ(manager.Execute(factorial)->GetInteger(), 6);
}

TEST_F(Expr, TextsStayInTheirBuffer) {
    Shout shout;
    manager.AddFunc(&shout);
    char buffer[8] = "xxxxxxx";
    EXPECT_TRUE(manager.GetString(manager.Analyse("Shout"), buffer, 4));
    EXPECT_STREQ(buffer, "AAA");
    EXPECT_EQ(buffer[4], 'x');
    EXPECT_FALSE(manager.GetString(manager.Analyse("Shout"), buffer, 0));
    EXPECT_TRUE(manager.GetString(manager.Analyse("Level+1"), buffer, sizeof(buffer)));
    EXPECT_STREQ(buffer, "");

    // Neither a failure nor another formula's text affects the formulas that run around it or after it.
    char outer[8];
    Function nested("Nested", [&](int, const ExprValue*, ExprValue& result) {
        EXPECT_FALSE(manager.GetString(manager.Analyse("Shout(1)"), buffer, sizeof(buffer)));
        result = *manager.Execute(manager.Analyse("Level"));
        return true;
    });
    manager.AddFunc(&nested);
    EXPECT_FALSE(manager.GetString(manager.Analyse("Shout(Nested)"), outer, sizeof(outer)));
    EXPECT_TRUE(manager.GetString(manager.Analyse("Shout+Nested"), outer, sizeof(outer)));
    EXPECT_STREQ(outer, "AAAAAAA");
    EXPECT_EQ(Run("Nested"), "int 5");
}

TEST_F(Expr, ExpressionsMayBeDestroyedAtAnyTime) {
    QoExpr* expr = manager.Analyse("1");
    manager.DestroyExpr(expr);
    manager.DestroyExpr(expr);
    EXPECT_STREQ(manager.GetError(), "The Top Expr Not In Map!!!");

    Function destroy("Destroy", [&](int, const ExprValue*, ExprValue&) {
        manager.DestroyExpr(expr);
        return true;
    });
    manager.AddFunc(&destroy);
    expr = manager.Analyse("Destroy+Count(1,2)+\"a text\"+1");
    EXPECT_EQ(manager.Execute(expr)->GetInteger(), 3);
    EXPECT_EQ(Run("Level"), "int 5");
}
