/*
 * Checks that a phrase made from a function keeps its words until the language is announced as
 * changed, also within longer phrases built from it, and that it keeps the old words if the new
 * ones throw.
 */
#include "engine/core/Phrase.h"

#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/core/Run.h"

using namespace engine;

TEST(Phrase, IsSaidAnewOnlyAfterTheLanguageHasChanged) {
  engine::Run run;
  std::string word = "wheat";
  const Phrase name = Phrase::Of([&word] { return word; });
  Phrase line = "3 x " + name;
  line += "!";
  // Str() gives plain text, so this phrase has no link left to the function.
  const Phrase frozen = name.Str();

  word = "Weizen";
  EXPECT_EQ(line, "3 x wheat!");
  Phrase::LanguageChanged();
  EXPECT_EQ(line, "3 x Weizen!");
  EXPECT_EQ(fmt::format("[{:>7}]", name), "[ Weizen]");
  EXPECT_EQ(frozen, "wheat");
}

TEST(Phrase, KeepsItsWordsWhenTheNewOnesAreBroken) {
  engine::Run run;
  auto& log = Run::Get<LogCapture>();
  bool broken = false;
  const auto say = [&broken] { return broken ? throw std::invalid_argument("a brace too many") : "wheat"; };
  const Phrase name = Phrase::Of(say);

  broken = true;
  Phrase::LanguageChanged();
  EXPECT_EQ(name, "wheat");
  EXPECT_TRUE(log.Has("a brace too many"));
  EXPECT_THROW(Phrase::Of(say), std::invalid_argument);
}
