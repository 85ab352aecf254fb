/*
 * Pins down how text is prepared and laid out for the screen: formulas replaced, digits grouped,
 * long text broken or shrunk, and rich lines built. The string functions are checked against
 * literal results. The layout tests compare nodes with measured text instead, so they hold
 * whatever the font's exact widths are. Only the formula test starts the app first.
 */
#include "client/ui/framework/rich_label.h"
#include "client/ui/kit/text_tools.h"
#include "client/ui/kit/ui_text.h"
#include "common/expr/game_expression.h"
#include "engine/text/label.h"
#include "tests/client/client_test.h"

using namespace engine;

namespace {

using KitTextTest = ClientTest;

TEST_F(KitTextTest, FormulasBetweenDollarsGiveWayToTheirValues) {
    ASSERT_TRUE(StartApp());
    // A result close to a whole number loses its decimals, others get two: 3.001 gives "3", but
    // 0.999 gives "1.00". A formula that can't be evaluated, an empty pair and a text with an odd
    // number of dollars stay as written.
    const std::pair<const char*, const char*> cases[] = {
        {"$1+1$ and $2.5$", "2 and 2.50"},
        {"$3.001$|$0.999$", "3|1.00"},
        {"$1234$ or $1234.5*2$", "1,234 or 2,469"},
        {"$0.5-3$", "-2.50"},
        {"$NoSuchFormula(1)$ $$ $7$", "$NoSuchFormula(1)$ $$ 7"},
        {"$1$ costs 5$", "$1$ costs 5$"},
    };
    for (const auto& [source, shown] : cases) {
        std::string text = source;
        Expr_ReplaceStr(text, SExprContent());
        EXPECT_EQ(text, shown);
    }
}

TEST_F(KitTextTest, NumbersAreGroupedAndTextsCut) {
    EXPECT_EQ(numToThreeString(999), "999");
    EXPECT_EQ(numToThreeString(1000), "1,000");
    EXPECT_EQ(numToThreeString(123456789), "123,456,789");
    // A break follows each full piece and the end as well, so six characters at width 3 end in two
    // breaks. Width 0 means no wrapping.
    EXPECT_EQ(myWrap("abcdef", 3), "abc\ndef\n\n");
    EXPECT_EQ(myWrap("abcdef", 4), "abcd\nef\n");
    EXPECT_EQ(myWrap("abcdef", 0), "abcdef");
}

TEST_F(KitTextTest, TwoTextsStandSideBySide) {
    const Ref<CGameUiText> name = CGameUiText::create("Aldric"), step = CGameUiText::create("+2", MyFont, 30);
    const Ref<Node> both = CreateSecLabel(name, step);
    EXPECT_EQ(both->GetSize(), (Size{name->Width() + 2 + step->Width(), step->Height()}));
    EXPECT_FLOAT_EQ(step->Box().Right(), both->Width());
    EXPECT_EQ(CreateSecLabel(name, nullptr)->Width(), name->Width());
    EXPECT_FALSE(CreateSecLabel(nullptr, step));
}

TEST_F(KitTextTest, ALongTextShrinksIntoItsRoom) {
    const Ref<CGameUiText> text = CGameUiText::create("The Lantern of the Last Watch");
    FitText(*text, {150, 45});
    EXPECT_EQ(text->Width(), 150);
    EXPECT_LE(text->Height(), 45);
}

TEST_F(KitTextTest, ARichSegmentWithASenselessSizeHasTheLabelsOwn) {
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    for (const std::string size : {"0", "-5", "nan", "inf", "big", "201"}) {
        // Colours keep their low byte: 511 gives 255, 256 gives 0 and -1 gives 255. Clamping would
        // give 255, 255, 0.
        label->setString("1;511;256;-1;" + size + ";word");
        EXPECT_EQ(label->GetHeight(), MeasureText("word", TextStyle(22)).height) << size;
        EXPECT_EQ(label->Children()[0]->GetColor(), (Color{255, 0, 255}));
    }
}

TEST_F(KitTextTest, ARichLineNeverBeginsWithAFullStopAndStandsInTheMiddleIfAsked) {
    const Ref<CGameRichLabel> label = create<CGameRichLabel>();
    label->setCentered(true);
    // The width holds exactly four characters, so the stop would wrap alone. The character before
    // it must go down with it.
    label->setText("英雄英雄。", kWhite, MyFont, 20, MeasureText("英雄英雄", TextStyle(20)).width, 0);
    ASSERT_EQ(label->GetLine(), 2);
    const auto& last = dynamic_cast<const Label&>(*label->Children()[0]);
    EXPECT_EQ(last.GetText(), "雄。");
    EXPECT_FLOAT_EQ(last.Box().At(kMiddle).x, label->Width() / 2);
}

}  // namespace
