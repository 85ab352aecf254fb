#pragma once

#include <string>

// The complete GLSL texts of the engine's programs.
namespace engine {

// The attributes of every program, in the order of their locations.
enum Attribute { kPositionAttribute, kUvAttribute, kColorAttribute, kStyleAttribute, kAttributeCount };
constexpr const char* kAttributeNames[kAttributeCount] = {"a_position", "a_uv", "a_color", "a_style"};

// A material's text with its declarations in front, and with grey and glow added behind it.
std::string WholeVertexText(const std::string& text);  // an empty text leaves the corners where they are
std::string WholeFragmentText(const std::string& text);

// The fragment text of the plain program for this many textures, and its name for each of them.
std::string PlainFragmentText(size_t textureCount);
std::string PlainSampler(size_t unit);

}  // namespace engine
