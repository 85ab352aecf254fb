#pragma once

class CGameNpc;
class CMap;

// How fighters enter a battle that the client runs. Each waits at its station, beyond the edge of the screen and with
// its AI switched off, until the battle's screen leads it in.

// In the slots 1 to 5, from the front to the back. False, and nothing has changed, for any other.
bool AddHero(CMap& map, CGameNpc& hero, int slot);
void AddEnemy(CMap& map, CGameNpc& enemy, int slot);
void ReturnHero(CGameNpc& hero);  // back to its station for the next wave, with its current hit points

// A stage's enemies come in waves, which count from 1. A wave is a group of the encounter that has any: the second may
// be the third group, with its drops and its entry formulas.
int CountWaves(const CMap& map);  // 0 without an encounter
void AddEnemyWave(CMap& map, int wave);
