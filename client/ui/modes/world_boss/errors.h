#pragma once

// Shows the text for an EWorldBossError. Does nothing for other codes.
void ShowWorldBossError(int error);
