/*
 * Gives tests a sheet of plain coloured frames, so that the colour of one point tells which frame,
 * or which part of it, is shown there. The constructor paints the frames below each other into one
 * picture, writes it together with a matching plist, and loads the sheet last, since both files
 * must exist by then. Tests derive from the class, put frames into the scene and ask for the
 * colour at a point, which takes a new picture each time.
 */
#pragma once

#include <string>

#include "engine/pictures/sheets.h"
#include "tests/engine/engine_test.h"

// An engine with a loaded sheet of five frames of 40 x 20: "red", "green", "blue", "halves" (red, then blue) and
// "rimmed" (blue in a red rim of 4, which the sheet names as its centre).
class SwatchTest : public EngineTest {
protected:
    static constexpr engine::Color kRed{255, 0, 0}, kGreen{0, 255, 0}, kBlue{0, 0, 255};

    SwatchTest() {
        const char* const names[] = {"red", "green", "blue", "halves", "rimmed"};
        engine::Image image(40, 100);
        std::string frames;
        for (int row = 0; row < 5; ++row) {
            for (int y = 0; y < 20; ++y) {
                for (int x = 0; x < 40; ++x) {
                    // The same area as the centre written to the plist below: from (4, 4), 32 wide
                    // and 12 high. Change both together.
                    const bool inside = x >= 4 && x < 36 && y >= 4 && y < 16;
                    const engine::Color colors[] = {kRed, kGreen, kBlue, x < 20 ? kRed : kBlue, inside ? kBlue : kRed};
                    image.At(x, row * 20 + y) = colors[row];
                }
            }
            frames += Key(names[row]) + "<dict>" + Key("x") + Integer(0) + Key("y") + Integer(row * 20) + Key("width") +
                      Integer(40) + Key("height") + Integer(20);
            if (row == 4) {
                frames += Key("centre") + "<array>" + Integer(4) + Integer(4) + Integer(32) + Integer(12) + "</array>";
            }
            frames += "</dict>";
        }
        WritePicture("swatches.png", image);
        WriteFile("swatches.plist", "<plist><dict>" + Key("frames") + "<dict>" + frames + "</dict></dict></plist>");
        sheet = engine::SheetHold("swatches.plist");
    }

    engine::Color Seen(engine::Vec2 point) { return ColorAt(host.Picture(), point); }

    engine::SheetHold sheet;

private:
    static std::string Key(const std::string& name) { return "<key>" + name + "</key>"; }
    static std::string Integer(int value) { return "<integer>" + std::to_string(value) + "</integer>"; }
};
