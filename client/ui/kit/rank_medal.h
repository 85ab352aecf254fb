#pragma once

namespace engine {
class ImageView;
}

// Makes a picture of a layout the mark for a rank: a medal for the first three, a plain disc for the others, and the
// number on it. The medals are in "res/plist/top.plist".
void ShowRankMedal(engine::ImageView& picture, int rank);
bool HasRankMedal(int rank);
