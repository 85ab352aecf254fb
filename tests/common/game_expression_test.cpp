#include "common/expr/game_expression.h"

#include <gtest/gtest.h>

#include <functional>

#include "qo_lib/packet.h"
#include "tests/qo_lib/log_capture.h"

namespace {

using qo_lib::ExprValue;

class Probe : public qo_lib::QoExprFunc {
public:
    Probe() : QoExprFunc("Probe") {}
    bool OnCall(const qo_lib::QoExpr&, int, const ExprValue* arguments, ExprValue& result) override {
        result = arguments[0];
        return call(arguments[0].GetInteger());
    }

    std::function<bool(int)> call = [](int argument) { return argument >= 0; };
};

class GameExpressionTest : public testing::Test {
protected:
    GameExpressionTest() { GameExpr()->AddFunc(&probe); }
    ~GameExpressionTest() override { DeleteGameExpr(); }

    static CGameExpression::ExprList Parse(const char* text) {
        CGameExpression::ExprList list;
        GameExpr()->AnalyseExprList(text, list);
        return list;
    }

    Probe probe;
    LogCapture log;
};

TEST_F(GameExpressionTest, AListSkipsEmptyAndWrongPieces) {
    EXPECT_EQ(Parse(";1;;NoSuchFunction(1);2;").size(), 2u);
    EXPECT_NE(log.Text().find("AnalyseExpr Error !!!"), std::string::npos);
    EXPECT_TRUE(Parse("").empty());
}

TEST_F(GameExpressionTest, NoFormulaIsTrueButAFailedOneIsFalse) {
    EXPECT_TRUE(GameExpr()->GetExprBool(nullptr, {}));
    EXPECT_EQ(GameExpr()->GetExprInteger(nullptr, {}), 0);

    int firstFalse = -1;
    EXPECT_TRUE(GameExpr()->GetExprListBool({}, {}, &firstFalse));
    EXPECT_FALSE(GameExpr()->GetExprListBool(Parse("Probe(1);Probe(0-1);Probe(0)"), {}, &firstFalse));
    EXPECT_EQ(firstFalse, 1);
    EXPECT_NE(log.Text().find("execute expr[Probe(0-1)] error!"), std::string::npos);
}

TEST_F(GameExpressionTest, AnInnerEvaluationGivesContextAndDirectionBack) {
    std::vector<std::pair<int, bool>> seen;
    probe.call = [&](int argument) {
        if (argument == 1) {
            SExprContent inner;
            inner.multiplier = 20;
            GameExpr()->ExecuteExpr(Parse("Probe(2)")[0], inner);
        }
        seen.emplace_back(GameExpr()->GetContent()->multiplier, GameExpr()->IsReverse());
        return false;
    };
    SExprContent outer;
    outer.multiplier = 10;
    GameExpr()->ExecuteExprList(Parse("Probe(1);Probe(3)"), outer, true);

    EXPECT_EQ(seen, (decltype(seen){{20, false}, {10, true}, {10, true}}));
    EXPECT_FALSE(GameExpr()->GetContent());
    EXPECT_FALSE(GameExpr()->IsReverse());
}

TEST_F(GameExpressionTest, DamageRecordsKeepTheirPlaceUntilTheListIsFull) {
    const SDamageData* first = GameExpr()->AddDamage();
    while (GameExpr()->AddDamage()) continue;
    EXPECT_EQ(GameExpr()->DamageList().size(), 5000u);
    EXPECT_EQ(first, GameExpr()->DamageList().data());
}

TEST(DamageData, TravelsAsThreeWords) {
    SDamageData damage;
    damage.creatureId = 7;
    damage.value = -2;
    damage.SetFlyId(0xff);
    damage.SetActionId(0xff);
    damage.SetActionId(1);
    damage.SetReason(kDamageByEffect);

    qo_lib::QoPacket packet(64);
    packet.BeginWrite();
    ASSERT_TRUE(damage.Serialize(packet));
    EXPECT_EQ(std::string(packet.GetData(), packet.GetDataSize()),
              std::string("\0\0\0\7\0\x7f\x80\xc1\xff\xff\xff\xfe", 12));
}

}  // namespace
