#pragma once

namespace engine {
class ScrollView;
class Text;
}  // namespace engine
class CItemInstance;
struct CItemBaseClass;

bool OpensInTens(const CItemBaseClass& item);
bool IsForSale(const CItemBaseClass& item);  // else nobody needs its price

// What an item is good for, in place of what the view has shown before: the attributes of a piece of equipment, and for
// all else its words, which look like the sample.
void ShowItemIntro(engine::ScrollView& view, const engine::Text& sample, CItemInstance& item);
