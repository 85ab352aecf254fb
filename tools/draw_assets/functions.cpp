/*
 * Provides the functions that formulas can call, from arithmetic to colours, gradients and
 * filters. Call finds the name in a table, checks the number of arguments and passes them on in an
 * In, which reads texts as numbers or colours on demand. Results are texts again, so calls can be
 * nested. Gradients and filters go to the Definitions of the scope, and the formula gets their
 * url. Faults are noted in the context while the calculation goes on with a substitute.
 */
#include "tools/draw_assets/functions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <cstdio>

namespace art {
namespace {

using Colour = std::array<double, 4>;  // red, green, blue and opacity, 0 to 255

// Light is warm and shadow is violet: plain white and black would turn every shade grey.
constexpr Colour kLight = {255, 252, 236, 255};
constexpr Colour kShadow = {18, 8, 28, 255};
constexpr double kDegree = M_PI / 180;
// An upper limit like the others: a call with more arguments is rejected.
constexpr size_t kAny = 99;

// The arguments of one call, read as what the function needs.
struct In {
    const Arguments& texts;
    Context& context;

    double operator[](size_t i) const { return context.Number(texts[i]); }

    Colour ColourAt(size_t i) const { return ColourOf(texts[i]); }
    // Takes a palette name or a colour as "#rrggbb" or "#rrggbbaa". Without opacity it is opaque:
    // "#336699" gives 51, 102, 153, 255.
    Colour ColourOf(const std::string& name) const {
        const auto named = context.scope.palette->find(name);
        std::string hex = named == context.scope.palette->end() ? name : named->second;
        if (hex.size() == 7) hex += "ff";
        // With only hex digits left, std::stoi below cannot throw.
        if (hex.size() != 9 || hex[0] != '#' || hex.find_first_not_of("0123456789abcdefABCDEF", 1) != hex.npos) {
            context.Fault("\"" + name + "\" is no colour");
            return {};
        }
        Colour colour;
        for (size_t i = 0; i < 4; ++i) colour[i] = std::stoi(hex.substr(1 + 2 * i, 2), nullptr, 16);
        return colour;
    }

    std::string Define(const std::string& tag, const std::string& rest) const {
        Definitions* definitions = context.scope.definitions;
        return definitions ? definitions->Add(tag, rest) : context.Fault("gradients and filters belong in templates");
    }
};

// Writes all four channels, in the form that ColourOf reads, so one colour function can feed
// another.
std::string Hex(const Colour& colour) {
    std::string text = "#";
    for (double channel : colour) {
        char digits[3];
        // Clamping comes before the conversion, as a channel may have been calculated beyond its
        // range. Adding 0.5 rounds: 127.5 becomes 128, "80".
        std::snprintf(digits, sizeof digits, "%02x", static_cast<uint8_t>(std::clamp(channel, 0.0, 255.0) + 0.5));
        text += digits;
    }
    return text;
}

// Moves the first channels by "share" of the way to the other colour. With 3 channels the opacity
// stays as it was: half way from opaque black to kLight is 127.5, 126, 118, or "#807e76ff".
std::string Mix(Colour from, const Colour& to, double share, size_t channels) {
    for (size_t i = 0; i < channels; ++i) from[i] += (to[i] - from[i]) * share;
    return Hex(from);
}

std::string Alpha(In in) {
    Colour colour = in.ColourAt(0);
    // Scales the opacity that the colour already has: 128 times 0.5 is 64. Hex caps the result if
    // the factor is too large.
    colour[3] *= in[1];
    return Hex(colour);
}

// Stops are spread evenly, except for those that at() has placed.
std::string Gradient(In in, const std::string& tag, const std::string& attributes) {
    // The bracket closes the opening tag, which Definitions::Add leaves open.
    std::string rest = attributes + ">";
    for (size_t i = 0; i < in.texts.size(); ++i) {
        // at() joins a colour and its offset with this sign, and leaves checking the colour to
        // this function.
        const std::vector<std::string> stop = Split(in.texts[i], '@');
        // Three stops get 0, 0.5 and 1. A placed stop still counts for the others. The table
        // demands two stops, so the divisor is not 0.
        const std::string offset = stop.size() > 1 ? stop[1] : ToText(i / (in.texts.size() - 1.0));
        rest += "<stop offset='" + offset + "' stop-color='" + Hex(in.ColourOf(stop[0])) + "'/>";
    }
    return in.Define(tag, rest);
}

// The region is fixed and large because SVG's default one ends a tenth beyond the shape and would
// cut off wide blurs. Without the sRGB setting, filters would calculate in linear light and shift
// the colours.
std::string Filter(In in, const std::string& steps) {
    return in.Define("filter",
                     "filterUnits='userSpaceOnUse' x='-4000' y='-4000' width='8000' height='8000' "
                     "color-interpolation-filters='sRGB'>" +
                         steps);
}

// The shape's silhouette, moved down by the first argument, blurred by the second, in the colour of the third.
std::string Silhouette(In in, const std::string& keep) {
    // The blurred silhouette is kept as "s" and the flood of colour is cut with it. With "in" the
    // colour stays where the silhouette is, with "out" where it is not.
    return "<feOffset in='SourceAlpha' dy='" + ToText(in[0]) + "'/><feGaussianBlur stdDeviation='" + ToText(in[1]) +
           "' result='s'/><feFlood flood-color='" + Hex(in.ColourAt(2)) + "'/><feComposite in2='s' operator='" + keep +
           "'/>";
}

// Depends on nothing but its arguments, so a picture comes out the same in every run. The result
// goes from 0 to 0.9999.
std::string Random(In in) {
    uint32_t state = 2166136261u;
    for (const std::string& text : in.texts) {
        // The comma marks where an argument ends: "1", "23" and "12", "3" give different
        // sequences.
        for (unsigned char c : text + ",") {
            state = (state ^ c) * 0x9e3779b1u;
            state ^= state >> 15;
        }
    }
    return ToText(state % 10000 / 10000.0);
}

std::string Pick(In in) {
    // A negative number must not reach the conversion to size_t below.
    if (in[0] < 1) return in.context.Fault("pick counts from 1");
    // Counts round and round: with three choices, 4 is (4 - 1) % 3 = 0, the first again. Fractions
    // are cut off, so 2.7 picks the second.
    return in.texts[1 + static_cast<size_t>(in[0] - 1) % (in.texts.size() - 1)];
}

std::string Pad(In in) {
    // 7 padded to 3 becomes "007". A text that is long enough gives zero or less here and stays
    // whole, and more than 9 zeros are never added.
    const double zeros = std::clamp(in[1] - in.texts[0].size(), 0.0, 9.0);
    return std::string(static_cast<size_t>(zeros), '0') + in.texts[0];
}

struct Function {
    std::string_view name;
    size_t fewest;
    size_t most;
    // A plain function pointer, so the lambdas in the table capture nothing and get everything
    // through In.
    std::string (*call)(In);
};

// clang-format off
const Function kFunctions[] = {
    {"min",    2, 2,    [](In in) { return ToText(std::min(in[0], in[1])); }},
    {"max",    2, 2,    [](In in) { return ToText(std::max(in[0], in[1])); }},
    {"abs",    1, 1,    [](In in) { return ToText(std::abs(in[0])); }},
    {"floor",  1, 1,    [](In in) { return ToText(std::floor(in[0])); }},
    {"pow",    2, 2,    [](In in) { return in.context.Result(std::pow(in[0], in[1])); }},
    {"sin",    1, 1,    [](In in) { return ToText(std::sin(in[0] * kDegree)); }},
    {"cos",    1, 1,    [](In in) { return ToText(std::cos(in[0] * kDegree)); }},
    {"rand",   1, kAny, Random},
    {"if",     3, 3,    [](In in) { return in.texts[IsTrue(in.texts[0]) ? 1 : 2]; }},
    {"pick",   2, kAny, Pick},
    {"pad",    2, 2,    Pad},
    {"light",  2, 2,    [](In in) { return Mix(in.ColourAt(0), kLight, in[1], 3); }},
    {"dark",   2, 2,    [](In in) { return Mix(in.ColourAt(0), kShadow, in[1], 3); }},
    {"mix",    3, 3,    [](In in) { return Mix(in.ColourAt(0), in.ColourAt(1), in[2], 4); }},
    {"alpha",  2, 2,    Alpha},
    {"at",     2, 2,    [](In in) { return in.texts[0] + "@" + ToText(in[1]); }},
    {"down",   2, kAny, [](In in) { return Gradient(in, "linearGradient", "x2='0' y2='1'"); }},
    {"across", 2, kAny, [](In in) { return Gradient(in, "linearGradient", ""); }},
    {"slant",  2, kAny, [](In in) { return Gradient(in, "linearGradient", "y2='1'"); }},
    {"radial", 2, kAny, [](In in) { return Gradient(in, "radialGradient", ""); }},
    {"ball",   2, kAny, [](In in) { return Gradient(in, "radialGradient", "cx='.38' cy='.3' r='.75'"); }},
    {"blur",   1, 1,    [](In in) { return Filter(in, "<feGaussianBlur stdDeviation='" + ToText(in[0]) + "'/>"); }},
    {"shadow", 3, 3,    [](In in) { return Filter(in, Silhouette(in, "in") + "<feComposite in='SourceGraphic'/>"); }},
    {"inner",  3, 3,    [](In in) {
         // The colour lies where the lowered silhouette is missing, and "atop" keeps it only on
         // the shape itself, which leaves a shade along its inner edge.
         return Filter(in, Silhouette(in, "out") + "<feComposite in2='SourceGraphic' operator='atop'/>"); }},
};
// clang-format on

}  // namespace

// Later faults are often consequences of the first, so only that is kept. The "1" reads as a
// number and lets the calculation run to its end.
std::string Context::Fault(const std::string& what) {
    if (fault.empty()) fault = what;
    return "1";
}

double Context::Number(const std::string& value) {
    const std::optional<double> number = ToNumber(value);
    if (!number) Fault("\"" + value + "\" is no number");
    return number.value_or(1);
}

// Catches what has no finite value, such as 1 / 0 or the root of a negative number through pow.
std::string Context::Result(double number) {
    return std::isfinite(number) ? ToText(number) : Fault("the result is no number");
}

std::string Call(const std::string& name, const Arguments& arguments, Context& context) {
    for (const Function& function : kFunctions) {
        if (function.name != name) continue;
        // The functions index their arguments without checking, so these limits must match what
        // they read.
        if (arguments.size() < function.fewest || arguments.size() > function.most) {
            return context.Fault("wrong number of arguments for " + name);
        }
        // All arguments have been worked out by now, so a fault in the branch that "if" does not
        // choose counts too.
        return function.call({arguments, context});
    }
    return context.Fault("unknown function \"" + name + "\"");
}

}  // namespace art
