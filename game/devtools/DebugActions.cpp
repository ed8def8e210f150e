// What each of the buttons does.
#include <strings.h>

#include <ranges>

#include "engine/core/CsvFile.h"
#include "engine/core/Files.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Numbers.h"
#include "engine/core/SettingsStore.h"
#include "engine/platform/Window.h"
#include "engine/render/Renderer.h"
#include "engine/render/SpriteCache.h"
#include "engine/scene/World.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigManager.h"
#include "game/config/language/LanguageManager.h"
#include "game/devtools/DebugViewModule.h"
#include "game/map/BuildDataManager.h"
#include "game/map/plots/MapLockedCloudGroup.h"
#include "game/minigames/hub/CollectModule.h"
#include "game/net/WebsocketClient.h"
#include "game/player/catalogue/ItemJumps.h"
#include "game/production/BuildTimeManager.h"
#include "game/protocol/game/friends.pb.h"
#include "game/scene/world/Construction.h"
#include "game/shell/GameManager.h"
#include "game/social/MailModule.h"
#include "game/socialsdk/topicsync/ReliableMsg.h"
#include "game/tasks/NeededItems.h"
#include "game/tasks/tutorial/GuideModule.h"
#include "game/ui/UIModule.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {
namespace {

void Say(std::string text) { EventTipMessage::ShowTipMessage(std::move(text)); }
// Returns nothing, so an action can give its reason and leave in one statement, as in "return
// Refuse(...)".
void Refuse(const std::string& why) {
  LogError("{}", why);
  Say(why);
}

// The comma-separated values of an input, one after the other; those beyond its end are empty.
class Values {
 public:
  // Splitting an empty string yields no part at all, so one empty part is added and Count() is at
  // least 1. "a,,b" gives three parts, the middle one empty.
  explicit Values(std::string_view input) {
    for (const auto part : std::views::split(input, ',')) parts_.emplace_back(part.begin(), part.end());
    if (parts_.empty()) parts_.emplace_back();
  }
  size_t Count() const { return parts_.size(); }
  // Each read moves next_ on, so callers must ask for the values in the order in which they were
  // typed.
  std::string Text() { return next_ < Count() ? parts_[next_++] : ""; }
  // A value missing at the end gives 0 and leaves areFine_ as it was, so trailing numbers may be
  // left out. One that is there but can't be parsed also gives 0, but clears areFine_ for good.
  int Number() {
    if (next_ == Count()) return 0;
    const std::optional<int> number = ParseNumber<int>(parts_[next_++]);
    areFine_ &= number.has_value();
    return number.value_or(0);
  }
  // Takes "true" and "false" in upper or lower case. Other text, "1" for example, counts as false
  // and clears areFine_; a flag missing at the end is false without that.
  bool Flag() {
    if (next_ == Count()) return false;
    const std::string& flag = parts_[next_++];
    const bool isTrue = strcasecmp(flag.c_str(), "true") == 0;
    areFine_ &= isTrue || strcasecmp(flag.c_str(), "false") == 0;
    return isTrue;
  }
  // Whether all that were read made sense.
  bool AreFine() const { return areFine_; }

 private:
  std::vector<std::string> parts_;
  size_t next_ = 0;
  bool areFine_ = true;
};

std::string InDataFolder(std::string_view name) { return fmt::format("{}/{}", Files::DataFolder(), name); }
void Save(std::string_view name, const std::string& text) {
  if (Files::Write(InDataFolder(name), text)) Say("文件保存成功");
}

// --- Guides and mails ---

void LoadAssetItem(const std::string&) { LogError("OnClickItem"); }

void TestGuideEffectItem(const std::string& input) {
  Object* object = Run::Get<World>().Find(input);
  if (!object) return Refuse(fmt::format("There is no object \"{}\"", input));
  GuideModule::SetGuideUiFlash(*object);
  GuideModule::SetGuideObjBlink(*object);
}

// The guide is looked up before the window closes, so a wrong number leaves the window open for
// another try.
void TestPlayGuide(const std::string& input) {
  const std::optional<int> guide = ParseNumber<int>(input);
  if (!guide || !GuideModule::GetGuideConf(*guide)) return Refuse("A guide's number, please");
  GameManager::UIModule().CloseDialog("DebugViewDialog");
  GameManager::GuideModule().PlayGuide(*guide, true);
}

void TestShowDialog(const std::string&) {}

// Builds the message that a push of mails consists of and hands it to the mail module's own
// handler. The title and the content can't hold commas, since the input is split at them:
// "7,Hi,Text,60,false,false,5,2" is mail 7 with two of item 5.
void TestAddMail(const std::string& input) {
  Values values(input);
  ws::PushMailBoxInfo push;
  ws::MailInfo& mail = *push.add_mailinfo();
  mail.set_mailid(values.Number());
  mail.set_mailtitle(values.Text());
  mail.set_mailcontent(values.Text());
  mail.set_mailtime(values.Number());
  // The mailbox keeps only mails that have a text in some language.
  *mail.add_contentmap() = ws::MailContent(
      {.type = LanguageManager::CurrentLang(), .title = mail.mailtitle(), .content = mail.mailcontent()});
  mail.set_isread(values.Flag());
  mail.set_isget(values.Flag());
  // Values within braces are evaluated from left to right, so the item is read before its count.
  const ws::CommonItem reward({.itemid = values.Number(), .itemnumber = values.Number()});
  // With item 0, or none typed, the mail has no reward.
  if (reward.itemid() != 0) *mail.add_rewardinfo() = reward;
  // This has to follow the last read, because areFine_ speaks only for the values read so far.
  if (!values.AreFine())
    return Refuse("id, title, content, seconds, True or False twice, item, count, please");
  GameManager::MailModule().OnPushMailBoxInfo(push);
}

// --- Layouts ---

// A building, as the files with layouts have it.
struct Position {
  int x = 0, y = 0, z = 0;
  FIELDS(x, y, z)
};
struct Item {
  // The kind of unit, not the uid of one building, so several items can share it.
  int id = 0;
  Position pos;
  int dir = 0;
  FIELDS(id, pos, dir)
};

// Quarter turns; 0 for all that is askew.
int DirectionOf(const Object& building) {
  // Rounding comes first, so 89.7 degrees count as 90 and give 1; 270 gives 3, and 45 gives 0. The
  // remainder brings a value rounded up to 360 back to 0.
  const long degrees = std::lround(ToEuler(building.Rotation()).y) % 360;
  return degrees % 90 == 0 ? int(degrees / 90) : 0;
}

void TestSaveBuildings(const std::string&) {
  const auto& map = Run::Get<BuildDataManager>();
  std::vector<Item> items;
  // The direction is taken from the building as it stands in the scene; where there is no such
  // building, the stored one serves.
  for (const auto& [uid, unit] : map.builtConstructions) {
    const Construction* building = map.GetConstruction(uid);
    items.push_back({unit.unitId,
                     {unit.pos.x, unit.pos.y, unit.pos.z},
                     building ? DirectionOf(*building->object) : unit.dir});
  }
  Save("cfg_initbuildconf.json", ToJson(items, true));
}

void TestSaveMapCloud(const std::string&) {
  // Turns the relation round: each cloud names its plots, while the file lists the clouds of each
  // plot. Cloud A on plots 1 and 2 with cloud B on plot 2 becomes 1: [A] and 2: [A, B].
  std::vector<std::pair<std::string, JsonValue::List>> clouds;  // by plots, in the order of their first cloud
  for (const MapLockCloud* cloud : MapLockedCloudGroup::GetMapLockedCloud()) {
    const TestMapLockedCloudData data = cloud->GetConfigData();
    for (const std::string& plot : data.mapIdList) {
      auto entry = std::ranges::find(clouds, plot, [](const auto& known) { return known.first; });
      // The result of insert has to be kept, since adding to a vector can move its elements and
      // leave the old iterator invalid.
      if (entry == clouds.end()) entry = clouds.insert(entry, {plot, {}});
      entry->second.emplace_back(data.id);
    }
  }
  JsonValue table{JsonValue::Object()};
  for (auto& [plot, names] : clouds) table.Append(plot, std::move(names));
  Save("MapCloudConfig.json", ToJson(table));
}

// "x,y,z,dir;x,y,z,dir" as units of that kind. Nothing when a cell makes no sense.
std::optional<std::vector<Item>> ReadPositions(int unitId, std::string_view text) {
  std::vector<Item> items;
  for (const auto place : std::views::split(text, ';')) {
    // Skips the empty piece that a semicolon at the end or a doubled one leaves.
    if (place.empty()) continue;
    Values values(std::string_view(place.begin(), place.end()));
    const Position cell{values.Number(), values.Number(), values.Number()};
    // The check comes before the direction is read, so a place needs three values and may lack the
    // fourth: "1,0,2,3;4,0,5" gives two items, the second with direction 0.
    if (!values.AreFine() || values.Count() < 3) return std::nullopt;
    items.push_back({unitId, cell, values.Number()});
  }
  return items;
}

// Reads BuildMap.csv from the data folder and writes its positions as one flat list of items. The
// table has one line for each kind of unit, with the kind in the first cell and the positions from
// the fourth on.
void TestRefreshBuildMap(const std::string&) {
  const std::optional<std::string> table = Files::Read(InDataFolder("BuildMap.csv"));
  if (!table) return Refuse("There is no " + InDataFolder("BuildMap.csv"));
  std::vector<std::pair<int, std::vector<Item>>> units;  // by kinds, in the order of their first line
  std::string_view rest = *table;
  CsvRow row;
  for (int line = 1; TakeCsvRow(rest, row); ++line) {
    const std::optional<int> unitId = ParseNumber<int>(row.front());
    // The first line holds no unit, whatever its cells are. Lines without a number in front or
    // with fewer than four cells are passed over without a word.
    if (line == 1 || !unitId || row.size() < 4) continue;
    // The positions contain commas themselves, so reading the row has cut them into several cells.
    // Joining these from the fourth on restores the text: the cells 1 | 0 | 2 | 3;4 | 0 | 5 | 1
    // become "1,0,2,3;4,0,5,1" again.
    const auto positions =
        ReadPositions(*unitId, fmt::format("{}", fmt::join(row.begin() + 3, row.end(), ",")));
    // One bad line ends the whole action before Save, so an earlier result file stays as it was.
    if (!positions) return Refuse(fmt::format("BuildMap.csv:{}: the positions make no sense", line));
    // A line without positions must not reach the assignment below, where it would wipe out those
    // of an earlier line for the same unit.
    if (positions->empty()) continue;
    auto entry = std::ranges::find(units, *unitId, [](const auto& known) { return known.first; });
    if (entry == units.end()) entry = units.insert(entry, {*unitId, {}});
    // A later line for the same unit replaces the positions of the earlier one but keeps its place
    // in the order.
    entry->second = *positions;
  }
  std::vector<Item> items;
  for (const auto& [unitId, positions] : units) items.insert(items.end(), positions.begin(), positions.end());
  Save("cfg_newBuildMap.json", ToJson(items, true));
}

// --- Accounts and servers ---

Task<> CreateAccounts(int count) {
  // This is the module's own list, not a fresh one: numbers from earlier runs stay in it, and they
  // are written to the file again.
  std::vector<int>& made = GameManager::DebugViewModule().userIdList;
  std::string failure = "The account service has refused";
  for (int i = 0; i < count; ++i) {
    // Both logins are kept in memory before the stored ones are deleted, since a refusal further
    // down has to put them back.
    const LoginUser user = LoginHelper::GetLoginUserInfo(), guest = LoginHelper::GetGuestUserInfo();
    LoginHelper::DeleteUserInfo();
    LoginHelper::DeleteGuestUserInfo();
    // Stays null both when the login throws and when it ends without a user, so one check covers
    // the two. The text set at the top serves the second case, which brings no message of its own.
    LoginUser next;
    try {
      next = co_await Run::Get<AccountSDK>().LaunchLogin();
    } catch (const std::exception& error) {
      failure = error.what();
    }
    if (!next) {
      // Nobody is left without any account.
      if (user) LoginHelper::SaveUserInfo(user);
      if (guest) LoginHelper::SaveGuestUserInfo(guest);
      Refuse(failure);
      break;
    }
    made.push_back(next->userId);
  }
  // Reached after a refusal too, so the accounts made until then are still written down. Nothing
  // is written while the list is empty.
  if (!made.empty() && Files::Write(InDataFolder("account.txt"), fmt::format("{}", fmt::join(made, ","))))
    Say(fmt::format("{} accounts are in account.txt; the next start is with {}", made.size(), made.back()));
}

void TestCreateAccount(const std::string& input) {
  const std::optional<int> count = ParseNumber<int>(input);
  if (!count || *count < 1) return Refuse("How many accounts, please");
  Forget(CreateAccounts(*count));
}

void TestSetEnvironment(const std::string& input) {
  const std::optional<int> environment = ParseNumber<int>(input);
  // The upper bound relies on PreRelease being the highest ConfigType. An environment added above
  // it would be refused until this line changes, and the hint texts with it.
  if (!environment || *environment < 0 || *environment > int(ConfigType::PreRelease))
    return Refuse("1 test, 2 official, 3 pre-release or 0 for the game's own server, please");
  if (*environment == 0)
    ConfigManager::ClearData();
  else
    ConfigManager::SetEnv(ConfigType(*environment));
  Run::Get<Window>().AskToClose();
}

// Puts a login record together from an entry of the test list, without asking the account service,
// stores it as this device's user and asks the window to close.
void TestChangeAccount(const std::string& input) {
  const auto& list = GameManager::DebugViewModule().UserJsonData;
  const std::optional<int> index = ParseNumber<int>(input);
  if (!list) return Refuse("There is no list of test users");
  // With five users in the list, 0 to 4 are taken. The check must come before the entry is used,
  // as indexing a vector checks nothing itself.
  if (!index || *index < 0 || *index >= std::ssize(list->userInfos))
    return Refuse(
        fmt::format("A place in the list of {} test users, please, from 0", list->userInfos.size()));
  const auto& [id, token] = list->userInfos[size_t(*index)];
  const std::optional<int> userId = ParseNumber<int>(id);
  if (!userId) return Refuse("That test user has no number");

  // From here on stored state changes, so all the checks that can refuse stand above: a wrong
  // input leaves the environment and the stored user alone.
  ConfigManager::SetEnv(ConfigType::Official);
  auto user = std::make_shared<LoginUserInfo>();
  user->userId = *userId;
  user->name = "player_" + id;
  user->token = token;
  user->authType = AuthType::Guest;
  user->login_auth_types = {AuthType::Guest};
  LoginHelper::SaveUserInfo(user);
  Run::Get<SettingsStore>().SetInt("isAgreeAgreement", 1);
  Run::Get<Window>().AskToClose();
}

// --- The running game ---

void TestSetGameData(const std::string& input) {
  Values values(input);
  // Asks for exactly three parts, so neither the key nor the value can contain a comma.
  if (values.Count() != 3)
    return EventTipMessageOnce::ShowTipMessage("Error: text split by ',' length is not 3");
  const int game = values.Number();
  if (!values.AreFine()) return Refuse("A game's number, a key and a value, please");
  if (!Run::Get<WebsocketClient>().IfWebSocketConnected()) return Refuse("There is no connection");
  // The key is read in a statement of its own because C++ leaves open in which order the arguments
  // of a call are evaluated. With both reads inside the call below, key and value could change
  // places.
  const std::string key = values.Text();
  // Comes before the sending, so that the module is already waiting when the answer arrives.
  GameManager::DebugViewModule().AwaitPlayDataAnswer();
  CollectModule::SendChangeData(GameModuleId(game), PlayDataAction::Set, key, values.Text());
}

// Returns the first building found with such a slot, in the order of Products(), and 0 when there
// is none; the caller takes 0 as a refusal.
Uid BuildingWithFinished(int itemId) {
  for (const auto& [uid, product] : GameManager::BuildTimeManager().Products()) {
    for (const ProductSlot& slot : product.output)
      if (slot.itemId == itemId && slot.state == SlotStatus::Complete) return uid;
  }
  return 0;
}

void TestAutoProduct(const std::string& input) {
  Values values(input);
  // With the count settled here, a missing second value can't pass for a 0, which would mean
  // harvesting.
  if (values.Count() != 2) return Say("Please input the correct format: [item],[0/1]");
  const int itemId = values.Number();
  const bool makes = values.Number() != 0;
  if (!values.AreFine()) return Refuse("Please input the correct format: [item],[0/1]");
  // Making looks for a building that can take the product on, harvesting for one that has it
  // finished. Either way 0 means none, and the message below is chosen by the same flag.
  const Uid uid =
      makes ? NeededItems().GetProductUid(ItemJumps::GetItemInfoUID(itemId)) : BuildingWithFinished(itemId);
  if (uid == 0) return Refuse(makes ? "No free place makes that" : "None of that is finished");
  auto& production = GameManager::BuildTimeManager();
  makes ? production.ProductByUidAndItemId(uid, itemId) : production.HarvestByUidAndItemId(uid, itemId);
}

void SocialDebugLogSwitch(const std::string&) {
  auto& settings = Run::Get<SettingsStore>();
  // Only a stored 1 counts as on, so the first press switches the log on if nothing but a 0 or
  // another number is stored. The new state is saved for later and also set in the running
  // settings.
  const bool isOn = settings.GetInt("SocialDebugLogSwitch") != 1;
  settings.SetInt("SocialDebugLogSwitch", isOn);
  settings.Save();
  Say(fmt::format("社交日志开关：{}", isOn ? "开" : "关"));
  Run::Get<ReliableMsg::Settings>().logEnable = isOn;
}

void TestLanguage(const std::string&) {
  std::string empty;
  // Collects the keys first, so they reach the log as a single entry instead of one for each text.
  for (const auto& [key, text] : LanguageManager::LanguageDic())
    if (text.empty()) empty += key + "   ";
  if (empty.empty()) return Say("No text is empty");
  LogError("{}", empty);
  Say("The empty texts are in the log");
}

// Until the quality is chosen anew.
void AntiAliasingSetting(const std::string& input) {
  Quality quality = Run::Get<Renderer>().GetQuality();
  const std::optional<int> step = ParseNumber<int>(input);
  if (!step || *step < 0 || *step > 3) return Refuse("0 to 3, please");
  if (quality.tier == Quality::Tier::Plain) return Refuse("The plain picture takes one sample of each pixel");
  // The step is a power of two: 0 gives 1 sample, 1 gives 2, 2 gives 4 and 3 gives 8. The other
  // parts of the quality are set again just as they were read.
  quality.smoothing = 1 << *step;
  Run::Get<Renderer>().SetQuality(quality);
}

void TextureQualitySetting(const std::string& input) {
  const std::optional<int> step = ParseNumber<int>(input);
  // The same range as for the samples, but here the step is stored as it is.
  if (!step || *step < 0 || *step > 3) return Refuse("0 to 3, please");
  Run::Get<SpriteCache::Settings>().halvings = *step;
}

// clang-format off
constexpr IADebugItemParent kActions[] = {
    {"Load Asset Item",                "",                                                       LoadAssetItem},
    {"TestGuideEffect",                "the name of an object",                                  TestGuideEffectItem},
    {"TestPlayGuildLeagueDialog",      "a guide",                                                TestPlayGuide},
    {"TestShowDialog",                 "",                                                       TestShowDialog},
    {"Test Add Mail",                  "id,title,content,seconds,is read,is taken,item,count",   TestAddMail},
    {"TestSaveBuildings",              "",                                                       TestSaveBuildings},
    {"TestCreateAccount",              "how many",                                               TestCreateAccount},
    {"TestSetEnvironment",             "1 test, 2 official, 3 pre-release, 0 the game's own",    TestSetEnvironment},
    {"TestChangeAccount",              "a place in the list of test users, from 0",              TestChangeAccount},
    {"TestSaveMapClouds",              "",                                                       TestSaveMapCloud},
    {"TestSetGameData",                "game,key,value",                                         TestSetGameData},
    {"TestAutoProduct",                "item,1 to make or 0 to harvest",                         TestAutoProduct},
    {"依照配置刷新当前地图建筑位置", "",                                                       TestRefreshBuildMap},
    {"社交日志开关",                   "",                                                       SocialDebugLogSwitch},
    {"TestLanguage",                   "",                                                       TestLanguage},
    {"AntiAliasing",                   "0 to 3 for 1, 2, 4 or 8 samples of a pixel",              AntiAliasingSetting},
    {"TextureQuality",                 "0 for sharp pictures, to 3 for the coarsest",             TextureQualitySetting},
};
// clang-format on

}  // namespace

// The table is a constant with static storage, so the span stays valid for the whole run. An
// action becomes reachable through its row there; all share one signature, including those that
// ignore the input.
std::span<const IADebugItemParent> DebugViewModule::Actions() { return kActions; }

}  // namespace game
