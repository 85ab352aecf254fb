#pragma once

#include <string>

constexpr char kLogoPicture[] = "res/tolvarne.png";

std::string GetUpdatePath();  // the folder that resource updates are unpacked into, without a closing separator

// The files of a model or an effect, from its bare name.
std::string GetNpcFileName(const std::string& name);
void GetNpcFileNames(const std::string& name, std::string& json, std::string& atlas);
std::string GetNpcSprite(const std::string& name);
std::string GetTeXiaoName(const std::string& name);
