#include "qo_lib/object.h"

#include <gtest/gtest.h>

using namespace qo_lib;

namespace {

class CShape : public QoObject {
    QO_CLASS(CShape)

public:
    virtual int Corners() const = 0;
};

class CSquare : public CShape {
    QO_CLASS(CSquare)

public:
    int Corners() const override { return 4; }
};

class CCircle : public CShape {
    QO_CLASS(CCircle)

public:
    int Corners() const override { return 0; }
};

// Runs before the definitions below: the registries work from the first record on.
const std::unique_ptr<QoObject> g_early = QoObject::CreateObject("CSquare");

QO_DEFINE_ABSTRACT_CLASS(CShape, QoObject)
QO_DEFINE_CLASS(CSquare, CShape, 70001)
QO_DEFINE_CLASS(CCircle, CShape, 0)

}  // namespace

TEST(Object, IsMadeByNameAndNumber) {
    EXPECT_EQ(g_early, nullptr);
    EXPECT_TRUE(QoObject::CreateObject("CSquare")->IsKindOf(CSquare::classCSquare));
    EXPECT_TRUE(QoObject::CreateObject(70001)->IsKindOf(CSquare::classCSquare));
    EXPECT_TRUE(QoObject::CreateObject("CCircle")->IsKindOf(CCircle::classCCircle));
    EXPECT_TRUE(CSquare::classCSquare.CreateObject()->IsKindOf("CSquare"));

    EXPECT_EQ(QoObject::CreateObject("csquare"), nullptr);
    EXPECT_EQ(QoObject::CreateObject("CShape"), nullptr);
    EXPECT_EQ(QoObject::CreateObject("QoObject"), nullptr);
    EXPECT_EQ(QoObject::CreateObject(0u), nullptr);
    EXPECT_EQ(CShape::classCShape.CreateObject(), nullptr);
}

TEST(Object, KnowsItsKindAndItsBases) {
    const CSquare square;
    EXPECT_TRUE(square.IsKindOf("CSquare"));
    EXPECT_TRUE(square.IsKindOf("CShape"));
    EXPECT_TRUE(square.IsKindOf("QoObject"));
    EXPECT_TRUE(square.IsKindOf(QoObject::classQoObject));
    EXPECT_FALSE(square.IsKindOf("cSquare"));
    EXPECT_FALSE(square.IsKindOf(CCircle::classCCircle));
}

TEST(Object, LastRecordOfANameOrNumberMakesTheObjects) {
    static const SRunTimeClass first("CFigure", &QoObject::classQoObject, &CSquare::CreateSelf, 70002);
    static const SRunTimeClass second("CFigure", &QoObject::classQoObject, &CCircle::CreateSelf, 70002);
    EXPECT_TRUE(QoObject::CreateObject("CFigure")->IsKindOf("CCircle"));
    EXPECT_TRUE(QoObject::CreateObject(70002)->IsKindOf("CCircle"));
}
