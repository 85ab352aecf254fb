#include "common/data/res_table.h"

#include <cstdarg>
#include <cstdio>

#include "common/data/language.h"
#include "common/data/resources.h"
#include "qo_lib/log.h"

using qo_lib::qoLog;

ERowResult RejectRow(const char* format, ...) {
    char reason[256];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(reason, sizeof reason, format, arguments);
    va_end(arguments);
    qoLog().Error("%s", reason);
    return kRowRejected;
}

bool CGameResTableBase::LoadById(const std::string& file, bool reload, Lookup lan, const char* lanName) {
    return Load(true, file, reload, lan, lanName);
}

bool CGameResTableBase::LoadByStr(const std::string& file, bool reload, Lookup lan, const char* lanName) {
    return Load(false, file, reload, lan, lanName);
}

bool CGameResTableBase::Load(bool byId, const std::string& file, bool reload, Lookup lan, const char* lanName) {
    m_file = file;
    qo_lib::QoCsv csv;
    if (!csv.LoadFile(file.c_str(), lan, lanName)) return false;
    const char* const keyColumn = byId ? "ID" : "STRID";
    const int header = csv.FindLineByStr(keyColumn);
    if (!csv.SetTitleLine(header)) return false;

    for (int row = header + 1; row < csv.Size(); ++row) {
        const qo_lib::QoCsvValue& cell = csv[row][keyColumn];
        Key key = byId ? Key{cell.Dword(), std::to_string(cell.Dword())} : Key{0, cell.Str()};
        if (byId ? key.id == 0 : key.text.empty()) continue;
        if (!byId) LoadStrID(key.text);

        if (reload && !Has(key)) {
            qoLog().Error("res '%s' id lan text %s not found.", file.c_str(), key.text.c_str());
            continue;
        }
        if (!reload && Has(key)) qoLog().Warning("table[%s] id[%s] has Existed!", file.c_str(), key.text.c_str());
        if (LoadRow(key, csv[row], reload) == kRowRejected) {
            qoLog().Error("CGameResTable::%s error, line = %d, id = %s, file = %s", byId ? "LoadById" : "LoadByStr",
                          row, key.text.c_str(), file.c_str());
            return false;
        }
    }
    return true;
}

bool LoadTableFile(CGameResTableBase& table, const char* file, ETexts texts, const char* error) {
    const bool translated = texts == ETexts::kTranslated;
    const CGameResTableBase::Lookup lan = LanStringFind;
    if (table.LoadById(GetLocalPath() + file, false, translated ? lan : nullptr, translated ? "table" : nullptr)) {
        return true;
    }
    qoLog().Error("%s", error ? error : ("open " + std::string(file) + " error").c_str());
    return false;
}
