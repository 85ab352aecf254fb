#pragma once

#include <cstdint>
#include <string>

#include "engine/tree/node.h"

class CMapScene;
struct SDamageData;
struct SDamageDataEvent;

// What rises over a figure: damages, heals, misses, and the badge of a kill. All three do nothing without the figure.

void ShowDamage(CMapScene& scene, const SDamageDataEvent& event);                   // and the victim's hit points
void ShowDamage(CMapScene& scene, uint32_t creatureId, const SDamageData& damage);  // of a lane fight that is replayed
void ShowKill(CMapScene& scene, uint32_t killerId);

// Lets a picture rise and fade in the creature layer, at a place where it covers no other picture.
void Rise(CMapScene& scene, const engine::Ref<engine::Node>& picture, const engine::Placement& from, engine::Vec2 way);

// A text that rises over a figure, in the game's font or in one whose letters are pictures, depending on the settings.
engine::Ref<engine::Node> MakeRisingText(const std::string& text, engine::Color color, const char* pictureFont);
