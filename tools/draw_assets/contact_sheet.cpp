/*
 * Lays out frames with their names in rows and draws them into one bitmap. The first pass gives
 * each frame a place and collects the labels, because the size of the sheet is known only after
 * the last frame. Then the sheet is painted with all labels at once, and the frames are drawn one
 * by one and copied in.
 */
#include "tools/draw_assets/contact_sheet.h"

#include <algorithm>
#include <sstream>

namespace art {
namespace {

constexpr int kWidth = 1500;
constexpr int kGap = 10;
constexpr int kLabelHeight = 16;
constexpr int kLetterWidth = 6;

}  // namespace

Bitmap ContactSheet(const std::vector<Product>& products, const std::string& part, double zoom) {
    pugi::xml_document labels;
    // Each entry holds a cell, its left and top, and its frame, which stays in "products".
    std::vector<std::tuple<Bitmap, int, int, const Frame*>> cells;
    int x = kGap;
    int y = kGap;
    int right = kWidth;
    int bottom = kGap;
    for (const Product& product : products) {
        for (const Frame& frame : product.frames) {
            if (frame.name.find(part) == frame.name.npos) continue;
            // Fractions are cut off, but each side keeps at least one pixel, which Put needs.
            Bitmap cell(std::max(1.0, frame.width * zoom), std::max(1.0, frame.height * zoom));
            const int width = std::max<int>(cell.width, frame.name.size() * kLetterWidth);
            // A cell wider than the sheet gets a row of its own, and "right" grows to hold it.
            if (x + width > kWidth) {
                x = kGap;
                y = bottom;
            }
            pugi::xml_node label = labels.append_child("text");
            label.append_attribute("x") = x;
            // SVG places text by its baseline, here 5 pixels above the picture.
            label.append_attribute("y") = y + kLabelHeight - 5;
            label.text() = frame.name.c_str();
            right = std::max(right, x + width);
            // The tallest cell so far decides where the next row starts: at y = 10, a cell 50 high
            // gives 10 + 16 + 50 + 10 = 86.
            bottom = std::max(bottom, y + kLabelHeight + cell.height + kGap);
            cells.emplace_back(std::move(cell), x, y + kLabelHeight, &frame);
            x += width + kGap;
        }
    }

    const auto backdrop = [](int width, int height, const std::string& content) {
        return "<svg xmlns='http://www.w3.org/2000/svg' width='" + ToText(width) + "' height='" + ToText(height) +
               "' font-family='Noto Sans CJK SC' font-size='11' fill='#dde'>"
               "<rect width='100%' height='100%' fill='#4a4e58'/>" +
               content + "</svg>";
    };
    std::ostringstream names;
    // Unlike save(), print() adds no XML declaration, which could not stand inside the SVG. It
    // also escapes special characters in the names.
    labels.print(names);
    Bitmap sheet(right, bottom);
    sheet.Paint(backdrop(right, bottom, names.str()), "names");
    for (auto& [cell, left, top, frame] : cells) {
        // Put replaces pixels instead of blending them, so a cell needs its own backdrop, or
        // transparent parts would become holes in the sheet.
        cell.Paint(backdrop(cell.width, cell.height, ""), frame->where);
        cell.Paint(frame->drawing.svg, frame->where);
        sheet.Put(cell, left, top, 0);
    }
    return sheet;
}

}  // namespace art
