#pragma once

#include <string>

#include "engine/base/color.h"

class CWidgets;
class CTagPath;

// The posts of a camp, as its windows show them. A post is a row of campWarPost.csv.

engine::Color PostColor(int post);  // white for one that the table lacks

// Its name, in its colour. Nothing changes for a post that the table lacks.
void ShowPostName(CWidgets& window, const CTagPath& text, int post);

// What it adds to its holder's heroes, for a CGameRichLabel: a line for each attribute, ended by "#". Empty for
// nothing.
std::string GetPostValue(int post);
std::string GetPostValueOrNone(int post);  // in words, where it adds nothing
