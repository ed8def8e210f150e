/*
 * Decides which messages get a row in a chat and fills these rows. ChatList chooses the kind of
 * row from the content type and the custom payload, then hands the message to the row's Setup. For
 * what somebody has sent, Setup fills the common parts, lets SetContent of the subclass fill the
 * body, and last takes the row's height from that body. A row may be given another message later,
 * so the rows remember ids to tell a new message from a refresh of the same one.
 */
#include "game/guild/chat/ChatContent.h"

#include "engine/animation/Tween.h"
#include "engine/core/Hash.h"
#include "engine/core/Json.h"
#include "engine/ui/Box.h"
#include "engine/ui/Group.h"
#include "engine/ui/Layout.h"
#include "game/config/language/LanguageHelper.h"
#include "game/guild/GuildModule.h"
#include "game/guild/bridge/SocialTexts.h"
#include "game/guild/bridge/VMTransfer.h"
#include "game/guild/chat/ChatInput.h"
#include "game/guild/teams/TeamHandler.h"
#include "game/items/OrderMaterialPopup.h"
#include "game/net/Underway.h"
#include "game/player/MissingResources.h"
#include "game/player/NewPlayerData.h"
#include "game/player/catalogue/ItemArt.h"
#include "game/protocol/Social.h"
#include "game/rules/ChatConst.h"
#include "game/scene/hud/TheUI.h"
#include "game/shell/GameManager.h"
#include "game/shell/time/DateUtil.h"
#include "game/social/FriendsDataManager.h"
#include "game/social/VisitHomeModule.h"
#include "game/socialsdk/SocialController.h"
#include "game/socialsdk/SocialSdk.h"
#include "game/socialsdk/WSUtils.h"
#include "game/socialsdk/chat/ChatDbUtil.h"
#include "game/socialsdk/chat/TranslateHandler.h"
#include "game/socialsdk/groups/GroupDB.h"
#include "game/socialsdk/users/LocalUser.h"
#include "game/socialsdk/users/UserDB.h"

namespace game {

VIEW(ChatContentNotice, View)
VIEW(ChatContentChat, View)
VIEW(ChatContentHelp, View)
VIEW(ChatContentIProductHelp, View)
VIEW(ChatContentCard, View)
WIDGET(ChatList)

namespace {

constexpr int kOrderHelpContent = 301, kFirstGroupNotice = 1500;
// What a row needs beside its body, and above it.
constexpr float kBesideText = 220, kAboveBody = 40;
constexpr float kBeforeBody = 12;  // between a message that has failed and the button to send it again

// Null also when the quoted message was taken back.
std::shared_ptr<MsgStruct> QuotedIn(const MsgStruct& message) {
  // A text with mentions carries its quote in atElem, others in quoteElem. The empty default
  // stands in for an absent element, so that its quote is simply null.
  const std::shared_ptr<MsgStruct> quoted = message.contentType == sdk::AtText
                                                ? message.atElem.value_or(AtElem()).quoteMessage
                                                : message.quoteElem.value_or(QuoteElem()).quoteMessage;
  if (!quoted) return nullptr;
  const auto log = ChatDbUtil::GetLocalChatLog(quoted->clientMsgID, message.sessionType);
  // A quote that the store doesn't know is still shown, since nothing says that it was revoked.
  return log && log->status == ChatConst::MsgStatusRevoked ? nullptr : quoted;
}

// The dots hop one after the other, and rest.
Tween Hop(Object& dots) {
  constexpr float kStep = 1 / 3.0f, kHeight = 10, kRest = 1;  // seconds and pixels
  std::vector<Tween> hops;
  for (Object* dot : dots.Children()) {
    Box& box = *Box::Of(dot);
    const Vec2 ground{box.Position().x, 0};
    // An earlier run may have been killed in mid-hop, so the dots start from the ground again.
    box.SetPosition(ground);
    const auto move = [&](Vec2 to) { return Tween::To<&Box::Position, &Box::SetPosition>(&box, to, kStep); };
    // Dot n waits n/3 s, so it rises just as the one before it starts to fall. With three dots the
    // last one lands after 4/3 s, and a round lasts 7/3 s with the rest.
    hops.push_back(Tween::Chain(
        dot, {Tween::Pause(kStep * float(hops.size())), move(ground + Vec2{0, kHeight}), move(ground)}));
  }
  return Tween::Chain(&dots, {Tween::Together(&dots, std::move(hops)), Tween::Pause(kRest)},
                      {.loops = Tween::kForever});
}

// The names of those who are meant stand out, most of all the player's own.
Phrase WordsOf(const MsgStruct& message) {
  if (message.contentType != sdk::AtText || !message.atElem) return ChatViewExt::GetContentText(message);
  std::string rest = message.atElem->text;
  Phrase words;
  // Works through the text from left to right and cuts off what is done, so ids have to come in
  // the order of their names. In "hi @Ann and @Bob" the first round takes "hi @Ann" and leaves "
  // and @Bob". The same name twice thus matches two places.
  for (const std::string& id : message.atElem->atUserList) {
    const bool isForAll = id == ChatMemberDropDown::kEverybody;
    const std::string name = "@" + (isForAll ? id : UserDB::GetUserInfo(id).nickname);
    const size_t at = rest.find(name);
    // A user may have another nickname now than when the message was written. Their name then
    // stays in the text uncoloured.
    if (at == rest.npos) continue;
    const bool isForPlayer = isForAll || SocialHelper::IsSelf(id);
    words += rest.substr(0, at) + Phrase::Colored(isForPlayer ? "#C8442E" : "#1F7F86", name);
    rest.erase(0, at + name.size());
  }
  return words + rest;
}

// Without words it takes no room.
void Write(Text& line, const Phrase& words, float widest) {
  line.object->SetActive(!words.empty());
  // The limit has to be set before Fit, which sizes the line by it.
  line.maxWidth = widest;
  line.Set(words);
  line.Fit();
}

}  // namespace

ChatContentData::ChatContentData(MsgStruct stored) : message(std::move(stored)) {
  // "?" is no valid protobuf message, so content that isn't Base64 fails here too. An empty string
  // would parse as an empty message and hide the error.
  if (message.contentType != sdk::Custom || custom.ParseFromString(FromBase64(message.content).value_or("?")))
    return;
  LogError("Failed to parse CustomMsg fron msg: {}", message.clientMsgID);
  // A failed parse may leave some fields filled. Cleared, the message counts as one without a
  // payload.
  custom.Clear();
}

// --- The list ---

ChatList::Kind ChatList::KindFor(const ChatContentData& data) {
  const int type = data.message.contentType;
  if (TranslateHandler::IsTextContent(type)) return Chat;
  if (type == kOrderHelpContent || data.custom.customtype() == ws::CustomType_Order_Help) return OrderHelp;
  // ProductHelp is given only with a request present. IsWorthARow relies on that when it reads the
  // expiry time without a check for null.
  if (data.custom.customtype() == ws::CustomType_Group_Help) return data.HelpRequest() ? ProductHelp : None;
  // Likewise a Card row is sure to have its chatCardElem, which ChatContentCard reads unchecked.
  if (type == sdk::Card)
    return data.message.chatCardElem && data.message.chatCardElem->Type() == ChatCardType::BattleTeam ? Card
                                                                                                      : None;
  const bool isAboutGroup = type >= kFirstGroupNotice && type <= Constant::GroupNotificationEnd;
  return isAboutGroup || type == sdk::Revoke || type == sdk::FriendAddedNotification ? Notice : None;
}

bool ChatList::IsWorthARow(const ChatContentData& data) {
  const Kind kind = KindFor(data);
  // Nothing is taken back before the server has agreed.
  if (data.message.contentType == sdk::Revoke && data.message.status == ChatConst::MsgStatusSending)
    return false;
  return kind == ProductHelp ? data.HelpRequest()->expiretime() > DateUtil::NewDate() : kind != None;
}

int ChatList::IndexOf(std::string_view clientMsgId) const {
  int index = Count() - 1;
  while (index >= 0 && Data()[size_t(index)].message.clientMsgID != clientMsgId) --index;
  return index;
}

void ChatList::SetViewsHolderData(const Holder& holder, const ChatContentData& data) {
  // Notices are no ChatContentItem and have nothing to operate on. The callback is set before
  // Setup so that the row is complete once it shows the message.
  if (auto* item = holder.root->Get<ChatContentItem>()) item->onOperation = onMessageOperation;
  holder.cell->Setup(data);
}

// --- Its rows ---

void ChatContentNotice::Setup(const ChatContentData& data) {
  noticeText->Set(ChatViewExt::GetContentText(data.message));
}

bool ChatContentItem::IsOwn() const { return SocialHelper::IsSelf(message_.sendID); }

void ChatContentItem::Awake() {
  body->onClick.Add([this] { OnClickBody(); });
  // Resend gets a copy, because message_ is replaced as soon as the row is set up again.
  resendBtn->onClick.Add([this] { SocialController::Instance().chatHandler.Resend(MsgStruct(message_)); });
}

void ChatContentItem::Setup(const ChatContentData& data) {
  // Comes first: IsOwn and the subclasses' SetContent read message_ and not the argument.
  message_ = data.message;
  const LocalUser sender = UserDB::GetUserInfo(message_.sendID);
  side->SetCurrentState(IsOwn() ? "Own" : "Other");
  playerView->Setup(sender);
  // The server's clock counts seconds, sendTime milliseconds. At server time 180 a message with
  // sendTime 120,000 is 60 s old.
  const Phrase age = SocialSdkViewUtils::GetIntervalByStamp(SocialSdk::Get().getServerTimestampFunc() -
                                                            message_.sendTime / 1000);
  const bool hasFailed = message_.status == ChatConst::MsgStatusSendFailed;
  // Others' messages show name and age. An own one shows its age only once it is neither failed
  // nor on its way.
  timeText->Set(!IsOwn()    ? Phrase::Colored("#5B3A52", sender.DisplayName()) + "   " + age
                : hasFailed ? LanguageHelper::Text("chat_send_failed")
                : message_.status == ChatConst::MsgStatusSending ? LanguageHelper::Text("chat_sending")
                                                                 : age);
  resendBtn->object->SetActive(hasFailed);
  // Must run before the height is read below, since it decides how tall the body gets.
  SetContent(data);
  Box& row = *Box::Of(object);
  row.SetSize({row.Size().x, kAboveBody + body->GetBox().Size().y});
  // Only an own message can have failed: right beside it, however short it is.
  const Box &failed = body->GetBox(), &resend = resendBtn->GetBox();
  // The body's x counts from the row's right edge. In a row of 600 with the body at -80 and 200
  // wide, and a button of 50, the button goes to 600 - 80 - 200 - 50 - 12 = 258. For a very wide
  // body it stops at 0 and doesn't leave the row.
  const float besideBody =
      row.Size().x + failed.Position().x - failed.Size().x - resend.Size().x - kBeforeBody;
  resendBtn->GetBox().SetPosition({std::max(besideBody, 0.0f), resend.Position().y});
}

void ChatContentChat::SetContent(const ChatContentData&) {
  // A row 700 wide leaves 480 for the words before they wrap.
  const float widest = Box::Of(object)->Size().x - kBesideText;
  Write(*msgContentText, WordsOf(message_), widest);
  const std::shared_ptr<MsgStruct> quoted = QuotedIn(message_);
  Write(*quoteText, quoted ? ChatViewExt::GetQuoteText(*quoted) : "", widest);
  SetTranslateView();
  // Comes after the three texts and the translation marks, because their sizes and whether they
  // are active decide the body's size.
  body->object->Get<Layout>()->Apply();
}

// A translation that has just come unfolds below its message.
void ChatContentChat::SetTranslateView() {
  TranslateHandler& translator = SocialController::Instance().translate;
  const bool isAwaited = translator.Translating(message_.clientMsgID);
  const SocialTranslateData* known = translator.TranslateByCache(message_.clientMsgID);
  const bool isShown = !isAwaited && known && known->displayable;
  translating->SetActive(isAwaited);
  translatorMark->SetActive(isShown);
  // A refresh of the row while it waits mustn't start the dots anew, hence the check whether they
  // are running.
  if (!isAwaited)
    dots_.Kill();
  else if (!dots_.Running())
    dots_ = Hop(*translating);
  dividingLine->SetActive(isAwaited || isShown);
  Write(*translateText, isShown ? known->translateMsg.text() : "", Box::Of(object)->Size().x - kBesideText);

  auto* fading = translateText->object->GetOrAdd<Group>();
  // The row may be set up again in the middle of a fade, perhaps for another message. It is first
  // brought to its final look, and then animated only if something has changed.
  Tween::KillAll(fading);
  Tween::KillAll(dividingLine);
  fading->alpha = 1;
  dividingLine->SetLocalScale(1);
  // True only if this row was already waiting for this very message. If it waited for message A
  // and now shows B, which isn't awaited, both flags are false and nothing moves.
  const bool wasAwaited =
      std::exchange(awaited_, isAwaited ? message_.clientMsgID : "") == message_.clientMsgID;
  // Showing or hiding a known translation doesn't animate either, for it was awaited neither
  // before nor now. When the wait begins the line unfolds alone; when the translation comes, its
  // text fades in as well.
  if (wasAwaited == isAwaited) return;
  dividingLine->SetLocalScale({0, 1, 1});
  Tween::Scale(dividingLine, 1, 0.2f);
  if (!isShown) return;
  fading->alpha = 0;
  Tween::To<&Group::alpha>(fading, 1, 0.2f);
}

void ChatContentChat::OnClickBody() {
  if (onOperation) onOperation(*body->object, message_);
}

void ChatContentHelp::Awake() {
  ChatContentItem::Awake();
  visitBtn->onClick.Add([this] {
    // Taken before the UI closes, which may take this row and its message_ with it.
    const ws::UserInfo asker = VMTransfer::Transfer(UserDB::GetUserInfo(message_.sendID));
    Run::Get<TheUI>().CloseAllUI();
    GameManager::VisitHomeModule().CallOnPerson(asker, VisitMode::TradingPostHelp);
  });
  Listen<EventFriendRefrsh>([this] { ShowNeed(); });
}

void ChatContentHelp::SetContent(const ChatContentData&) {
  // Asks once per message: the list refreshes its rows for many reasons, and each refresh would
  // otherwise send the same query. The answer arrives as EventFriendRefrsh, which calls ShowNeed.
  if (!IsOwn() && std::exchange(asked_, message_.clientMsgID) != message_.clientMsgID)
    GameManager::FriendsDataManager().QueryUserInfosForType({message_.sendID}, QueryUserInfoType::friendInfo);
  ShowNeed();
}

// A visit is always possible, but the order may be done.
void ChatContentHelp::ShowNeed() {
  const ws::UserInfoEx& asker = GameManager::FriendsDataManager().GetUserInfoEx(message_.sendID);
  // Until the asker's data has come, the button looks as if help were still wanted.
  visitBtn->grey = asker.has_userinfo() && !asker.orderishelp();
}

void ChatContentIProductHelp::Awake() {
  ChatContentItem::Awake();
  giveBtn->onStep.Add([this](int) { OnProductHelpBtn(); });
  // Subscribed once per row and not in Setup, which would add another subscription at each
  // refresh. The handler looks up whatever helpId_ is current.
  subscriptions_ += GameManager::GuildModule().HelpContentChange.Subscribe([this] { HelpContentChange(); });
}

void ChatContentIProductHelp::SetContent(const ChatContentData& data) {
  const std::string& id = data.custom.helpinitiate().helpid();
  // A held button would go on giving to the request that the row shows now, and gives_ would claim
  // that the player had begun with it.
  if (id != helpId_) {  // the list has moved under the finger
    giveBtn->EndHold();
    gives_ = false;
  }
  helpId_ = id;
  HelpContentChange();
}

void ChatContentIProductHelp::HelpContentChange() {
  // Null until the clan's data on this request has arrived. The row then shows its loading state,
  // and HelpContentChange fills it later.
  const ws::HelpContent* help = GameManager::GuildModule().GetHelpContentById(helpId_);
  phase->SetCurrentState(help ? "Known" : "Loading");
  if (!help) return;
  const int item = help->itemlist().itemid();
  itemIcon->sprite = ItemArt::GetItemSprite(item);
  // The lower bound of 1 avoids a division by zero. With 3 of 4 given the bar stands at 0.75.
  slider->value = float(help->currpg()) / float(std::max(1, help->targetpg()));
  sliderText->Set(fmt::format("{}/{}", help->currpg(), help->targetpg()));
  havaText->Set(gives_ ? LanguageHelper::Text("chat_give_on")
                       : LanguageHelper::Format("you_have", GameManager::PlayerData().GetItemNum(item)));
  const bool isComplete = help->currpg() >= help->targetpg();
  // A complete request offers an amount of 0, so that there is nothing left to claim.
  const ItemConf piece{item, isComplete ? 0 : help->itemlist().itemnumber()};
  claim->Show({piece});
  MissingResources::ShowOn(*giveBtn, {{piece}});
  ownText->Set(LanguageHelper::Text(isComplete ? "chat_help_complete" : "chat_help_own"));
  // The conditions are checked again at each change and before each gift, so OnProductHelpBtn can
  // go by the button's interactable flag alone.
  giveBtn->SetInteractable(!IsOwn() && !isComplete && help->expirets() > DateUtil::NewDate(),
                           LanguageHelper::Text(IsOwn() ? "chat_help_own" : "order_help_no_request_tip"));
}

void ChatContentIProductHelp::OnProductHelpBtn() {
  HelpContentChange();  // it may have lapsed since
  const ws::HelpContent* help = GameManager::GuildModule().GetHelpContentById(helpId_);
  if (!help || !giveBtn->interactable) return;
  // The request is copied and the button held by a Ref, since the popup may answer long after the
  // row has changed or gone.
  const auto give = [request = *help, from = Ref<Object>(giveBtn->object)](bool hasGoods) {
    if (hasGoods) GameManager::GuildModule().SendHelpClick(request, from);
  };
  gives_ = true;
  const int missing =
      GameManager::PlayerData().DifferNumByIdAndNum(help->itemlist().itemid(), help->itemlist().itemnumber());
  if (missing <= 0) return give(true);
  const bool isAsked = !giveBtn->IsRepeating();  // who holds on gives what there is, and buys nothing
  // The hold ends before the popup opens, or its steps would go on beneath it. If the hold was
  // already repeating, it just stops here.
  giveBtn->EndHold();
  if (!isAsked) return;
  OrderMaterialPopup::ShowDialog({.itemList = {{help->itemlist().itemid(), missing}},
                                  .onSure = give,
                                  .exchangeType = ExchangeType::NoAnim});
}

void ChatContentCard::Awake() {
  ChatContentItem::Awake();
  joinBtn->busyWhile = [] { return Underway::Has("group.join"); };
  // Reads teamId_ at the tap, so a row that was reused joins the team it shows now.
  joinBtn->onClick.Add([this] { TeamHandler::JoinTeam(teamId_); });
}

void ChatContentCard::SetContent(const ChatContentData&) {
  GroupJson details;
  sdk::GroupInfo team;
  // FromJson returns the error, so empty means success. If either step fails the team may be
  // without id and name; isRead then keeps the button off, and a general title replaces the name.
  const bool isRead = FromJson(message_.chatCardElem->details, details, "card").empty() &&
                      team.ParseFromString(FromBase64(details.group).value_or(""));
  teamId_ = team.groupid();
  teamName->Set(team.groupname().empty() ? LanguageHelper::Text("chat_card_team")
                                         : TeamHandler::NameOf(GroupConvert::ServerDataToLocal(team)));
  joinBtn->SetInteractable(isRead && !GroupDB::GetJoinedGroup(teamId_),
                           LanguageHelper::Text("team_application_fail_in_team"));
}

}  // namespace game
