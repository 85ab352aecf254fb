#pragma once

enum class EFamilyText { kIntroduction, kName };

// Lets the player enter a new text for the family. The server's answer closes it.
void OpenFamilyInput(EFamilyText text);
