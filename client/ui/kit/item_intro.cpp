/*
 * Fills a scroll view with an item's description, and tells by type and bag page how an item may
 * be handled. ShowItemIntro prefers the attribute lines and falls back to the intro text of the
 * item's class, styled after the sample.
 */
#include "client/ui/kit/item_intro.h"

#include "client/ui/framework/rich_label.h"
#include "client/ui/kit/attribute_lines.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/expr/game_expression.h"
#include "common/model/item/item.h"
#include "common/model/item/item_tables.h"
#include "common/model/user/user.h"
#include "common/world/game_host.h"
#include "engine/scrolling/scroll_view.h"

using namespace engine;

namespace {

constexpr int kIntroTag = 2001;
constexpr Color kBonusColor{0, 255, 0};

Ref<Node> CreateWords(const Text& sample, const CItemInstance& item, float width) {
    // A copy, because the replacement below changes the string in place and the original belongs
    // to the class, not to this item.
    std::string words = item.itemClass->intro;
    Expr_ReplaceStr(words, SExprContent(GetUser()));
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    TextCopy(*label, sample);
    label->setWidth(width);
    label->setString(words);
    return label;
}

}  // namespace

bool OpensInTens(const CItemBaseClass& item) {
    constexpr int kParcel = 199;
    return item.type == CItemBaseClass::kTypeItemBox || item.type == kParcel;
}

bool IsForSale(const CItemBaseClass& item) {
    return item.GetBagType() != kBagSoulStones && !OpensInTens(item);
}

void ShowItemIntro(ScrollView& view, const Text& sample, CItemInstance& item) {
    // The tag finds what the last call added, so descriptions don't pile up in the view.
    view.RemoveChild(kIntroTag);
    Ref<Node> intro = disPlayPro(&item, kWhite, kBonusColor, kBonusColor, 20, 5);
    if (!intro) intro = CreateWords(sample, item, view.Width());
    view.SetContentSize({view.Width(), intro->Height()});
    // A description that fits into the view stays still.
    view.SetBounces(intro->Height() > view.Height());
    view.Add(intro, At(0, view.ContentSize().height).Anchor(kTopLeft).Tag(kIntroTag));
    view.JumpToTop();
}
