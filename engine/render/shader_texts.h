#pragma once

#include <string>

// The whole GLSL texts of the engine's programs.
namespace engine {

// The attributes of every program, in the order of their locations.
enum Attribute { kPositionAttribute, kUvAttribute, kColorAttribute, kStyleAttribute, kAttributeCount };
constexpr const char* kAttributeNames[kAttributeCount] = {"a_position", "a_uv", "a_color", "a_style"};

// A material's text with what it is given in front of it, and with grey and glow behind it.
std::string WholeVertexText(const std::string& text);  // an empty one leaves the corners where they are
std::string WholeFragmentText(const std::string& text);

// The fragment text of the plain program for so many textures, and what it calls each of them.
std::string PlainFragmentText(size_t textureCount);
std::string PlainSampler(size_t unit);

}  // namespace engine
