#include "qo_lib/lua_call.h"

#include <cstring>

#include "qo_lib/log.h"

namespace qo_lib {
namespace {

constexpr int kMaxObjects = 4;

}  // namespace

bool QoLuaArgument::IsInput(char letter) const {
    switch (letter) {
        case 'b':
        case 'i':
            return m_inputLetter == 'b' || m_inputLetter == 'i';
        case 'f':
            return m_inputLetter == 'f' || m_inputLetter == 'i';
        default:
            return m_inputLetter == letter || m_inputLetter == kNull;
    }
}

void QoLuaArgument::Push(lua_State* state, char letter) const {
    switch (letter) {
        case 'b':
            return lua_pushboolean(state, m_number != 0);
        case 'i':
        case 'f':
            return lua_pushnumber(state, m_number);
    }
    if (!m_input) return lua_pushnil(state);
    switch (letter) {
        case 's':
            return lua_pushstring(state, static_cast<const char*>(m_input));
        case 't':
            return qo_lib::Push(state, *static_cast<const QoLuaTable*>(m_input));
        case 'p':
            return PushUserType(state, *static_cast<const std::shared_ptr<QoLuaReference>*>(m_input));
    }
}

bool QoLuaArgument::Store(lua_State* state, int index, std::string& text) const {
    switch (m_resultLetter) {
        case 'b':
            *static_cast<bool*>(m_place) = lua_toboolean(state, index);
            return lua_isboolean(state, index);
        case 'i':
            *static_cast<int*>(m_place) = QoLuaNumberToInt(lua_tonumber(state, index));
            return lua_isnumber(state, index);
        case 'f':
            *static_cast<double*>(m_place) = lua_tonumber(state, index);
            return lua_isnumber(state, index);
        case 's':
            if (lua_isstring(state, index)) text = lua_tostring(state, index);
            *static_cast<const char**>(m_place) = text.c_str();
            return lua_isstring(state, index);
        case 't':
            GetLuaTable(*static_cast<QoLuaTable*>(m_place), state, index);
            return lua_istable(state, index);
        default:
            m_storeObject(state, index, m_place);
            return true;
    }
}

std::string QoLuaCallHelper::Call(lua_State* state, std::vector<std::string>& texts) {
    std::string error;
    if (!QoLuaProtect(state, error, [this](lua_State* inner) { Run(inner); })) {
        return m_isInScript ? "error calling '" + std::string(m_function) + "' : " + error : error;
    }
    texts = std::move(m_texts);
    return m_resultError;
}

void QoLuaCallHelper::Run(lua_State* state) {
    lua_pushstring(state, m_function);  // unlike lua_getglobal, it gives the garbage collector its turn
    lua_gettable(state, LUA_GLOBALSINDEX);
    const int function = lua_gettop(state);
    if (lua_isnil(state, function)) qoLog().Warning("the scripts have no function \"%s\"", m_function);
    const char* results = PushInputs(state);
    FindPlaces(state, results);

    m_isInScript = true;
    lua_call(state, lua_gettop(state) - function, static_cast<int>(m_places.size()));
    m_isInScript = false;

    StoreResults(state, results);
}

const char* QoLuaCallHelper::PushInputs(lua_State* state) {
    const char* letter = m_signature;
    for (; *letter && *letter != ':'; ++letter) {
        if (!lua_checkstack(state, 1)) luaL_error(state, "too many arguments");
        if (!IsOption(*letter)) luaL_error(state, "invalid option (%c)", *letter);
        if (m_next == m_arguments.end() || !m_next->IsInput(*letter)) RefuseArguments(state);
        m_next++->Push(state, *letter);
    }
    return *letter ? letter + 1 : letter;
}

void QoLuaCallHelper::FindPlaces(lua_State* state, const char* letters) {
    for (; *letters; ++letters) {
        const QoLuaArgument* place = m_next == m_arguments.end() ? nullptr : m_next++;
        const bool isOption = IsOption(*letters);
        if (isOption && !(place && place->IsPlace(*letters))) RefuseArguments(state);
        m_places.push_back(isOption ? place : nullptr);
    }
    if (m_next != m_arguments.end()) RefuseArguments(state);
    if (!lua_checkstack(state, static_cast<int>(m_places.size()))) luaL_error(state, "too many results");
    m_texts.resize(m_places.size());
}

void QoLuaCallHelper::StoreResults(lua_State* state, const char* letters) {
    const int first = lua_gettop(state) - static_cast<int>(m_places.size()) + 1;
    for (size_t i = 0; i < m_places.size(); ++i) {
        if (!m_places[i]) {
            m_resultError = std::string("invalid option (") + letters[i] + ")";
        } else if (!m_places[i]->Store(state, first + static_cast<int>(i), m_texts[i])) {
            m_resultError = "wrong result type";
        }
    }
}

bool QoLuaCallHelper::IsOption(char letter) {
    return letter == 'p' ? ++m_objectCount <= kMaxObjects : std::strchr("bifst", letter) != nullptr;
}

void QoLuaCallHelper::RefuseArguments(lua_State* state) const {
    luaL_error(state, "arguments do not fit signature '%s'", m_signature);
}

}  // namespace qo_lib
