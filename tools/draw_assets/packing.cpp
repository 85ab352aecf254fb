/*
 * Decides where each frame of a product goes in its picture. Pack sets pictures and strips in one
 * row without margins, and has other kinds packed closely, with a margin around each frame. The
 * close packing tries growing widths until the result is no higher than the width tried. A picture
 * beyond the longest side fails the run, but is still returned, so callers have to ask HasFailed.
 */
#include "tools/draw_assets/packing.h"

#include <algorithm>
#include <numeric>

namespace art {
namespace {

constexpr int kLongestSide = 2048;
constexpr int kMargin = 2;

// Needs at least one frame, whose size holds for all. Three cells of 40x30 get x = 0, 40 and 80 in
// a picture of 120x30.
Packing SideBySide(const Product& product) {
    Packing packing;
    const Frame& first = product.frames.front();
    packing.height = first.height;
    for (const Frame& frame : product.frames) {
        if (frame.width != first.width || frame.height != first.height) Fail(frame.where, "cells differ in size");
        packing.spots.push_back({packing.width, 0});
        packing.width += frame.width;
    }
    return packing;
}

// The tallest frame first, each as high up as possible below those before it.
Packing Stacked(const std::vector<Frame>& frames, int width) {
    std::vector<size_t> order(frames.size());
    std::iota(order.begin(), order.end(), 0);
    std::stable_sort(order.begin(), order.end(),
                     [&](size_t a, size_t b) { return frames[a].height > frames[b].height; });

    Packing packing{0, 0, kMargin, std::vector<Spot>(frames.size())};
    std::vector<int> filled(width);  // how far down, for each column
    for (size_t index : order) {
        const int columns = frames[index].width + 2 * kMargin;
        Spot best = {0, -1};
        for (int x = 0; x + columns <= width; ++x) {
            // One column further left is as high or higher here, so nothing is lost by skipping,
            // and much searching is saved.
            if (x > 0 && filled[x] == filled[x - 1]) continue;
            const int y = *std::max_element(filled.begin() + x, filled.begin() + x + columns);
            if (best.y < 0 || y < best.y) best = {x, y};
        }
        const int bottom = best.y + frames[index].height + 2 * kMargin;
        std::fill_n(filled.begin() + best.x, columns, bottom);
        packing.spots[index] = {best.x + kMargin, best.y + kMargin};
        packing.width = std::max(packing.width, best.x + columns);
        packing.height = std::max(packing.height, bottom);
    }
    return packing;
}

// The narrowest that is no higher than it may be wide.
Packing Compact(const std::vector<Frame>& frames) {
    int widest = 0;
    for (const Frame& frame : frames) widest = std::max(widest, frame.width + 2 * kMargin);
    for (int width = 128;; width *= 2) {
        if (width < widest) continue;
        Packing packing = Stacked(frames, width);
        // At the longest side the result is taken even when it is too high, which ends the loop
        // and leaves the complaint to Pack.
        if (packing.height <= width || width >= kLongestSide) return packing;
    }
}

}  // namespace

Packing Pack(const Product& product) {
    const bool plain = product.kind == Product::kPicture || product.kind == Product::kStrip;
    Packing packing = plain ? SideBySide(product) : Compact(product.frames);
    if (std::max(packing.width, packing.height) > kLongestSide) {
        Fail(product.where, "the frames need " + ToText(packing.width) + "x" + ToText(packing.height) +
                                " pixels, and no side may exceed " + ToText(kLongestSide));
    }
    return packing;
}

}  // namespace art
