/*
 * Tests how a table keyed by ID is loaded from CSV text, using a small pet table whose LoadLine
 * can accept, skip or reject a row. The cases cover finding the header, repeated IDs, a load that
 * stops early and a reload. A reload needs OnPreReload first and then LoadById with its flag set.
 */
#include "common/data/res_table.h"

#include <gtest/gtest.h>

#include "tests/qo_lib/log_capture.h"

namespace {

struct SPet {
    std::string name;
    uint8_t legs = 0;
    std::vector<int> tricks;
};

const Column<SPet> kColumns[] = {
    {"name", &SPet::name},
    {"legs", &SPet::legs},
    {"tricks", &SPet::tricks},
};

class CPetTable : public CGameResTable<SPet> {
    ERowResult LoadLine(const qo_lib::QoCsvLine& line, SPet& pet, bool) override {
        ReadColumns(line, kColumns, pet);
        // A skipped row leaves no record but lets the load go on, while a rejected one ends it.
        if (pet.name == "ghost") return kRowSkipped;
        return pet.legs > 8 ? kRowRejected : kRowAccepted;
    }
};

TEST(ResTable, ReadsTheRowsBelowTheHeaderThatHaveAnId) {
    CPetTable pets;
    // The header is found below a leading line, with ID in any column. Rows with an empty or zero
    // ID are passed over, and so are the empty pieces in 1;;2;.
    ASSERT_TRUE(pets.LoadById("+Pets,7\nname,ID,tricks\ncat,2,1;;2;\nnote,,\nzero,0,\nghost,3,\ndog,1,\n"));
    ASSERT_EQ(pets.Rows().size(), 2u);
    EXPECT_EQ(pets.Rows()[0], pets.Find(2));
    EXPECT_EQ(pets.Find(2)->tricks, (std::vector{1, 2}));
    EXPECT_EQ(pets.Find(1)->name, "dog");
    for (const uint32_t absent : {0, 3, 7}) EXPECT_EQ(pets.Find(absent), nullptr);

    // The column name must be ID exactly; with id no header is found and the load fails.
    EXPECT_FALSE(CPetTable().LoadById("+id,name\n1,cat\n"));
}

TEST(ResTable, ASecondRowOfAnIdOverwritesValuesAndAddsToLists) {
    CPetTable pets;
    LogCapture log;
    ASSERT_TRUE(pets.LoadById("+ID,name,tricks\n1,cat,1\n1,lion,2\n"));
    EXPECT_NE(log.Text().find("id[1] has Existed!"), std::string::npos);
    EXPECT_EQ(pets.Find(1)->name, "lion");
    EXPECT_EQ(pets.Find(1)->tricks, (std::vector{1, 2}));
    // Both lines count in Rows although Find knows one merged record.
    EXPECT_EQ(pets.Rows().size(), 2u);
}

TEST(ResTable, ARejectedRowEndsTheLoad) {
    CPetTable pets;
    EXPECT_FALSE(pets.LoadById("+ID,legs\n1,4\n2,100\n3,2\n"));
    // A failed load keeps the rows read before the bad one.
    EXPECT_NE(pets.Find(1), nullptr);
    EXPECT_EQ(pets.Find(2), nullptr);
    EXPECT_EQ(pets.Find(3), nullptr);
}

TEST(ResTable, AReloadRefreshesRecordsInPlaceAndAddsNone) {
    CPetTable pets;
    ASSERT_TRUE(pets.LoadById("+ID,name\n1,cat\n"));
    const SPet* cat = pets.Find(1);
    pets.OnPreReload();
    LogCapture log;
    EXPECT_TRUE(pets.LoadById("+ID,name\n1,Katze\n2,Hund\n", true));
    EXPECT_NE(log.Text().find("id lan text 2 not found."), std::string::npos);
    // The old pointer sees the new name, so pointers held elsewhere survive a reload. The unknown
    // ID 2 is only logged and does not fail the load.
    EXPECT_EQ(cat->name, "Katze");
    EXPECT_EQ(pets.Rows(), std::vector{cat});
}

}  // namespace
