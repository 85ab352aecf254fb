#pragma once

#include <cstdint>
#include <string>

// A row of texiao.csv: a visual effect, which is one action of an armature.
struct STeXiao {
    int id = 0;
    std::string name;  // GetTeXiaoName makes the file's name of it
    std::string action;
};

const STeXiao* ResFindTeXiao(uint32_t id);
bool ReMoveTeXiao(uint32_t id);  // has the engine drop the effect's file; false for an unknown effect
