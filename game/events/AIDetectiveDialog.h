// Detective stories that are told in a chat: the player questions a suspect until the truth is out. No server
// tells such stories, so nothing in the game opens it: whoever does hears what the player wants, and answers
// by ShowStory.
#pragma once
#include "engine/ui/Button.h"
#include "engine/ui/InputField.h"
#include "engine/ui/ListView.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Text.h"
#include "engine/ui/Toggle.h"
#include "engine/ui/state/StateRoot.h"
#include "game/protocol/GameFwd.h"
#include "game/protocol/game/content.pb.h"
#include "game/ui/Dialog.h"

namespace game {

class DetectiveStoryItem : public View {
 public:
  Part<Button> storyBtn;
  FIELDS(storyBtn)
};

struct AIDetectiveDialogContext {
  ws::GetAiDetectiveListResp list;
  std::function<void(const ws::GetAiDetectiveDetailReq&)> onStory;
  std::function<void(const ws::SentChatMsgReq&)> onQuestion;
  std::function<void(const ws::ClearChatHistoryReq&)> onClear;
};

class AIDetectiveDialog : public UI::DialogWith<AIDetectiveDialogContext> {
 public:
  Part<StateRoot> look;  // Choose, Question, Over
  List<DetectiveStoryItem> stories;
  Part<Text> storyTitle, sheetText, questionsLeft, breakdown, hint;
  Part<ScrollView> sheet;
  Part<Toggle> reviewTab;  // on: what the story is about; off: what was said
  Part<InputField> question;
  Part<Button> sendBtn, clearBtn;
  FIELDS(look, stories, storyTitle, sheetText, questionsLeft, breakdown, hint, sheet, reviewTab, question,
         sendBtn, clearBtn)

  void ShowStart() override;
  void ShowStory(ws::AiDetectiveDetailData story);

 private:
  void ShowSheet(bool isReview);
  void Send();

  ws::AiDetectiveDetailData story_;
};

}  // namespace game
