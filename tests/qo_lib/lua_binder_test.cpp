/*
 * Checks how C++ objects appear in Lua scripts: method calls, the identity of an object's table,
 * and what remains when the object dies. The fixture binds both classes in two scripts, because an
 * object may be known to several at once. Tests hand objects over with Set or Call and look at the
 * result through Evaluate, which runs Lua and reads a global back. Many checks count results with
 * select('#', ...), since a refused call returns nothing at all, not even nil.
 */
#include "qo_lib/lua_binder.h"

#include <gtest/gtest.h>

#include <new>
#include <optional>

using namespace qo_lib;

namespace {

class Value : public QoLuaObject<Value> {
public:
    static constexpr const char* kLuaClass = "Value";

    int Get() const { return m_value; }
    void Set(int value) { m_value = value; }

private:
    int m_value = 7;
};

// As the first base it moves Creature's script part away from the start of the object, so pointers
// have to be converted properly between the two.
class Thing {
public:
    virtual ~Thing() = default;
    int GetId() const { return 42; }
};

// Its first member has the address of its script part.
class Creature : public Thing, public QoLuaObject<Creature> {
public:
    static constexpr const char* kLuaClass = "Creature";

    Value* GetValue() { return &m_value; }
    std::string Greet(const char* name, bool loud) { return std::string("hello ") + name + (loud ? "!" : ""); }
    void SetFriend(Creature* creature) { m_friend = creature; }
    Creature* GetFriend() { return m_friend; }
    const QoLuaTable& GetParamTable() const { return m_parameters; }
    void SetParamTable(const QoLuaTable& table) { m_parameters = table; }

private:
    Value m_value;
    Creature* m_friend = nullptr;
    QoLuaTable m_parameters;
};

// Has no class name or methods of its own; scripts see it as a Creature.
class Hero : public Creature {};

const QoLuaMethod<Value> kValueMethods[] = {
    {"Get", &Value::Get},
    {"Set", &Value::Set},
};

const QoLuaMethod<Creature> kCreatureMethods[] = {
    {"GetId", &Creature::GetId},
    {"GetValue", &Creature::GetValue},
    {"Greet", &Creature::Greet},
    {"SetFriend", &Creature::SetFriend},
    {"GetFriend", &Creature::GetFriend},
    {"GetParamTable", &Creature::GetParamTable},
    {"SetParamTable", &Creature::SetParamTable},
};

class LuaBinder : public testing::Test {
protected:
    LuaBinder() {
        for (QoLuaScript* script : {&first, &second}) {
            EXPECT_TRUE(QoLuaClassBinder<Value>::Init(*script, kValueMethods));
            EXPECT_TRUE(QoLuaClassBinder<Creature>::Init(*script, kCreatureMethods));
        }
    }
    // A binder call that leaves a value on the stack, or takes one too many, shows up here in
    // whichever test made it.
    ~LuaBinder() override { EXPECT_EQ(lua_gettop(first.GetState()), 0); }

    // Goes through the global "result", which the next call overwrites.
    const QoLuaVar& Evaluate(const std::string& expression) { return EvaluateIn(first, expression); }
    const QoLuaVar& EvaluateIn(QoLuaScript& script, const std::string& expression) {
        EXPECT_TRUE(script.RunString(("result = " + expression).c_str())) << script.GetError();
        return script.Get("result");
    }

    // Must stand before the two references, whose scripts it creates.
    QoLuaScriptMgr manager;
    QoLuaScript& first = *manager.CreateLuaScript();
    QoLuaScript& second = *manager.CreateLuaScript();
};

}  // namespace

TEST_F(LuaBinder, ScriptsCallMethods) {
    Hero hero;
    ASSERT_TRUE(first.Set("this", &hero));
    EXPECT_EQ(Evaluate("this:GetId()"), 42);
    EXPECT_EQ(Evaluate("this:GetValue():Get()"), 7);
    EXPECT_EQ(Evaluate("this:Greet('you', true)"), "hello you!");
    // The missing last argument arrives as false, so there is no exclamation mark.
    EXPECT_EQ(Evaluate("Creature.Greet(this, 'you')"), "hello you");
    EXPECT_EQ(Evaluate("getmetatable(this).__index == Creature"), true);
    ASSERT_TRUE(first.RunString("this:GetValue():Set(8) this:SetFriend(this) this:SetParamTable({a = 1, me = this})"));
    EXPECT_EQ(hero.GetValue()->Get(), 8);
    EXPECT_EQ(hero.GetFriend(), &hero);
    EXPECT_EQ(hero.GetParamTable().at("me").ToObject<Creature>(), &hero);
    EXPECT_EQ(hero.GetParamTable().at("me").ToObject<Value>(), nullptr);
    EXPECT_EQ(Evaluate("this:GetParamTable().me == this"), true);
}

TEST_F(LuaBinder, MethodsIgnoreWhatIsNoObjectOfTheirClass) {
    Creature creature;
    ASSERT_TRUE(first.Set("this", &creature));
    // The first table pairs a Creature's pointer with the metatable of Value, the second has the
    // pointer but no metatable, and the third has the right metatable around a pointer that
    // belongs to io.stdout.
    ASSERT_TRUE(
        first.RunString("forged = setmetatable({_myusertypepointer = this._myusertypepointer},"
                        "                      getmetatable(this:GetValue()))\n"
                        "naked = {_myusertypepointer = this._myusertypepointer}\n"
                        "foreign = setmetatable({_myusertypepointer = io.stdout}, getmetatable(this))"));
    for (const char* self : {"", "nil", "5", "{}", "this", "forged", "io.stdout", "this._myusertypepointer"}) {
        EXPECT_EQ(Evaluate("select('#', Value.Get(" + std::string(self) + "))"), 0) << self;
    }
    // Lua cuts a call in the middle of a list to exactly one value, so the first call counts as 1
    // whatever it returns. The total of 1 shows that the last call returned nothing.
    EXPECT_EQ(Evaluate("select('#', Creature.GetId(naked), Creature.GetId(foreign))"), 1);
    EXPECT_EQ(Evaluate("naked").ToObject<Creature>(), &creature);
    // An object of another class arrives as null.
    ASSERT_TRUE(first.RunString("this:SetFriend(this:GetValue())"));
    EXPECT_EQ(creature.GetFriend(), nullptr);
}

TEST_F(LuaBinder, AnObjectIsOneTableWhileTheScriptHoldsIt) {
    Creature creature;
    ASSERT_TRUE(first.Set("one", &creature));
    ASSERT_TRUE(first.Set("two", &creature));
    ASSERT_TRUE(
        first.RunString("assert(rawequal(one, two)) one.mark = 1 collectgarbage()\n"
                        "assert(one:GetValue() == one:GetValue())"));
    // The mark was set through another variable; finding it here shows that Set hands out the
    // existing table again.
    ASSERT_TRUE(first.Set("three", &creature));
    EXPECT_EQ(Evaluate("three.mark"), 1);
    // With no variable left the table may be collected, and its mark goes with it. The next Set
    // starts with a fresh one.
    ASSERT_TRUE(first.RunString("one, two, three = nil collectgarbage() collectgarbage()"));
    ASSERT_TRUE(first.Set("one", &creature));
    EXPECT_TRUE(Evaluate("one.mark").IsNil());
}

TEST_F(LuaBinder, ObjectsDieInEveryScript) {
    // The optional keeps its storage, so a second object can later be built at the very same
    // address.
    std::optional<Creature> creature(std::in_place);
    Creature* const address = &*creature;
    for (QoLuaScript* script : {&first, &second}) {
        ASSERT_TRUE(script->Set("old", address));
        ASSERT_TRUE(script->RunString("value = old:GetValue()"));
    }
    const QoLuaVar reference(address);

    creature.reset();
    for (QoLuaScript* script : {&first, &second}) {
        // The method is still found, but returns nothing. The inner Value dies with its owner and
        // must be silent too.
        EXPECT_EQ(EvaluateIn(*script, "select('#', old:GetId()) + select('#', value:Get())"), 0);
        EXPECT_TRUE(script->Get("old").IsNil());
    }
    EXPECT_EQ(reference.ToObject<Creature>(), nullptr);
    EXPECT_TRUE(first.Set("dead", reference));
    EXPECT_EQ(Evaluate("dead == nil"), true);

    creature.emplace();
    ASSERT_EQ(&*creature, address);
    ASSERT_TRUE(first.Set("new", address));
    // The address is the same but the object is not: the new one gets its own table, and the old
    // table must not come back to life.
    EXPECT_EQ(Evaluate("new ~= old and new:GetId()"), 42);
    EXPECT_EQ(Evaluate("select('#', old:GetId())"), 0);
}

TEST_F(LuaBinder, ACopyIsAnotherObject) {
    Value value;
    ASSERT_TRUE(first.Set("value", &value));
    {
        Value copy = value;
        copy.Set(8);
        ASSERT_TRUE(first.Set("copy", &copy));
        // 8 - 7 = 1; if the copy shared the original's table, this would be 0.
        EXPECT_EQ(Evaluate("copy:Get() - value:Get()"), 1);
        // Assignment carries the number over but not the tie to the script, so "value" still works
        // after the copy has died.
        value = copy;
    }
    EXPECT_EQ(Evaluate("value:Get()"), 8);
}

TEST_F(LuaBinder, CallsCarryObjects) {
    ASSERT_TRUE(first.RunString("function Swap(a, b) return b, a end function Value3() return {} end"));
    Hero hero;
    Value value;
    Creature* creature = nullptr;
    Value* other = &value;
    // The letters before the colon are arguments, those behind it results, each p an object. Call
    // returns null on success and otherwise the reason as text.
    EXPECT_EQ(first.Call("Swap", "pp:pp", &value, &hero, &creature, &other), nullptr);
    EXPECT_EQ(creature, &hero);
    EXPECT_EQ(other, &value);
    // The cast gives the null pointer a class, which a bare nullptr lacks. The variable held the
    // hero until now, so null has really been written.
    EXPECT_EQ(first.Call("Swap", "pp:pp", &value, static_cast<Hero*>(nullptr), &creature, &creature), nullptr);
    EXPECT_EQ(creature, nullptr) << "null and an object of another class";
    EXPECT_STREQ(first.Call("Swap", "pp:ppp", &value, &value, &other, &other, &other), "invalid option (p)");
    EXPECT_EQ(other, &value);
}
