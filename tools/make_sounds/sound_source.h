#pragma once

#include <memory>

#include "tools/make_sounds/instrument.h"

namespace sounds {

constexpr size_t kStep = 32;  // samples between two looks at envelope, pitch and filter

// What sounds in a layer, before its envelope.
class Source {
public:
    virtual ~Source() = default;
    virtual void Tune(double frequency, double brightness) = 0;  // every kStep samples
    virtual float Next() = 0;
};

// The layer must outlive it. Another seed gives another grain of noise.
std::unique_ptr<Source> MakeSource(const Layer& layer, double frequency, uint32_t seed);

}  // namespace sounds
