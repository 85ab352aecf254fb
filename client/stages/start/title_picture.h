#pragma once

#include "engine/pictures/sprite.h"

constexpr const char* kLoginSheet = "res/plist/userzhuce.plist";  // the frames of the title screen and its windows

// The logo over the land, with wandering sunbeams and rising motes. Without the shader or one
// of its frames it stands still. Load the sheets first.
class CTitlePicture : public engine::Sprite {
public:
    CTitlePicture();

    void update(float seconds) override;

private:
    float m_phase = 0;
};
