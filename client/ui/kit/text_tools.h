#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/widgets/text.h"

struct SExprContent;

// Small tools for texts, and for the nodes that show them.

std::string numToThreeString(uint64_t number);                             // "1,234,567"
std::string LevelText(int level);                                          // "Lv 12"
std::string Labelled(const std::string& label, const std::string& value);  // "Price: 1,200"
engine::Color CountColor(int64_t owned, int64_t needed);                   // green when it is enough, else red
std::string GetPointNum(int count);                                        // this many dots
bool displayPoint(float value);                                            // it has a fractional part
// Splits a text into pieces of this many bytes, with a line break after each. With length 0 the text stays unchanged.
std::string myWrap(std::string_view text, size_t length);

// The key under which the settings keep the version that was downloaded from an address; empty for none.
std::string keyOfDownloadedVersion(const std::string& address);

// Replaces the formulas between two "$" with their values. A formula without a value stays unchanged.
void Expr_ReplaceStr(std::string& text, const SExprContent& context);

// Texts side by side in one node, which is anchored in its middle. Null entries are left out.
engine::Ref<engine::Node> CreateMutilNode(const std::vector<engine::Ref<engine::Text>>& texts);  // null for no list
engine::Ref<engine::Node> CreateSecLabel(const engine::Ref<engine::Text>& first,                 // null for no first
                                         const engine::Ref<engine::Text>& second);

void CopyNode(const engine::Node& from, engine::Node& to);  // position, anchor, z and scale
void setNodeOpacity(engine::Node& node, uint8_t opacity);   // and that of all below it
