#pragma once

namespace engine {
class ImageView;
}

// Makes a picture of a layout the mark of a place in a ranking: a medal for the first three, a plain disc for the
// others, and the number on it. The medals lie in "res/plist/top.plist".
void ShowRankMedal(engine::ImageView& picture, int rank);
bool HasRankMedal(int rank);
