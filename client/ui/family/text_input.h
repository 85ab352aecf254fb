#pragma once

enum class EFamilyText { kIntroduction, kName };

// Lets the player write a new one for his family. The server's answer closes it.
void OpenFamilyInput(EFamilyText text);
