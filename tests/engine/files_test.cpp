/*
 * Checks how file names are resolved to files and how rewritten files are noticed. The tests lay
 * files into the folders that the fixture has put on the search path, change them while the engine
 * runs and look at what a name leads to next.
 */
#include "engine/pictures/sheets.h"
#include "tests/engine/engine_test.h"

using namespace engine;

namespace {

using FilesTest = EngineTest;

TEST_F(FilesTest, TheUpdateFolderWinsForAsLongAsItHoldsTheFile) {
    WriteFile("res/a.txt", "shipped");
    const std::string updates = WritableFolder() + "Resource";
    PutSearchPathFirst(updates);
    // The same folder with a closing slash is not a second entry: the three are updates, files and
    // the game's assets. It also may be added before it exists.
    PutSearchPathFirst(updates + "/");
    EXPECT_EQ(SearchPaths().size(), 3u);
    EXPECT_EQ(ReadFile("res/a.txt"), "shipped");
    EXPECT_FALSE(FileExists("res/b.txt"));

    std::filesystem::create_directories(updates + "/res");
    folder.Write("writable/Resource/res/a.txt", "updated");
    folder.Write("writable/Resource/res/b.txt", "new");
    EXPECT_EQ(ReadFile("res/a.txt"), "updated");
    EXPECT_EQ(ReadFile(FullPath("res/b.txt")), "new");

    // Names are looked up anew on each read, so the shipped file shows again as soon as the update
    // is gone.
    std::filesystem::remove_all(updates);
    EXPECT_EQ(ReadFile("res/a.txt"), "shipped");
    EXPECT_FALSE(FileExists("res/b.txt"));
}

TEST_F(FilesTest, ANameStaysInsideItsSearchPath) {
    WriteFile("res/a.txt", "inside");
    folder.Write("outside.txt", "outside");
    EXPECT_EQ(ReadFile("res/other/../a.txt"), "inside");
    // The outside file does exist, so an empty path means the name was refused. The length 14
    // keeps the zero byte and the ending in the name; without it the string would stop at the
    // valid "res/a.txt".
    for (const std::string& name :
         {std::string("../outside.txt"), std::string("res/../../outside.txt"), std::string("res/a.txt\0.png", 14),
          std::string("res"), std::string(), NameBeside("res/a.txt", folder.Path("outside.txt"))}) {
        EXPECT_EQ(FullPath(name), "") << name;
    }
}

TEST_F(FilesTest, ASheetThatIsWrittenOverIsReadAnewThoughTheOldOneIsHeld) {
    WritePicture("sheet.png", Image(8, 8));
    const auto write = [this](const std::string& frame) {
        WriteFile("sheet.plist", "<plist><dict><key>frames</key><dict><key>" + frame +
                                     "</key><dict><key>x</key><integer>0</integer><key>y</key><integer>0</integer>"
                                     "<key>width</key><integer>8</integer><key>height</key><integer>8</integer>"
                                     "</dict></dict></dict></plist>");
    };
    write("old");
    // Kept to the end of the test, so the old frame must remain findable beside the new one.
    const SheetHold before("sheet.plist");
    write("updated");
    EXPECT_TRUE(SheetHold("sheet.plist").Find("updated"));
    EXPECT_TRUE(FindFrame("old"));
}

TEST_F(FilesTest, AnEmptyFileIsNotAMissingOne) {
    WriteFile("empty.txt", "");
    EXPECT_EQ(ReadFile("empty.txt"), "");
    EXPECT_EQ(ReadFile("missing.txt"), std::nullopt);
}

}  // namespace
