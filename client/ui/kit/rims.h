#pragma once

#include <string>

// The frames that the scripts choose for a quality and a camp. Empty, and logged, when the script fails.

std::string GetItemRim(int color, int camp);
std::string GetBevelItemRim(int color, int camp);
std::string GetHeadRim(int colorLevel, int camp);
