/*
 * Keeps a draft of text, mentions and quote for each conversation and edits it through the input
 * field. Setup comes first, since it sets the conversation id under which later edits are filed.
 * Typing reaches OnValueChanged, which stores the text and, in a group, opens the member list
 * after an "@"; the member picked there comes back through OnMention. Composed builds a message
 * from the field and the draft, while onSend merely tells its listeners that the player wants to
 * send.
 */
#include "game/guild/chat/ChatInput.h"

#include "engine/animation/Tween.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/bridge/SocialTexts.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/groups/GroupRecords.h"

namespace game {

VIEW(ChatMemberDropDown, View)
VIEW(ChatInput, View)

namespace {
constexpr float kSlide = 0.5f;  // seconds
}

void ChatMemberDropDown::Awake() {
  searchField->onChanged.Add([this](const std::string& keyword) { LoadByKeyword(keyword); });
  closeBtn->onClick.Add([this] { Close(); });
}

// The list of names grows out of the line that is being written, and shrinks back into it.
void ChatMemberDropDown::Open(const std::string& groupId, std::function<void(const LocalUser&)> onSelected) {
  // The list includes the player, so a group of one has nobody to mention and the drop-down stays
  // as it was.
  if (GroupDB::GetGroupMemberListByGroupID(groupId).size() < 2) return;
  groupId_ = groupId;
  onSelected_ = std::move(onSelected);
  // A shrink still running from Close would work against the growth and then hide the list.
  Tween::KillAll(object);
  object->SetActive(true);
  object->SetLocalScale({1, 0, 1});
  Tween::Scale(object, 1, kSlide);
  searchField->Set("");
  LoadByKeyword("");
}

void ChatMemberDropDown::Close() {
  if (!object->Active()) return object->SetActive(false);
  Tween::KillAll(object);
  Tween::Scale(object, {1, 0, 1}, kSlide, {.onComplete = [this] { object->SetActive(false); }});
}

void ChatMemberDropDown::LoadByKeyword(const std::string& keyword) {
  const std::vector<LocalGroupMember> members = GroupDB::GetGroupMemberListByGroupID(groupId_);
  // Everybody heads the list whatever the keyword is. The number leaves out the player: five
  // members give "All(4)", and an empty group gives 0 rather than -1.
  std::vector<LocalUser> users = {
      {.userID = kEverybody,
       .nickname = fmt::format("{}({})", kEverybody, std::max(0, int(members.size()) - 1))}};
  for (const LocalGroupMember& member : members) {
    const LocalUser user = VMTransfer::Transfer(member);
    // An id has to match in full, a nickname in part. The empty keyword is found in every
    // nickname, so it lists all the others.
    if (!user.IsSelf() && (user.userID == keyword || user.nickname.find(keyword) != std::string::npos))
      users.push_back(user);
  }
  options.Show(users, &LocalUser::userID, [this](DropDownPlayerView& row, const LocalUser& user) {
    row.Setup(user);
    if (user.userID == kEverybody) row.head->headImg->sprite = "people";
    row.onSelected = [this](const LocalUser& chosen) {
      Close();
      onSelected_(chosen);
    };
  });
}

void ChatInput::Awake() {
  chatInputField->onChanged.Add([this](const std::string& text) { OnValueChanged(text); });
  chatInputField->onSubmit.Add([this] {
    onSend.Raise();
    chatInputField->Focus();
  });
  sendButton->onClick.Add([this] { onSend.Raise(); });
  cancelQuote->onClick.Add([this] { OnCancelQuote(); });
}

void ChatInput::Setup(std::string conversationId, std::string groupId, Phrase invitation) {
  conversationId_ = std::move(conversationId);
  groupId_ = std::move(groupId);
  invitation_ = std::move(invitation);
  dropDown->Close();
  // The draft is looked up by conversationId_, so the new id has to be in place before this.
  chatInputField->Set(Written().text);
  ShowQuote();
}

void ChatInput::Clear() {
  Written().mentions.clear();
  chatInputField->Set("");
  dropDown->Close();
  OnCancelQuote();
}

void ChatInput::DisableChatInput(const std::optional<Phrase>& reason) {
  chatInputField->placeholder = reason.value_or(invitation_);
  sendButton->grey = reason.has_value();
}

void ChatInput::OnValueChanged(std::string text) {
  std::vector<Mention>& mentions = Written().mentions;
  const std::string before = std::exchange(Written().text, text);
  if (groupId_.empty()) return;
  // Growth is required so that deleting back to an earlier "@" doesn't open the list again.
  if (text.size() > before.size() && text.ends_with('@')) {
    dropDown->Open(groupId_, [this](const LocalUser& user) {
      const std::string& written = chatInputField->text;
      // OnMention writes its own "@", so the typed one goes first.
      if (written.ends_with('@')) chatInputField->Set(written.substr(0, written.size() - 1));
      OnMention(user);
    });
  } else if (!mentions.empty() && before == text + " " && text.ends_with(mentions.back().words)) {
    // Reached when just the space after the latest mention was deleted. "Hi @Anna " becomes "Hi
    // @Anna", then loses the five bytes of "@Anna", leaving "Hi ".
    text.resize(text.size() - mentions.back().words.size());
    mentions.pop_back();
    chatInputField->Set(text);
  }
}

void ChatInput::OnMention(const LocalUser& user) {
  const Mention mention{user.userID,
                        "@" + (user.userID == ChatMemberDropDown::kEverybody ? user.userID : user.nickname)};
  Written().mentions.push_back(mention);
  // The closing space is what OnValueChanged looks for when a mention is to be taken away whole.
  chatInputField->Set(chatInputField->text + mention.words + " ");
  chatInputField->Focus();
}

void ChatInput::OnQuoteMessage(const MsgStruct& message) {
  Written().quoted = std::make_shared<MsgStruct>(message);
  ShowQuote();
  chatInputField->Focus();
}

void ChatInput::ShowQuote() {
  const std::shared_ptr<MsgStruct>& quoted = Written().quoted;
  quoteGroup->SetActive(quoted != nullptr);
  if (quoted) quoteField->Set(ChatViewExt::GetQuoteText(*quoted));
}

void ChatInput::OnCancelQuote() {
  Written().quoted = nullptr;
  ShowQuote();
}

MsgStruct ChatInput::Composed() const {
  MsgStruct message{.content = chatInputField->text};
  for (const Mention& mention : Written().mentions) {
    if (message.content.find(mention.words) == std::string::npos) continue;  // it was edited away
    // The element is created with the first mention still in the text, so a message without
    // mentions carries none.
    if (!message.atElem) message.atElem.emplace();
    message.atElem->atUserList.push_back(mention.userId);
  }
  // Trailing blanks go. For a text of nothing but blanks the search gives npos, which plus 1 wraps
  // to 0, and the whole text is erased.
  message.content.erase(message.content.find_last_not_of(" \t\n") + 1);
  if (Written().quoted) message.quoteElem = QuoteElem{.quoteMessage = Written().quoted};
  return message;
}

}  // namespace game
