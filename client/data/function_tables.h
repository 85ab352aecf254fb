#pragma once

#include <cstdint>
#include <string>
#include <vector>

// A row of openfunc.csv: the level at which a function of the game opens.
struct SOpenFunc {
    int id = 0;
    std::string text;
    uint8_t textType = 0;
    uint8_t level = 0;
};

// A row of funcinto.csv: the text behind a function's help button.
struct SFuncIntro {
    uint8_t id = 0;
    std::string intro;
};

const SOpenFunc* ResFindLvOpenFunc(uint32_t id);
const SFuncIntro* ResFindFuncIntro(uint8_t id);
const std::vector<const SFuncIntro*>& ResAllFuncIntro();
