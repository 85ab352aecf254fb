#pragma once

// Shows the text for an OrvikError. When no fights are left, the player can buy another one.
void ShowOrvikError(int error);
