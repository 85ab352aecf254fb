/*
 * Gives engine tests a headless engine with a running scene and a scratch folder, plus printers
 * that make failed comparisons readable. The constructor shows the scene and then runs a frame,
 * because the swap of scenes waits for one. Tests write files or pictures, run the host and read
 * pixels back by world position.
 */
#pragma once

#include <gtest/gtest.h>

#include <filesystem>
#include <ostream>

#include "engine/host/headless.h"
#include "engine/services/files.h"
#include "engine/tree/scene.h"
#include "tests/qo_lib/temporary_folder.h"

// An engine of 960 x 640 with an empty scene running. Files that a test writes come before the game's assets.
class EngineTest : public testing::Test {
protected:
    EngineTest() {
        engine::PutSearchPathFirst(folder.Path("files"));
        engine::ShowScene(scene);
        host.Frames();
    }

    std::string WriteFile(const std::string& name, const std::string& content) const {
        std::filesystem::create_directories(std::filesystem::path(folder.Path("files/" + name)).parent_path());
        return folder.Write("files/" + name, content);
    }
    // WriteFile makes the folders and an empty file, and SavePng then writes to the path it
    // returns.
    void WritePicture(const std::string& name, const engine::Image& image) const {
        ASSERT_TRUE(engine::SavePng(image, WriteFile(name, "")));
    }

    // What the player sees at a point of the world.
    static engine::Color ColorAt(const engine::Image& picture, engine::Vec2 point) {
        if (picture.IsEmpty()) return engine::kTransparent;
        // World y grows upwards but rows count from the top: in a picture 640 high, y 175 is row
        // 464.
        return picture.At(static_cast<int>(point.x), picture.height - 1 - static_cast<int>(point.y));
    }

    // Must stay above host, which takes a path from it while being built.
    TemporaryFolder folder;
    engine::Headless host{TOLVARNE_ASSETS, folder.Path("writable"), {960, 640}};
    engine::Ref<engine::Scene> scene = engine::create<engine::Scene>();
};

namespace engine {

inline void PrintTo(Vec2 v, std::ostream* out) {
    *out << '(' << v.x << ", " << v.y << ')';
}
inline void PrintTo(Size s, std::ostream* out) {
    *out << s.width << " x " << s.height;
}
inline void PrintTo(const Rect& r, std::ostream* out) {
    *out << '(' << r.x << ", " << r.y << ", " << r.width << ", " << r.height << ')';
}
// The plus signs promote to int, so that channels print as numbers and not as characters.
inline void PrintTo(Color c, std::ostream* out) {
    *out << '{' << +c.r << ", " << +c.g << ", " << +c.b << ", " << +c.a << '}';
}

}  // namespace engine
