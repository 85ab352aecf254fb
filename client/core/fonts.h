#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace engine {
class Node;
}

// The font that the player has chosen, which also decides the language. The choice outlasts the process; it is read
// before the client starts, and a new one takes effect with the next start.

struct SFontInfo {
    uint32_t id = 0;
    std::string name;
    std::string path;      // the folder of the sheets that have writing in them
    std::string plist;     // a sheet that is loaded while the font is chosen
    std::string prefix;    // of the language files
    std::string activity;  // the folder of the activities' pictures
};

void LoadFonts();  // reads "fontinfo.csv" again, then the choice; without the table the game uses its default language
void UnloadFonts();
bool sureFont();                                        // whether there is a table
const SFontInfo* GetFontInfo(uint16_t id);              // or null
const std::vector<const SFontInfo*>& GetAllFontInfo();  // in file order

void LoadFontID();
void saveFontID(uint16_t id);
uint16_t GetFontID();
void setFontPath(std::string folder);
const std::string& GetFontPath();  // ends in "/"
std::string GetMessagePrefix();

// A switch of the font restarts the client and logs in again. These outlast the restart.
void setChangeFont(bool on);  // a switch is in progress
bool GetChangeFont();
void setChangeOver(bool on);  // it has logged in again
bool GetChangeOver();
void setAutoLogin(bool on);  // the start scene should log in by itself
bool GetAutoLogin();
void setNode(engine::Node* cover);  // what hides the game meanwhile; kept alive until it is replaced
engine::Node* GetNode();
void ForgetFontSwitch();  // all four
