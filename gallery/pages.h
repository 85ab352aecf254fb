/*
 * Names the pages of the gallery and pairs each with the function that fills it.
 */
#pragma once

#include "engine/tree/node.h"

namespace gallery {

constexpr engine::Size kPageSize{900, 500};

// Each fills an empty node of that size.
void BuildPictures(engine::Node& page);
void BuildTexts(engine::Node& page);
void BuildWidgets(engine::Node& page);
void BuildLists(engine::Node& page);
void BuildActions(engine::Node& page);
void BuildFigures(engine::Node& page);
void BuildWorld(engine::Node& page);

struct Page {
    const char* name;
    void (*build)(engine::Node& page);
};

// The order is that of the tabs and of turning the pages. The stored page index counts in it too.
inline constexpr Page kPages[] = {
    {"Pictures", BuildPictures}, {"Texts", BuildTexts},     {"Widgets", BuildWidgets}, {"Lists", BuildLists},
    {"Actions", BuildActions},   {"Figures", BuildFigures}, {"World", BuildWorld},
};

}  // namespace gallery
