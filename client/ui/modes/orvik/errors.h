#pragma once

// What the player is told for an OrvikError. Without fights left he is offered another one.
void ShowOrvikError(int error);
