/*
 * Lets the player pick a detective story, put questions and read the chat so far. Each action
 * builds a request through AIDetectiveModule and gives it to a listener from the dialog's context.
 * The answer comes back through ShowStory, which keeps the story in story_ and redraws everything
 * from it. Sending, clearing and switching the sheet all read story_, so they work on the story
 * that was shown last.
 */
#include "game/events/AIDetectiveDialog.h"

#include "engine/core/Json.h"
#include "game/config/language/LanguageHelper.h"
#include "game/events/AIDetectiveModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(DetectiveStoryItem, View)
VIEW(AIDetectiveDialog, UI::Dialog)

namespace {

constexpr int kLongestQuestion = 50;

struct ChatLine {
  static constexpr int kPlayers = 1;
  int Type = 0;
  std::string Conversation;  // "Name: words"
  FIELDS(Type, Conversation)

  std::string Words() const {
    // The fullwidth colon takes three bytes in UTF-8, so its own size is skipped and not one
    // character. "Anna: Hello" is cut after place 4 and then loses one space, which leaves
    // "Hello". The earlier of the two colons counts, and a line without either is returned whole.
    constexpr std::string_view kWide = "：";
    const size_t colon = Conversation.find(':'), wide = Conversation.find(kWide);
    if (std::min(colon, wide) == std::string::npos) return Conversation;
    const std::string words = Conversation.substr(colon < wide ? colon + 1 : wide + kWide.size());
    return words.substr(words.starts_with(' '));
  }
};
struct ChatSoFar {
  std::vector<ChatLine> Content;
  FIELDS(Content)
};

// An empty phrase means that nothing has been said yet, which ShowStory relies on. After a parsing
// error the lines that were read, if any, are still used.
Phrase Conversation(const std::string& json) {
  ChatSoFar chat;
  if (json.empty()) return {};
  if (const std::string error = FromJson(json, chat, "the story's chat"); !error.empty())
    LogError("{}", error);
  Phrase all;
  for (const ChatLine& line : chat.Content)
    all += Phrase::Colored(line.Type == ChatLine::kPlayers ? "#2A8C82" : "#843E0C", line.Words()) + "\n";
  return all;
}

template <class Request>
void Tell(const std::function<void(const Request&)>& listener, const Request& request) {
  if (listener) listener(request);
}

}  // namespace

void AIDetectiveDialog::ShowStart() {
  sheetText->object->SetParent(sheet->Content().object, false);
  question->limit = kLongestQuestion;
  stories.Show(std::vector(dialogContext.list.data().begin(), dialogContext.list.data().end()),
               [this](DetectiveStoryItem& item, const ws::AiDetectiveData& story) {
                 item.storyBtn->text = story.name();
                 // Set replaces the handler, so an item that is filled again asks for its present
                 // story only. The id is copied, since the story is just a reference.
                 item.storyBtn->onClick.Set([this, id = story.id()] {
                   Tell(dialogContext.onStory, AIDetectiveModule::GetAiDetectiveDetailEvent(id));
                 });
               });
  reviewTab->onChanged.Add([this](bool on) { ShowSheet(on); });
  sendBtn->onClick.Add([this] { Send(); });
  clearBtn->onClick.Add(
      [this] { Tell(dialogContext.onClear, AIDetectiveModule::ClearCurAiDetective(story_.data().id())); });
  look->SetCurrentState("Choose");
}

void AIDetectiveDialog::ShowStory(ws::AiDetectiveDetailData story) {
  story_ = std::move(story);
  const bool isOver = !story_.result().empty();
  look->SetCurrentState(isOver ? "Over" : "Question");
  if (isOver) Toast("detective_over");
  storyTitle->Set(story_.data().name());
  questionsLeft->Set(LanguageHelper::Format("detective_questions", story_.currentstep()));
  breakdown->Set(LanguageHelper::Format("detective_breakdown", story_.currentrate()));
  hint->Set(story_.currenttips());
  const bool hasBegun = !Conversation(story_.content()).empty();
  // A story without any chat opens on its description, any other on the chat. The sheet is also
  // filled outright, because the toggle may already stand at that value while the story is new.
  reviewTab->Set(!hasBegun);
  ShowSheet(!hasBegun);
}

void AIDetectiveDialog::ShowSheet(bool isReview) {
  sheetText->Set(isReview ? Phrase(story_.data().desc()) : Conversation(story_.content()));
  // The text must be set and fitted before its height is read. The paper keeps its width and takes
  // that height, which sets how far it scrolls.
  sheetText->Fit();
  Box& paper = sheet->Content();
  paper.SetSize({paper.Size().x, sheetText->GetBox().Size().y});
}

void AIDetectiveDialog::Send() {
  if (question->text.empty()) return;
  // Copied before the field is emptied, as the request still needs the words.
  const std::string asked = question->text;
  question->Set("");
  Tell(dialogContext.onQuestion, AIDetectiveModule::SentChatMsgReqEvent(asked, story_.data().id()));
}

}  // namespace game
