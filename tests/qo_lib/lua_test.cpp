#include "qo_lib/lua.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <climits>
#include <cmath>
#include <cstdio>
#include <stdexcept>

#include "qo_lib/file.h"

using namespace qo_lib;

namespace {

class LuaTest : public testing::Test {
protected:
    ~LuaTest() override { EXPECT_EQ(lua_gettop(script.GetState()), 0) << "every operation leaves it as it was"; }

    double Number(const char* expression) { return Evaluate(expression).ToNumber(); }
    const QoLuaVar& Evaluate(const std::string& expression) {
        EXPECT_TRUE(script.RunString(("result = " + expression).c_str())) << script.GetError();
        return script.Get("result");
    }

    QoLuaScriptMgr manager;
    QoLuaScript& script = *manager.CreateLuaScript();
};

std::string ErrorOf(const char* error) {
    return error ? error : "";
}

}  // namespace

TEST(LuaVar, ComparesByValueAcrossNumberKinds) {
    const QoLuaTable table = {{1, "one"}};
    const QoLuaVar values[] = {QoLuaVar(), false, true, 1, 2.5, "", "b", table};
    for (const QoLuaVar& left : values) {
        for (const QoLuaVar& right : values) {
            const bool isSame = &left == &right;
            EXPECT_EQ(left == right, isSame && left.GetKind() != QoLuaVar::kTable);
            EXPECT_EQ(left < right || right < left, !isSame);
        }
    }
    EXPECT_EQ(QoLuaVar(3), QoLuaVar(3.0));
    EXPECT_EQ(table.count(1.0), 1u);
}

TEST(LuaVar, ReadsAsAnyKind) {
    const struct {
        QoLuaVar value;
        bool flag;
        int integer;
        const char* text;
    } cases[] = {
        {QoLuaVar(), false, 0, ""},  {true, true, 1, ""},          {-3.9, true, -3, ""},
        {"7", false, 0, "7"},        {1e300, true, INT_MAX, ""},   {-1e300, true, INT_MIN, ""},
        {std::nan(""), true, 0, ""}, {QoLuaTable(), false, 0, ""},
    };
    for (const auto& expected : cases) {
        EXPECT_EQ(expected.value.ToBool(), expected.flag);
        EXPECT_EQ(expected.value.ToInt(), expected.integer);
        EXPECT_EQ(expected.value.ToText(), expected.text);
    }
}

TEST_F(LuaTest, EveryLetterTravelsBothWays) {
    ASSERT_TRUE(script.RunString("function Echo(...) return ... end"));
    const QoLuaTable sent = {{"a", 1}, {2, "two"}, {"inner", QoLuaTable{{"deep", true}}}};
    bool flag = false;
    int integer = 0;
    double number = 0;
    const char* text = nullptr;
    QoLuaTable table = {{"old", 1}};
    EXPECT_EQ(ErrorOf(script.Call("Echo", "bifst:bifst", true, -7, 0.5, "words", &sent, &flag, &integer, &number, &text,
                                  &table)),
              "");
    EXPECT_TRUE(flag);
    EXPECT_EQ(integer, -7);
    EXPECT_EQ(number, 0.5);
    EXPECT_STREQ(text, "words");
    EXPECT_EQ(table.size(), sent.size());
    EXPECT_EQ(table["a"], 1);
    EXPECT_EQ(table[2], "two");
    EXPECT_EQ(table["inner"]["deep"], true);
}

TEST_F(LuaTest, TextResultsOutliveTheScriptsOwnTexts) {
    ASSERT_TRUE(script.RunString("function Make(n) return ('x'):rep(n), 'b' .. n end"));
    const char* texts[2] = {};
    ASSERT_EQ(script.Call("Make", "i:ss", 100, &texts[0], &texts[1]), nullptr);
    ASSERT_TRUE(script.RunString("for i = 1, 1000 do local s = ('y'):rep(100) .. i end collectgarbage()"));
    EXPECT_EQ(texts[0], std::string(100, 'x'));
    EXPECT_STREQ(texts[1], "b100");

    ASSERT_TRUE(script.RunString("function Add(text) return text .. '!' end"));
    const char* text = "a";
    for (int i = 0; i < 3; ++i) ASSERT_EQ(script.Call("Add", "s:s", text, &text), nullptr);
    EXPECT_STREQ(text, "a!!!");
}

TEST_F(LuaTest, ManyCallsOfAScriptThatAllocatesNothingNeedNoMoreMemory) {
    ASSERT_TRUE(script.RunString("function Tick() end"));
    const auto kilobytes = [this] { return lua_gc(script.GetState(), LUA_GCCOUNT, 0); };
    const int before = kilobytes();
    for (int i = 0; i < 100'000; ++i) script.Call("Tick", "");
    EXPECT_LT(kilobytes(), 4 * before);
}

TEST_F(LuaTest, CallTellsWhatWentWrong) {
    ASSERT_TRUE(
        script.RunString("function Word() return 'word' end\n"
                         "function Nothing() end\n"
                         "function Fail() error('no luck', 0) end\n"
                         "function FailOddly() error({}) end\n"
                         "function Recurse() return 1 + Recurse() end\n"
                         "called = 0 function Count() called = called + 1 end"));
    int integer = 5;
    double number = 5;
    bool flag = true;
    const char* text = "old";
    QoLuaTable table = {{1, 1}};
    EXPECT_EQ(ErrorOf(script.Call("Word", ":i", &integer)), "wrong result type");
    EXPECT_EQ(integer, 0);
    EXPECT_EQ(ErrorOf(script.Call("Nothing", ":fbst", &number, &flag, &text, &table)), "wrong result type");
    EXPECT_EQ(number, 0);
    EXPECT_FALSE(flag);
    EXPECT_STREQ(text, "");
    EXPECT_TRUE(table.empty());

    integer = 5;
    EXPECT_EQ(ErrorOf(script.Call("Fail", ":i", &integer)), "error calling 'Fail' : no luck");
    EXPECT_EQ(integer, 5) << "the default stays";
    EXPECT_EQ(ErrorOf(script.Call("FailOddly", "")), "error calling 'FailOddly' : (error object is a table value)");
    EXPECT_EQ(ErrorOf(script.Call("Missing", "")), "error calling 'Missing' : attempt to call a nil value");
    EXPECT_NE(ErrorOf(script.Call("Recurse", "")).find("stack overflow"), std::string::npos);

    EXPECT_EQ(ErrorOf(script.Call("Count", "x")), "invalid option (x)");
    EXPECT_EQ(ErrorOf(script.Call("Count", "ix", 1, 2)), "invalid option (x)");
    EXPECT_EQ(ErrorOf(script.Call("Count", "ppppp", nullptr, nullptr, nullptr, nullptr, nullptr)),
              "invalid option (p)");
    EXPECT_EQ(Number("called"), 0);
    EXPECT_EQ(ErrorOf(script.Call("Count", ":x")), "invalid option (x)");
    EXPECT_EQ(Number("called"), 1) << "results are looked at after the call";
    EXPECT_EQ(script.Call("Count", ""), nullptr);
}

TEST_F(LuaTest, ArgumentsThatDoNotFitTheSignatureAreRefused) {
    ASSERT_TRUE(script.RunString("function Any() error('called') end"));
    int integer = 5;
    double number = 5;
    const char* text = "old";
    int* nowhere = nullptr;
    EXPECT_EQ(ErrorOf(script.Call("Any", "i")), "arguments do not fit signature 'i'");
    const std::string errors[] = {
        script.Call("Any", "i", 1, 2),       script.Call("Any", "i", 1.5),
        script.Call("Any", "s", 1),          script.Call("Any", "i", "1"),
        script.Call("Any", "i", &integer),   script.Call("Any", "i", nullptr),
        script.Call("Any", "t", "text"),     script.Call("Any", "i:s", 1),
        script.Call("Any", ":i", &number),   script.Call("Any", ":f", &integer),
        script.Call("Any", ":s", text),      script.Call("Any", ":i", nowhere),
        script.Call("Any", "i:i", 1, &text), script.Call("Any", ":i", &integer, &integer),
    };
    for (const std::string& error : errors) EXPECT_EQ(error.find("arguments do not fit signature"), 0u) << error;
}

TEST_F(LuaTest, CallsNestAndEnd) {
    static QoLuaScript* self;
    static std::string lastError;
    self = &script;
    lastError.clear();
    ASSERT_TRUE(script.registry_function(
        "Back", +[](int depth) {
            const char* text = nullptr;
            const char* error = depth == 0 ? nullptr : self->Call("Down", "i:s", depth - 1, &text);
            if (error) lastError = error;
            return text ? std::string(text) + "." : "end";
        }));
    ASSERT_TRUE(
        script.RunString("function Down(depth) return coroutine.wrap(function() return Back(depth) end)() end"));
    const char* text = nullptr;
    EXPECT_EQ(ErrorOf(script.Call("Down", "i:s", 5, &text)), "");
    EXPECT_STREQ(text, "end.....");
    EXPECT_EQ(lastError, "");
    EXPECT_EQ(ErrorOf(script.Call("Down", "i:s", -1, &text)), "") << "an inner error is no outer one";
    EXPECT_EQ(lastError, "C stack overflow");
}

TEST_F(LuaTest, ChunksThatFailLeaveTheirReason) {
    EXPECT_FALSE(script.RunString("x = = 1"));
    EXPECT_STREQ(script.GetError(), "[string \"x = = 1\"]:1: unexpected symbol near '='");
    EXPECT_FALSE(script.RunString("error('stop', 0)"));
    EXPECT_STREQ(script.GetError(), "stop");
    EXPECT_FALSE(script.RunFile("/missing.lua"));
    EXPECT_STREQ(script.GetError(), "stop");
    EXPECT_TRUE(script.RunString("return 1, 2, 3"));

    const std::string path = testing::TempDir() + "lua_test_" + std::to_string(getpid()) + ".lua";
    const std::string precompiled = Evaluate("string.dump(function() loaded = 1 end)").ToText();
    const struct {
        std::string content;
        bool runs;
        std::string error;
    } files[] = {
        {"loaded = 2", true, "stop"},
        {"\n)", false, path + ":2: unexpected symbol near ')'"},
        {precompiled, false, "attempt to load chunk with wrong mode"},
        {std::string("\0\xff\x1b", 3), false, path + ":1: unexpected symbol"},
    };
    for (const auto& file : files) {
        std::remove(path.c_str());
        qoFile().WriteToFile(path.c_str(), "wb", file.content.data(), file.content.size());
        EXPECT_EQ(script.RunFile(path.c_str()), file.runs);
        EXPECT_EQ(script.GetError(), file.error);
    }
    std::remove(path.c_str());
    EXPECT_EQ(script.Get("loaded"), 2);
}

TEST_F(LuaTest, GlobalsOfEveryKind) {
    ASSERT_TRUE(
        script.RunString("flag = true number = 2.5 digits = '007' text = 'a\\0b' call = print file = io.stdout\n"
                         "list = {10, 20, [true] = 30, [2.5] = 40, ['1'] = 50, sub = {60}}"));
    EXPECT_EQ(script.Get("flag"), true);
    EXPECT_EQ(script.Get("number"), 2.5);
    EXPECT_EQ(script.Get("digits"), 7);
    EXPECT_EQ(script.Get("digits").ToText(), "007");
    EXPECT_EQ(script.Get("text"), std::string("a\0b", 3));
    for (const char* name : {"call", "file", "missing"}) EXPECT_TRUE(script.Get(name).IsNil());

    const QoLuaVar list = script.Get("list");
    EXPECT_EQ(list.ToTable().size(), 5u);
    EXPECT_EQ(list[2], 20);
    EXPECT_EQ(list[2.5], 40);
    EXPECT_EQ(list["1"], 50);
    EXPECT_EQ(list["sub"][1], 60);
    EXPECT_TRUE(list["missing"][1].IsNil());

    EXPECT_TRUE(script.Set("copy", QoLuaTable{{1, list}, {true, "skipped"}, {"text", script.Get("text")}}));
    EXPECT_EQ(Number("copy[1].sub[1] + #copy[1] + #copy.text"), 65);
    EXPECT_TRUE(Evaluate("copy[true]").IsNil());

    ASSERT_TRUE(script.RunString("setmetatable(_G, {__index = function(_, name) error('no ' .. name, 0) end})"));
    EXPECT_TRUE(script.Get("nowhere").IsNil());
    EXPECT_STREQ(script.GetError(), "no nowhere");
}

TEST_F(LuaTest, EndlessTablesEnd) {
    ASSERT_TRUE(
        script.RunString("Class = {name = 'c'} Class.__index = Class Class.both = {Class, Class, Class}\n"
                         "deep = {} for i = 1, 100000 do deep = {deep} end\n"
                         "function Deep() return deep end"));
    const QoLuaVar self = script.Get("Class");
    EXPECT_EQ(self["name"], "c");
    EXPECT_TRUE(self["__index"].IsNil());
    EXPECT_TRUE(self["both"][3].IsNil());

    EXPECT_TRUE(script.Get("deep").IsNil());
    EXPECT_STREQ(script.GetError(), "table nested too deeply");
    QoLuaTable result;
    EXPECT_EQ(ErrorOf(script.Call("Deep", ":t", &result)), "table nested too deeply");

    QoLuaTable nested;
    for (int i = 0; i < 1000; ++i) nested = {{1, nested}};
    EXPECT_EQ(ErrorOf(script.Call("Deep", "t", &nested)), "table nested too deeply");
    EXPECT_FALSE(script.Set("nested", nested));
}

TEST_F(LuaTest, ExhaustedMemoryIsAnErrorText) {
    struct Memory {
        void* pool;
        lua_Alloc allocate;
    } memory{};
    memory.allocate = lua_getallocf(script.GetState(), &memory.pool);
    ASSERT_TRUE(script.RunString("function Any() end"));
    const QoLuaTable table = {{"key", std::string(100000, 'x')}};

    const lua_Alloc refuse = [](void* data, void* block, size_t oldSize, size_t size) -> void* {
        const Memory& own = *static_cast<Memory*>(data);
        return size > oldSize ? nullptr : own.allocate(own.pool, block, oldSize, size);
    };
    lua_setallocf(script.GetState(), refuse, &memory);
    const std::string error = ErrorOf(script.Call("Any", "t", &table));
    const bool isSet = script.Set("table", table);
    lua_setallocf(script.GetState(), memory.allocate, memory.pool);

    EXPECT_EQ(error, "not enough memory");
    EXPECT_FALSE(isSet);
    EXPECT_EQ(script.Call("Any", "t", &table), nullptr);
}

TEST_F(LuaTest, FunctionsOfTheGame) {
    const struct {
        const char* name;
        QoLuaFunction function;
    } functions[] = {
        {"Six", +[](int a, int b, int c, int d, int e, int f) { return a + 10 * b + 100 * c + d + e + f; }},
        {"Both", +[](int a, int b) { return a == 7 && b == 0; }},
        {"Half", +[](double number) { return number / 2; }},
        {"Id", +[](unsigned int id) { return id; }},
        {"IsNull", +[](const char* text) { return !text; }},
        {"Same", +[](const char* text) { return text; }},
        {"Long", +[](const char* text) { return std::string(100, *text); }},
        {"Nothing", +[]() {}},
        {"Merge", +[](const QoLuaTable& a, QoLuaTable b) { return b.insert(a.begin(), a.end()), b; }},
        {"Throw", +[](int number) { number ? throw std::runtime_error("broken %d") : throw 1; }},
    };
    for (const auto& entry : functions) ASSERT_TRUE(script.registry_function(entry.name, entry.function));

    const struct {
        const char* expression;
        QoLuaVar expected;
    } cases[] = {
        {"Six(1, 2, 3.9, -0.9, '5', nil, 'extra')", 326},
        {"Both(7)", true},
        {"Half(3)", 1.5},
        {"Half()", 0.0},
        {"Id(Id(-5))", -5},
        {"Id(0/0)", 0},
        {"IsNull()", true},
        {"IsNull('')", false},
        {"Same('a') .. Same(5)", "a5"},
        {"#Long('z')", 100},
        {"select('#', Nothing())", 0},
        {"Merge({1, 2}, {a = 3}).a", 3},
        {"#Merge({1, 2})", 2},
        {"next(Merge()) == nil", true},
        {"select(2, pcall(Throw, 1))", "broken %d"},
        {"select(2, pcall(Throw, 0))", "unknown exception"},
    };
    for (const auto& entry : cases) EXPECT_EQ(Evaluate(entry.expression), entry.expected) << entry.expression;
}

TEST(LuaScriptMgr, IgnoresForeignScripts) {
    QoLuaScriptMgr first;
    QoLuaScriptMgr second;
    QoLuaScript* script = first.CreateLuaScript();
    second.DestroyLuaScript(script);
    second.DestroyLuaScript(nullptr);
    EXPECT_TRUE(
        script->RunString("assert(string and table and math and io and os and debug and coroutine and package)"));
}
