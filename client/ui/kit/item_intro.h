#pragma once

namespace engine {
class ScrollView;
class Text;
}  // namespace engine
class CItemInstance;
struct CItemBaseClass;

bool OpensInTens(const CItemBaseClass& item);
bool IsForSale(const CItemBaseClass& item);  // otherwise no price is shown

// Explains what an item is good for, and replaces the previous content of the view: the attributes of a piece of
// equipment, or for all other items their text, which looks like the sample.
void ShowItemIntro(engine::ScrollView& view, const engine::Text& sample, CItemInstance& item);
