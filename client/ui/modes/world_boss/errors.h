#pragma once

// Tells the player an EWorldBossError; nothing for another code.
void ShowWorldBossError(int error);
