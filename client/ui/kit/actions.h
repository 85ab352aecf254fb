#pragma once

#include "engine/tree/node.h"

namespace engine {
class Armature;
}

// The small motions and measures that windows share.

engine::Armature* LvUpAction(engine::Node* node);  // a flash of light over it, which removes itself; null for none

void MoveByLayer(engine::Node& node, engine::Vec2 way, bool reverse = false, const engine::Action& then = {});
void ScaleByLayer(engine::Node& node, float factor, const engine::Action& then = {});  // fades in, or out for 0
// As a loop it fades out on its way and in on its way back, like an arrow that points somewhere.
void MoveByFade(engine::Node& node, engine::Vec2 way, bool loop, bool fadeIn = false);
void Bob(engine::Node& node, engine::Vec2 way);  // there and back forever, like an arrow at the place to tap

void scaleToWinSize(engine::Node& node);  // so that it covers the screen; nothing for one without an area

engine::Vec2 GetCenterPos(engine::Size size, engine::Vec2 corner);
// converts a point of a 960 x 640 screen to this one
engine::Vec2 GetWinCenterPos(engine::Size size, engine::Vec2 point);
engine::Vec2 GetPos(engine::Size size, engine::Vec2 point);  // a fifth further out on a tablet's screen
