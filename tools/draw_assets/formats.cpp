/*
 * Writes the files that describe a packed picture: property lists for sheets and animations, JSON
 * for fonts. Descriptions chooses by the kind of product and returns paths with contents, without
 * writing to disk. The names of sheet and picture come from SheetPath and PicturePath alone, so
 * the references inside the files agree with the paths returned. Frames and their spots in the
 * packing are matched by index and must have the same order.
 */
#include "tools/draw_assets/formats.h"

#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#include <sstream>

namespace art {
namespace {

// Holds the frame common to all property lists. Nodes are handles into the document, so they may
// be passed by value, but are of use only as long as this object lives.
class PropertyList {
public:
    PropertyList() {
        pugi::xml_node list = m_document.append_child("plist");
        list.append_attribute("version") = "1.0";
        m_root = list.append_child("dict");
    }

    pugi::xml_node Root() const { return m_root; }
    std::string Text() const {
        std::ostringstream text;
        m_document.save(text, " ");
        return text.str();
    }

private:
    pugi::xml_document m_document;
    pugi::xml_node m_root;
};

// A dictionary in a property list has no pairs, just keys each followed by its value as the next
// sibling. Both are therefore appended together, and the value is returned to be filled or nested
// into.
pugi::xml_node Entry(pugi::xml_node dictionary, const std::string& key, const char* type) {
    dictionary.append_child("key").text() = key.c_str();
    return dictionary.append_child(type);
}

// An animation's file has the name that its sheet would have.
fs::path SheetPath(const Product& product) {
    // For an animation "fire.plist" this gives "fire_frames.plist" and, through PicturePath,
    // "fire_frames.png". Other products use their own path.
    if (product.kind != Product::kAnimation) return product.path;
    return product.path.parent_path() / (product.path.stem().string() + "_frames.plist");
}

std::string Sheet(const Product& product, const Packing& packing) {
    PropertyList list;
    Entry(Entry(list.Root(), "metadata", "dict"), "textureFileName", "string").text() =
        PicturePath(product).filename().c_str();
    const pugi::xml_node frames = Entry(list.Root(), "frames", "dict");
    for (size_t i = 0; i < product.frames.size(); ++i) {
        const Frame& frame = product.frames[i];
        const pugi::xml_node entry = Entry(frames, frame.name, "dict");
        Entry(entry, "x", "integer").text() = packing.spots[i].x;
        Entry(entry, "y", "integer").text() = packing.spots[i].y;
        Entry(entry, "width", "integer").text() = frame.width;
        Entry(entry, "height", "integer").text() = frame.height;
        // Frames without a centre get no such entry. This skips the rest of the loop, so entries
        // meant for every frame belong above it.
        if (frame.drawing.centre.empty()) continue;
        pugi::xml_node centre = Entry(entry, "centre", "array");
        for (int number : frame.drawing.centre) centre.append_child("integer").text() = number;
    }
    return list.Text();
}

// Describes the animation only by the names of its frames, in the order of the product. Their
// places are in the sheet, which is referred to by file name without a folder.
std::string Animation(const Product& product) {
    PropertyList list;
    Entry(Entry(list.Root(), "properties", "dict"), "spritesheets", "array").append_child("string").text() =
        SheetPath(product).filename().c_str();
    const pugi::xml_node animation =
        Entry(Entry(list.Root(), "animations", "dict"), product.path.stem().string() + "_effect", "dict");
    // The setting must exist, and its text is taken over as it is.
    Entry(animation, "delay", "real").text() = product.settings.at("delay").c_str();
    pugi::xml_node frames = Entry(animation, "frames", "array");
    for (const Frame& frame : product.frames) frames.append_child("string").text() = frame.name.c_str();
    return list.Text();
}

std::string Font(const Product& product, const Packing& packing) {
    rapidjson::StringBuffer text;
    rapidjson::Writer<rapidjson::StringBuffer> json(text);
    json.StartObject();
    json.Key("picture");
    json.String(PicturePath(product).filename().c_str());
    json.Key("lineHeight");
    // The first glyph sets the line height, so a font needs at least one frame.
    json.Int(product.frames.front().height);
    json.Key("spacing");
    // The setting must exist and be a number by now, as the result is not checked. A fraction is
    // cut off: 2.7 becomes 2.
    json.Int(static_cast<int>(*ToNumber(product.settings.at("spacing"))));
    json.Key("glyphs");
    json.StartObject();
    for (size_t i = 0; i < product.frames.size(); ++i) {
        const Frame& frame = product.frames[i];
        json.Key(frame.name.c_str());
        json.StartArray();
        // The order is the format: x, y, width, height.
        for (int number : {packing.spots[i].x, packing.spots[i].y, frame.width, frame.height}) json.Int(number);
        json.EndArray();
    }
    json.EndObject();
    json.EndObject();
    return std::string(text.GetString()) + "\n";
}

}  // namespace

fs::path PicturePath(const Product& product) {
    // SheetPath returns a copy, so the path of the product keeps its extension.
    return SheetPath(product).replace_extension(".png");
}

std::map<fs::path, std::string> Descriptions(const Product& product, const Packing& packing) {
    switch (product.kind) {
        case Product::kSheet:
            return {{product.path, Sheet(product, packing)}};
        case Product::kAnimation:
            return {{product.path, Animation(product)}, {SheetPath(product), Sheet(product, packing)}};
        case Product::kFont:
            return {{product.path, Font(product, packing)}};
        default:
            // Other kinds consist of the picture alone and need no description.
            return {};
    }
}

}  // namespace art
