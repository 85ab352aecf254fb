/*
 * Dresses a node as a card; children with a z from 0 to 3 lie between ground and frame.
 */
#include "client/ui/kit/card.h"

#include "engine/pictures/nine_slice.h"

using namespace engine;

void MakeCard(Node& node, Size size) {
    node.SetSize(size);
    node.Put<NineSlice>(At(node.Middle()).Z(-1), "ui_01.png", size);
    node.Put<NineSlice>(At(node.Middle()).Z(4), "rim_09.png", size);
}
