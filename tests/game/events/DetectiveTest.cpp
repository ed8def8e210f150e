// A story is questioned out of a suspect, by touches.
#include "game/events/AIDetectiveDialog.h"

#include "tests/game/ui/AtHome.h"

namespace game {
namespace {

using DetectiveTest = AtHome;

TEST_F(DetectiveTest, AStoryIsChosenQuestionedAndOver) {
  int chosen = 0, cleared = 0;
  std::vector<std::string> asked;
  AIDetectiveDialogContext context;
  for (const int id : {7, 8}) {
    *context.list.add_data() = ws::AiDetectiveData(
        {.id = id, .name = fmt::format("Story {}", id), .desc = "Who has eaten the pie?"});
  }
  // Starts as a copy of the second list entry, the one with id 8, and is changed step by step
  // below like answers from the server.
  ws::AiDetectiveDetailData story;
  *story.mutable_data() = context.list.data(1);
  context.onStory = [&](const ws::GetAiDetectiveDetailReq& request) { chosen = request.id(); };
  context.onQuestion = [&](const ws::SentChatMsgReq& request) {
    asked.push_back(fmt::format("{} {}", request.id(), request.content()));
  };
  context.onClear = [&](const ws::ClearChatHistoryReq& request) { cleared = request.id(); };
  AIDetectiveDialog* dialog = UI::Show<AIDetectiveDialog>(context);
  test.Play(0.6);
  // Nothing can be asked until a story is chosen.
  EXPECT_FALSE(person.Sees("AIDetectiveDialog/sendBtn"));
  EXPECT_TRUE(person.Tap("AIDetectiveDialog/stories/1/storyBtn"));
  EXPECT_EQ(chosen, 8);

  story.set_currentstep(2);
  dialog->ShowStory(story);
  test.Play(0.3);
  EXPECT_EQ(person.Read("AIDetectiveDialog/sheetText"), "Who has eaten the pie?");
  EXPECT_EQ(person.Read("AIDetectiveDialog/questionsLeft"), "Questions left: 2");
  // The question field is still empty here, so this tap must not reach onQuestion; the single
  // entry in asked proves it.
  EXPECT_TRUE(person.Tap("AIDetectiveDialog/sendBtn"));
  test.Play(0.6);
  // 60 characters are typed and 50 arrive, because the dialog cuts the question to its limit.
  EXPECT_TRUE(person.Type("AIDetectiveDialog/question", std::string(60, 'x')));
  EXPECT_TRUE(person.Tap("AIDetectiveDialog/sendBtn"));
  EXPECT_EQ(asked, std::vector{"8 " + std::string(50, 'x')}) << "no empty question, and none too long";

  story.set_content(
      R"({"Content":[{"Type":1,"Conversation":"Ada: You?"},{"Type":2,"Conversation":"狐狸：I say: no <b>!"}]})");
  dialog->ShowStory(story);
  EXPECT_EQ(dialog->sheetText->Layout().Text(), "You?\nI say: no <b>!\n");
  test.Play(0.3);
  album.Add("detective");
  // The review tab returns to the description of the story while the conversation stays in the
  // data.
  EXPECT_TRUE(person.Tap("AIDetectiveDialog/reviewTab"));
  EXPECT_EQ(person.Read("AIDetectiveDialog/sheetText"), "Who has eaten the pie?");

  // A result ends the story: the field and the hint disappear, and a tip says so, while the
  // history can still be cleared.
  story.set_result("The fox");
  dialog->ShowStory(story);
  test.Play(0.3);
  EXPECT_FALSE(person.Sees("AIDetectiveDialog/question") || person.Sees("AIDetectiveDialog/hint"));
  EXPECT_EQ(person.Read("TipManager/textDescrip"), "This story is over.");
  EXPECT_TRUE(person.Tap("AIDetectiveDialog/clearBtn"));
  EXPECT_EQ(cleared, 8);
}

}  // namespace
}  // namespace game
