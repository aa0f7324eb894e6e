#include "level_fixture.hpp"
#include "levels/documents/pattern.hpp"
#include "outside.hpp"

namespace {

using engine::Point;
using levels::QMDictionary;
using testing::HasSubstr;

TEST(PropertyList, ReadsEveryKindOfElementAndWritesThemBack) {
  const auto first = QMDictionary::read(R"(<?xml version="1.0" encoding="UTF-8"?>
<plist version="1.0">
<dict>
	<key>text</key>
	<string> a<b &amp; </c></string>)"
                                        "\r\n"
                                        R"(
	<key>real</key>
	<real> +1.5e1 </real>
	<key>count</key>
	<integer>1</integer>
	<integer>-7</integer>
	<key>inner</key>
	<dict>
		<key>on</key>
		<true/>
		<key>list</key>
		<array>
			<key>skipped</key>
			<string>{1,  2}</string>
			<array/>
			<dict/>
		</array>
	</dict>
	<key>frame</key>
	<string>{{1, -2.5}, {128, 64}}</string>
</dict>
<key>after</key>
<true/>
</plist>)",
                                        "test");
  for (const auto& root : {first, QMDictionary::read("<dict>\n" + first.print(), "test")}) {
    EXPECT_THAT(root.allKeys(), testing::UnorderedElementsAre("text", "real", "count", "inner", "frame"));
    EXPECT_EQ(root.stringForKey("text"), " a<b &amp; </c>");
    EXPECT_EQ(root.floatForKey("real"), 15);
    EXPECT_EQ(root.intForKey("count"), -7);
    EXPECT_EQ(root.rectForKey("frame"), (levels::Rect{{1, -2.5}, {128, 64}}));
    EXPECT_TRUE(root.dictForKey("inner")->boolForKey("on"));
    const auto list = root.dictForKey("inner")->arrayForKey("list");
    ASSERT_EQ(list.count(), 3);
    EXPECT_EQ(list.points()[0], (Point{1, 2}));
    EXPECT_EQ(list.arrayAtIndex(1)->count(), 0);
    EXPECT_TRUE(list.dictAtIndex(2)->isEmpty());
  }
}

TEST(PropertyList, GoesOnAfterDamageAndComplainsOnlyOfWhatIsMissing) {
  const Console console;
  const auto root = QMDictionary::read(R"(<dict>
</array>
<key>selfClosed</key>
<string/>
<key>word</key>
<real>many</real>
<key>tight</key>
<string>{1,2}</string>
<key>cutOff</key>
<array>
</dict>
<true/>)",
                                       "test");
  EXPECT_EQ(root.stringForKey("selfClosed"), "");
  EXPECT_EQ(root.floatForKey("word"), 0);
  EXPECT_EQ(root.pointForKey("tight"), Point{});
  EXPECT_EQ(root.arrayForKey("cutOff").count(), 1);
  EXPECT_EQ(root.arrayForKey("tight").count(), 0);
  EXPECT_EQ(console.text(),
            "ERROR: End of array cannot be in a dictionary\n"
            "ERROR: Can't have end of dict in an array.\n"
            "String for key selfClosed is not available\n"
            "Object for key tight is not an array\n");
  EXPECT_TRUE(QMDictionary::read("no dictionary here", "test").isEmpty());
}

TEST(PropertyList, LetsTheLastEntryOfAKeyCountEverywhere) {
  const auto old = plist::read(plist::dict({{"a", 1}, {"b", 2}, {"a", 3}, {"c", 4}, {"c", plist::dict({})}}));
  const auto changed = old.with("b", "new");
  EXPECT_THAT(changed.allKeys(), testing::ElementsAre("a", "b", "c"));
  EXPECT_EQ(changed.tableWithKeysAndObjects(), (QMDictionary::Scalars{{"a", 3.0}, {"b", std::string("new")}}));
  EXPECT_EQ(changed.print(),
            "<key>a</key>\n<integer>3</integer>\n<key>c</key>\n<dict>\n</dict>\n<key>b</key>\n<string>new</string>\n");
  EXPECT_EQ(old.stringForKey("b"), "2");
}

TEST(PropertyList, GivesListsAsPlainValuesAndChangedCopies) {
  const auto root = QMDictionary::read(
      "<dict>\n<key>list</key>\n<array>\n<integer>7</integer>\n<dict/>\n</dict></array>\n"
      "<key>after</key>\n<true/>\n</dict>",
      "test");
  EXPECT_TRUE(root.boolForKey("after")) << "the line that ends the array also holds the end of a dictionary";
  const auto list = root.arrayForKey("list");
  EXPECT_THAT(list.tableWithObjects(), testing::ElementsAre(QMDictionary::Scalar(7.0)));
  EXPECT_EQ(list.print(), "<integer>7</integer>\n<dict>\n</dict>\n");
  EXPECT_EQ(list.reMoveObjectAtIdx(1).print(), "<integer>7</integer>\n");
  EXPECT_EQ(list.setObjectAtIdx(QMDictionary().with("a", "b"), 0).dictAtIndex(0)->stringForKey("a"), "b");
  EXPECT_THROW(list.reMoveObjectAtIdx(2), std::out_of_range);
  EXPECT_THAT(levels::qm_splitString(",a, ,b,", ", ?"), testing::ElementsAre("a", "", "b"));
}

TEST(JointPattern, MatchesClassesSetsRepeatsAndAnchors) {
  const std::tuple<const char*, const char*, bool> cases[] = {
      {"^rope", "rope_2", true},
      {"^rope", "myrope", false},
      {"rope", "myrope1", true},
      {"e$", "rope1", false},
      {"^r.p%a%d+$", "rope12", true},
      {"^rope%d+$", "rope", false},
      {"^rope_?%d$", "rope1", true},
      {"^a?$", "aa", false},
      {"^%D*$", "ro9pe", false},
      {"^[a-c%d_]-x$", "b7_x", true},
      {"[^%l]", "rope", false},
      {"a%.b", "a-b", false},
      {"^[a-]+$", "a-", true},
      {"a$b", "a$b", true},
      {"", "", true},
      {"a*a*a*a*a*a*a*a*a*a*a*a*b", "aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa", false}};
  for (const auto& [pattern, text, matches] : cases)
    EXPECT_EQ(levels::containsMatch(text, pattern), matches) << pattern << " in " << text;
  EXPECT_THROW(levels::containsMatch("a", "[a"), engine::Error);
}

using SheetDocuments = LevelFixture;

TEST_F(SheetDocuments, AreToldApartWhenTwoFoldersHaveOneOfTheSameName) {
  const auto first = load(plist::level({plist::sprite("a")}));
  useFolder("two", plist::sheet("{{0, 0}, {64, 32}}"));
  const auto second = load(plist::level({plist::sprite("a")}));
  EXPECT_EQ(first->spriteWithUniqueName("a")->width(), 100);
  EXPECT_EQ(second->spriteWithUniqueName("a")->width(), 64);
  EXPECT_EQ(first->createSpriteWithUniqueName("a")->width(), 100);
  write("sprites/toys.sheet", plist::sheet().lines);
  levels::TBDocumentLoader::clearInfo();
  EXPECT_EQ(second->createSpriteWithUniqueName("a")->width(), 100) << "the changed document is read anew";
}

TEST_F(SheetDocuments, GivePlaceholdersFromTheCaptureFolderAndNoSpriteWhenTheyAreMissing) {
  write("zcapture/marks.sheet", plist::sheet("{{0, 0}, {70, 30}}").lines);
  const Console console;
  const auto level = load(plist::level({plist::sprite("lost", "{0, 0}", {{"TBSceneName", "lost.sheet"}}),
                                        plist::sprite("noFrame", "{0, 0}", {{"TBSpriteName", "circle"}}),
                                        plist::sprite("noPicture", "{0, 0}", {{"SheetImage", "lost.png"}}),
                                        plist::sprite("mark", "{0, 0}", {{"TBSceneName", "marks.sheet"}})}));
  EXPECT_THAT(console.text(), HasSubstr("Tilebinder Document lost.sheet was not found."));
  ASSERT_EQ(names(level->allSprites()), "mark");
  EXPECT_STREQ(level->allSprites()[0]->kind(), "rectangle");
  EXPECT_EQ(level->allSprites()[0]->width(), 70);
}

TEST(SheetDocument, FindsItsSheetsByName) {
  const levels::TBSceneNode document("toys.sheet", plist::read(plist::sheet()));
  EXPECT_TRUE(document.dictionaryForSheetNamed("toys"));
  const Console console;
  EXPECT_FALSE(document.dictionaryForSheetNamed("none"));
  EXPECT_THAT(console.text(), HasSubstr("none"));
}

TEST(LevelGeometry, IsWrittenAsText) {
  EXPECT_EQ(levels::qm_pointToString({12, -1.0 / 3}), "{12, -0.33333333333333}");
  const Console console;
  levels::qm_printSize({3, 4.5});
  levels::qm_printRect({{1, 2}, {3, 4}});
  EXPECT_EQ(console.text(),
            "{ size = { width: 3 height: 4.5 }}\n{ origin { x: 1 y: 2 } size = { width: 3 height: 4 }}\n");
}

}  // namespace
