#pragma once

void ShowPveOrvikError(int error);  // a PveOrvikError; nothing for any other number
