#include "common/script/game_script.h"

#include "common/model/creature/attributes.h"
#include "common/script/global_functions.h"
#include "common/script/script_random.h"
#include "common/systems/shop/shop.h"
#include "qo_lib/ini.h"
#include "qo_lib/log.h"
#include "qo_lib/lua.h"

using qo_lib::qoLog;

namespace {

bool LogReason(const qo_lib::QoLuaScript& script) {
    if (*script.GetError()) qoLog().Error("%s", script.GetError());
    return false;
}

}  // namespace

bool LoadGameScripts(qo_lib::QoLuaScript& script, std::initializer_list<const qo_lib::QoIni*> lists) {
    BindRandom(script);  // before they run: a script may keep the function in a local
    if (!script.RunFile("Lua/GameCommon.lua")) {
        qoLog().Error("Load Script 'Lua/GameCommon.lua' Error");
        return LogReason(script);
    }
    for (const qo_lib::QoIni* list : lists) {
        const qo_lib::QoSection& files = (*list)["lualist"];
        for (const qo_lib::QoEntry* file = files.FirstEntry(); file; file = files.NextEntry()) {
            if (script.RunFile(file->key.c_str())) continue;
            qoLog().Error("Load Script %s Error", file->key.c_str());
            return LogReason(script);
        }
    }
    BindGame(script);
    return true;
}

void BindGame(qo_lib::QoLuaScript& script) {
    BindRandom(script);
    SAttrValue::StaticInitScript(script);
    SCreData::StaticInitScript(script);
    CShop::StaticInitScript(script);
    RegGlobalAPI(script);
}
