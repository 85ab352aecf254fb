#pragma once

#include <string>

#include "engine/widgets/button.h"

class CGameRichLabel;

// What the tip box and the confirmation have in common: a frame in the screen's middle, a text, buttons along its foot.

constexpr engine::Size kMessageSize{400, 240};

engine::Node& PutMessageFrame(engine::Node& box, const char* frame, bool darkPanel);

// A long text, such as a server's, is set smaller, so that it leaves the buttons free.
void SetMessageText(CGameRichLabel& label, const std::string& text, float fontSize);

engine::Button& PutMessageButton(engine::Node& frame, float x);
void SetCaption(engine::Button& button, const std::string& caption, const engine::TextStyle& style);
