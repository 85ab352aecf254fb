#pragma once

#include <cstdint>
#include <string>

namespace qo_lib {
class QoEntry;
class QoIni;
}  // namespace qo_lib

// Reads the shared settings, the language texts and the shared tables. It stops at the first failure, which is logged.
// The path ends with its separator. The ini (game_special.ini) is borrowed until ResourceExit, and GameExpr() must be
// ready. The prefix is put before the names of the language files.
bool ResourceInit(const char* path, qo_lib::QoIni& ini, const std::string& messagePrefix);
// Frees tables and texts, also after a failed start. Pointers to rows and texts become invalid.
void ResourceExit();

std::string GetLocalPath();
qo_lib::QoIni* GetGameSpecialIni();  // null outside ResourceInit and ResourceExit
// An entry of that ini, to be converted to a number or a text. What is missing reads as 0 or empty, and is logged once.
const qo_lib::QoEntry& GetSpecialSetting(const char* section, const char* key);

struct SLotteryInfo {
    uint8_t freeGoldDraws = 0;  // a day
    uint32_t goldWait = 0;      // between free draws
    int goldPrice = 0;
    int goldPriceTen = 0;
    uint32_t diamondWait = 0;
    int diamondPrice = 0;
    int diamondPriceTen = 0;
    int transformMin = 0;
    int transformMax = 0;
};

int GetCodeVersion();
int GetRoleMaxLevel();
std::string GetLevelBp();  // a formula: the stamina that the player's level adds
int GetBaseBp();
int GetMaxBp();
int GetBuyBPCount();  // stamina for one purchase
uint32_t GetDefHead();
float GetHpToFuryRate();
SLotteryInfo GetLottery();
int GetRaidsId();  // the item id of the sweep ticket
int GetRaidCount();

extern int CROSS_DAY_HOUR;  // when the game's day begins
extern bool g_bNeedClearGroupLuck;

int RandomNumber(int lowest, int highest);  // both included
int GetMonthDays(int year, int month);      // month: 1 to 12
// The text, cut after this many characters. usedBytes is only set when something was cut.
std::string GetUTF8PartString(const char* text, unsigned length, int maxCharacters, int& usedBytes);
