// What the sheets, the templates and the texts of the tutorials say fits together.
#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Run.h"
#include "engine/ui/Canvas.h"
#include "game/tasks/tutorial/GuideInfo.h"
#include "game/tasks/tutorial/GuideTemplates.h"
#include "game/tasks/tutorial/GuideType.h"
#include "game/tasks/tutorial/NewGuideConditions.h"
#include "server/content/Content.h"

namespace game {
namespace {

// Members are initialised in the order they are declared, so run has to stay first: the two
// references below it are fetched through engine::Run::Get.
struct GuideContentTest : testing::Test {
  engine::Run run;
  const server::Content& content = engine::Run::Get<server::Content>();
  const GuideTemplates& templates = engine::Run::Get<GuideTemplates>();

  // Any match will do, so a key that stands twice among the texts passes as well.
  void ExpectText(std::string_view key) const {
    EXPECT_TRUE(std::ranges::count(content.texts, key, &server::Text::key)) << key;
  }
};

TEST_F(GuideContentTest, EveryTutorialHasItsTemplatesAndTheirWords) {
  for (const GuideData& guide : content.levels.guideList)
    EXPECT_TRUE(guide.path.empty() || templates.Find(guide.path)) << guide.path;
  // Without this, an empty set of templates would pass the loop below with nothing looked at.
  ASSERT_FALSE(templates.All().empty());
  for (const auto& [name, step] : templates.All()) {
    for (const std::string& words : step.dialogNext) ExpectText(words);
    if (!step.chatDialog.empty()) ExpectText(step.chatDialog);
    // An empty guideNext ends the chain. Otherwise the name must lead to another template.
    EXPECT_TRUE(step.guideNext.empty() || templates.Find(step.guideNext)) << name;
  }
}

TEST_F(GuideContentTest, WhatStartsByItselfIsKnownToBothSides) {
  std::vector<std::pair<std::string, std::string>> kinds;
  ASSERT_EQ(FromJson(*Files::BuiltIn("guide_conditions_config.json"), kinds), "");
  for (const auto& [type, kind] : kinds) {
    // An unknown type stops the test here, while an unknown kind is only noted and the loop goes
    // on.
    ASSERT_TRUE(FindGuideType(type)) << type;
    EXPECT_TRUE(NewGuideConditions::Create(kind)) << kind;
    if (FindGuideType(type) != GuideTypeForDialogNew) ExpectText(type);  // the server greets
  }
}

TEST_F(GuideContentTest, AMistakeInATemplateIsToldWithItsPlace) {
  // Each text has a sound first line and its mistake in the second, which is why the message must
  // begin with "Trip.guide:2: ".
  for (const char* wrong :
       {"Trip\n  Trip_1 pos=Beside", "Trip\n  Trip_1 isVeild", "Trip\n  Trip_1 guideTypes=Nobody"}) {
    try {
      GuideTemplates::Read(wrong, "Trip.guide");
      // Reached only when Read() has thrown nothing.
      ADD_FAILURE() << wrong;
    } catch (const std::runtime_error& error) {
      EXPECT_TRUE(std::string_view(error.what()).starts_with("Trip.guide:2: ")) << error.what();
    }
  }
}

TEST_F(GuideContentTest, WhatWasLiftedReturnsToWhereItWas) {
  Object& plain = *Box::Create("plain", nullptr)->object;
  Object& layer = *Canvas::Create("layer", 7)->object;
  for (Object* object : {&plain, &layer}) {
    // Lifted twice and resumed once: the second lift must not take the 97 of the first for the
    // place to return to.
    GuideInfo::AddCanvas(*object, 97, "Guide");
    GuideInfo::AddCanvas(*object, 98, "Guide");
    EXPECT_EQ(object->Get<Canvas>()->order, 98);
    GuideInfo::ResumeCanvas(*object);
  }
  // The plain object had no canvas and must lose the one it was given; the layer goes back to 7,
  // not to 97.
  EXPECT_FALSE(plain.Get<Canvas>());
  EXPECT_EQ(layer.Get<Canvas>()->order, 7);
}

}  // namespace
}  // namespace game
