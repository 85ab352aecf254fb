/*
 * Keeps the table of fonts, the chosen font and the state of a font switch in two file-wide
 * structs. LoadFonts fills the first from the table and the saved setting, and the getters answer
 * from it. The second is separate, so that unloading or reloading the fonts leaves a switch in
 * progress untouched.
 */
#include "client/core/fonts.h"

#include "client/core/client_config.h"
#include "common/data/res_table.h"
#include "engine/services/files.h"
#include "engine/services/settings.h"
#include "engine/services/system_log.h"
#include "engine/tree/node.h"

namespace {

constexpr char kFontTable[] = "fontinfo.csv";
constexpr char kFontSetting[] = "FONTID";
constexpr uint16_t kDefaultFont = 1;
constexpr char kDefaultFontPath[] = "res/plist/font/simplified/";

const Column<SFontInfo> kColumns[] = {
    {"ID", &SFontInfo::id},       {"name", &SFontInfo::name},     {"path", &SFontInfo::path},
    {"plist", &SFontInfo::plist}, {"prefix", &SFontInfo::prefix}, {"activity", &SFontInfo::activity},
};

using CFontInfoTable = CColumnTable<SFontInfo, kColumns>;

struct Fonts {
    std::unique_ptr<CFontInfoTable> table;
    uint16_t chosen = kDefaultFont;
    std::string path = kDefaultFontPath;
} g_fonts;

struct FontSwitch {
    bool underWay = false;
    bool over = false;
    bool autoLogin = false;
    engine::Ref<engine::Node> cover;
} g_switch;

}  // namespace

void LoadFonts() {
    UnloadFonts();
    if (engine::FileExists(kFontTable)) {
        g_fonts.table = std::make_unique<CFontInfoTable>();
        if (!g_fonts.table->LoadById(kFontTable)) {
            engine::SystemLog("open fontinfo.csv error");
            // A table that failed to load is dropped, so sureFont reports false just as for a
            // missing file.
            g_fonts.table.reset();
        }
    }
    LoadFontID();
}

void UnloadFonts() {
    // Assigning a fresh struct frees the table and also puts the choice back to font 1 and the
    // path to the default folder.
    g_fonts = {};
}

bool sureFont() {
    return g_fonts.table != nullptr;
}

const SFontInfo* GetFontInfo(uint16_t id) {
    return FindRow(g_fonts.table, id);
}

const std::vector<const SFontInfo*>& GetAllFontInfo() {
    return AllRows(g_fonts.table);
}

void LoadFontID() {
    g_fonts.chosen = static_cast<uint16_t>(engine::Settings().Integer(kFontSetting, kDefaultFont));
    const SFontInfo* font = GetFontInfo(g_fonts.chosen);
    // A saved id without a row stays the chosen id, but the default folder is used and
    // GetMessagePrefix gives an empty prefix.
    setFontPath(font ? font->path : kDefaultFontPath);
}

// The folder isn't changed here: GetFontPath gives the old one until LoadFontID runs. The flush
// writes the choice out at once, since a restart follows.
void saveFontID(uint16_t id) {
    g_fonts.chosen = id;
    engine::Settings().SetInteger(kFontSetting, id);
    engine::Settings().Flush();
}

uint16_t GetFontID() {
    return g_fonts.chosen;
}

void setFontPath(std::string folder) {
    CheckFullPath(folder);
    g_fonts.path = std::move(folder);
}

const std::string& GetFontPath() {
    return g_fonts.path;
}

std::string GetMessagePrefix() {
    const SFontInfo* font = GetFontInfo(g_fonts.chosen);
    return font ? font->prefix : std::string();
}

void setChangeFont(bool on) {
    g_switch.underWay = on;
}

bool GetChangeFont() {
    return g_switch.underWay;
}

void setChangeOver(bool on) {
    g_switch.over = on;
}

bool GetChangeOver() {
    return g_switch.over;
}

void setAutoLogin(bool on) {
    g_switch.autoLogin = on;
}

bool GetAutoLogin() {
    return g_switch.autoLogin;
}

void setNode(engine::Node* cover) {
    g_switch.cover = engine::Ref<engine::Node>(cover);
}

engine::Node* GetNode() {
    return g_switch.cover.Get();
}

void ForgetFontSwitch() {
    // This also lets go of the reference to the cover, which may be the last one.
    g_switch = {};
}
