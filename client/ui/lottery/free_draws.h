#pragma once

#include <cstdint>

class CGameUser;

// A free draw of that kind has been there for a while: its buttons pulse, and the city's treasury is marked.
bool HasWaitingDraw(const CGameUser& user, uint8_t kind);
