#pragma once

#include <cstdint>

void ShowGroupUp(uint16_t groupId);  // opens the window in which a group's level is raised
