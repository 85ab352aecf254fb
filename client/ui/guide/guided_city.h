#pragma once

// The main city as the guide sees it: the places of some steps scroll with one of its layers.
class CGuidedCity {
public:
    virtual void SetParNodePos(float x) = 0;  // scrolls: 0 is the left end, and all other values are negative
    virtual float GetParNodePos() const = 0;
    // How far the layers behind move with each point of the front.
    virtual float GetCenterFactor() const = 0;
    virtual float GetBackFactor() const = 0;

protected:
    ~CGuidedCity() = default;
};
