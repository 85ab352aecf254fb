/*
 * Declares the plain row types of the family level and emblem tables and the lookups that return a
 * pointer to a constant row.
 */
#pragma once

#include <cstdint>
#include <string>

// A row of familylevelup.csv.
struct SFamilyUpLevelInfo {
    uint32_t level = 0;
    int needExp = 0;
    uint16_t maxMembers = 0;
    uint16_t perExp = 0;
    uint8_t worshipCount = 0;
};

// A row of familyemblem.csv.
struct SFamilyEmblemInfo {
    uint32_t id = 0;
    std::string picture;
};

const SFamilyUpLevelInfo* ResFindFamilyUpLevelInfo(uint32_t level);
const SFamilyEmblemInfo* ResFindFamilyEmblemInfo(uint32_t id);
