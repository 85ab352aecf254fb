#include "qo_lib/lua_stack.h"

#include <new>

namespace qo_lib {
namespace {

constexpr int kMaxDepth = 100;
// when a script and the game keep calling each other, this limit ends it before the thread's stack does
constexpr int kMaxCallDepth = 100;
constexpr const char* kTooDeep = "table nested too deeply";

constexpr const char* kReferenceField = "_myusertypepointer";
constexpr const char* kOwnedVar = "QoLuaVar";        // registry: metatable of NewLuaOwnedVar
constexpr const char* kObjectCache = "QoLuaObject";  // registry: reference -> the object's table, weak

// A table that is being read, with the tables around it.
struct Nesting {
    const Nesting* outer;
    const void* table;
    int depth;

    bool Contains(const void* other) const { return table == other || (outer && outer->Contains(other)); }
};

int DestroyOwnedVar(lua_State* state) {
    if (auto* value = static_cast<QoLuaVar*>(luaL_testudata(state, 1, kOwnedVar))) {
        value->~QoLuaVar();
        new (value) QoLuaVar;  // a script may find this function and call it again
    }
    return 0;
}

// The object value behind an object's table, or null. Pushes nothing.
const QoLuaVar* FindObject(lua_State* state, int table) {
    lua_pushstring(state, kReferenceField);
    lua_rawget(state, table);
    const void* object = luaL_testudata(state, -1, kOwnedVar);
    lua_pop(state, 1);
    return static_cast<const QoLuaVar*>(object);
}

void PushNested(lua_State* state, const QoLuaVar& value, int depth);

void PushTable(lua_State* state, const QoLuaTable& table, int depth) {
    if (depth > kMaxDepth) luaL_error(state, kTooDeep);
    luaL_checkstack(state, LUA_MINSTACK, kTooDeep);
    lua_createtable(state, 0, static_cast<int>(table.size()));
    for (const auto& [key, value] : table) {
        const bool isNumber = key.GetKind() == QoLuaVar::kNumber || key.GetKind() == QoLuaVar::kInteger;
        if (!isNumber && key.GetKind() != QoLuaVar::kText) continue;
        PushNested(state, key, depth);
        PushNested(state, value, depth);
        lua_rawset(state, -3);
    }
}

void PushNested(lua_State* state, const QoLuaVar& value, int depth) {
    switch (value.GetKind()) {
        case QoLuaVar::kNil:
            return lua_pushnil(state);
        case QoLuaVar::kBool:
            return lua_pushboolean(state, value.ToBool());
        case QoLuaVar::kInteger:
        case QoLuaVar::kNumber:
            return lua_pushnumber(state, value.ToNumber());
        case QoLuaVar::kText:
            return lua_pushlstring(state, value.ToText().data(), value.ToText().size());
        case QoLuaVar::kObject:
            return PushUserType(state, value.ToReference());
        case QoLuaVar::kTable:
            return PushTable(state, value.ToTable(), depth + 1);
    }
}

void ReadTable(QoLuaTable& result, lua_State* state, int table, const Nesting* outer);

// The place for the entry whose key lies at the index. Null when such keys are skipped.
QoLuaVar* MakeEntry(QoLuaTable& table, lua_State* state, int key) {
    if (lua_type(state, key) == LUA_TNUMBER) return &table[lua_tonumber(state, key)];
    if (lua_type(state, key) != LUA_TSTRING) return nullptr;
    size_t length = 0;
    const char* text = lua_tolstring(state, key, &length);
    return &table[std::string(text, length)];
}

void ReadText(QoLuaVar& value, lua_State* state, int index) {
    size_t length = 0;
    const char* text = lua_tolstring(state, index, &length);
    value = lua_isnumber(state, index) ? QoLuaVar(lua_tonumber(state, index), std::string(text, length))
                                       : QoLuaVar(std::string(text, length));
}

void ReadValue(QoLuaVar& value, lua_State* state, int index, const Nesting* outer) {
    value.Clean();
    switch (lua_type(state, index)) {
        case LUA_TBOOLEAN:
            value = lua_toboolean(state, index) != 0;
            break;
        case LUA_TNUMBER:
            value = lua_tonumber(state, index);
            break;
        case LUA_TSTRING:
            ReadText(value, state, index);
            break;
        case LUA_TUSERDATA:
            if (const void* object = luaL_testudata(state, index, kOwnedVar)) {
                value = static_cast<const QoLuaVar*>(object)->ToReference();
            }
            break;
        case LUA_TTABLE:
            if (const QoLuaVar* object = FindObject(state, index)) {
                value = object->ToReference();
            } else if (!outer || !outer->Contains(lua_topointer(state, index))) {
                ReadTable(value.SetNewTable(), state, index, outer);
            }
            break;
    }
}

void ReadTable(QoLuaTable& result, lua_State* state, int table, const Nesting* outer) {
    const Nesting here{outer, lua_topointer(state, table), outer ? outer->depth + 1 : 1};
    if (here.depth > kMaxDepth) luaL_error(state, kTooDeep);
    luaL_checkstack(state, LUA_MINSTACK, kTooDeep);
    lua_pushnil(state);
    while (lua_next(state, table)) {
        const int value = lua_gettop(state);
        if (QoLuaVar* entry = MakeEntry(result, state, value - 1)) ReadValue(*entry, state, value, &here);
        lua_pop(state, 1);
    }
}

int AbsoluteIndex(lua_State* state, int index) {
    return index < 0 && index > LUA_REGISTRYINDEX ? lua_gettop(state) + index + 1 : index;
}

}  // namespace

void Push(lua_State* state, const QoLuaVar& value) {
    PushNested(state, value, 0);
}

void Push(lua_State* state, const QoLuaTable& table) {
    PushTable(state, table, 1);
}

void GetLuaVar(QoLuaVar& value, lua_State* state, int index) {
    luaL_checkstack(state, LUA_MINSTACK, kTooDeep);
    ReadValue(value, state, AbsoluteIndex(state, index), nullptr);
}

void GetLuaTable(QoLuaTable& table, lua_State* state, int index) {
    table.clear();
    if (lua_istable(state, index)) ReadTable(table, state, AbsoluteIndex(state, index), nullptr);
}

void PushUserType(lua_State* state, const std::shared_ptr<QoLuaReference>& object) {
    if (!object || !object->object) return lua_pushnil(state);
    luaL_checkstack(state, LUA_MINSTACK, kTooDeep);

    // The reference's address as a text, because some addresses don't fit into light user data.
    const QoLuaReference* address = object.get();
    lua_getfield(state, LUA_REGISTRYINDEX, kObjectCache);
    lua_pushlstring(state, reinterpret_cast<const char*>(&address), sizeof(address));
    lua_pushvalue(state, -1);
    lua_rawget(state, -3);
    if (lua_isnil(state, -1)) {
        lua_pop(state, 1);
        lua_newtable(state);
        lua_pushstring(state, kReferenceField);
        NewLuaOwnedVar(state) = QoLuaVar(object);
        lua_rawset(state, -3);
        luaL_getmetatable(state, object->className);
        lua_setmetatable(state, -2);
        lua_pushvalue(state, -2);
        lua_pushvalue(state, -2);
        lua_rawset(state, -5);
    }
    lua_replace(state, -3);
    lua_pop(state, 1);
}

void* CheckUserType(lua_State* state, int index, const char* className) {
    if (!lua_istable(state, index) || !lua_getmetatable(state, index)) return nullptr;
    luaL_getmetatable(state, className);
    const bool isOfClass = lua_rawequal(state, -1, -2);
    lua_pop(state, 2);
    if (!isOfClass) return nullptr;

    // A script can put one object's reference into another object's table.
    const QoLuaVar* object = FindObject(state, AbsoluteIndex(state, index));
    const QoLuaReference* reference = object ? object->ToReference().get() : nullptr;
    return reference && std::strcmp(reference->className, className) == 0 ? reference->object : nullptr;
}

void InitLuaStack(lua_State* state) {
    luaL_newmetatable(state, kOwnedVar);
    lua_pushcfunction(state, DestroyOwnedVar);
    lua_setfield(state, -2, "__gc");
    lua_pushboolean(state, false);
    lua_setfield(state, -2, "__metatable");

    luaL_newmetatable(state, kObjectCache);
    lua_pushstring(state, "v");
    lua_setfield(state, -2, "__mode");
    lua_pushvalue(state, -1);
    lua_setmetatable(state, -2);
    lua_pop(state, 2);
}

QoLuaVar& NewLuaOwnedVar(lua_State* state) {
    QoLuaVar* value = new (lua_newuserdata(state, sizeof(QoLuaVar))) QoLuaVar;
    luaL_getmetatable(state, kOwnedVar);
    lua_setmetatable(state, -2);
    return *value;
}

bool RunProtected(lua_State* state, lua_CFunction function, void* argument, std::string& error) {
    static int depth = 0;
    if (depth == kMaxCallDepth) {
        error = "C stack overflow";
        return false;
    }
    ++depth;
    const int status = lua_cpcall(state, function, argument);
    --depth;
    if (status == 0) return true;

    error = lua_type(state, -1) == LUA_TSTRING
                ? lua_tostring(state, -1)
                : std::string("(error object is a ") + luaL_typename(state, -1) + " value)";
    lua_pop(state, 1);
    return false;
}

}  // namespace qo_lib
