/*
 * Fills a form with the server addresses in use, lets them be changed one by one or by
 * environment, and writes them into the current configuration on confirmation. Until
 * OnClickConfirm the address buttons change only what the form shows. The account part is
 * separate: ChangeLoginAccount takes effect by itself, without the confirmation.
 */
#include "game/app/ReLoginDialog.h"

#include "engine/core/Numbers.h"
#include "engine/core/Run.h"
#include "engine/core/SettingsStore.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/ConfigManager.h"
#include "game/shell/GameManager.h"

namespace game {

VIEW(ReLoginDialog, UI::Dialog)

namespace {

using Endpoints = ConfigManager::EnvironmentConfig;

// The servers to choose from, in the order in which they are offered, with their names in the settings.
constexpr std::pair<ConfigType, const char*> kTypes[] = {
    {ConfigType::Test, "Test"}, {ConfigType::Official, "Official"}, {ConfigType::PreRelease, "PreRelease"}};

// An empty string in the settings counts as no value, so the caller's default takes its place.
std::string Stored(const char* setting, const std::string& otherwise) {
  const std::string value = Run::Get<SettingsStore>().GetString(setting);
  return value.empty() ? otherwise : value;
}

}  // namespace

void ReLoginDialog::ShowStart() {
  const Endpoints& current = ConfigManager::CurrentConfig();
  std::vector<EditorOption*> options;
  for (size_t i = 0; i < address.size(); ++i) {
    // The index serves address and kTypes alike, so the two need the same length and order.
    address[i]->button->text = ConfigManager::GetEnvByType(kTypes[i].first).ipWsUrl;
    options.push_back(address[i]);
  }
  ipDropdown->Register(options, -1);
  ipDropdown->onValueChanged.Add([this](int index) {
    if (index >= 0) ipText->Set(address[index]->button->text);
  });
  ShowAddress(Stored("IpWsUrl", current.ipWsUrl));
  ipOnline->Set(Stored("IpOnlineUrl", current.baseUrl));
  ipChat->Set(Stored("IpChatUrl", current.chatWsUrl));
  ipChatSuffix->Set(Stored("IpChatSuffix", current.chatWsSuffix));
  for (const auto& [type, name] : kTypes) {
    if (Stored("ConfigType", "") == name) currentConfigType_ = int(type);
  }

  // Copied into each handler, as this local is gone when a button is pressed; the current values
  // are read at the press.
  const Endpoints developers = ConfigManager::GetEnvByType(ConfigType::Test);
  changeIp->onClick.Add(
      [this, developers] { ShowAddress(Next(ConfigManager::CurrentConfig().ipWsUrl, developers.ipWsUrl)); });
  changeIpChat->onClick.Add([this, developers] {
    ipChat->Set(Next(ConfigManager::CurrentConfig().chatWsUrl, developers.chatWsUrl));
  });
  changeIpChatSuffix->onClick.Add([this, developers] {
    ipChatSuffix->Set(Next(ConfigManager::CurrentConfig().chatWsSuffix, developers.chatWsSuffix));
  });
  changeAllConfig->onClick.Add([this] { ChangeAllConfig(); });
  showChangeLogin->onChanged.Add([this](bool isOn) { ShowChangLoginPanel(isOn); });
  changeLoginPanel->SetActive(false);
  changeLoginAccount->onClick.Add([this] { ChangeLoginAccount(); });
  confirmButton->onClick.Add([this] { OnClickConfirm(); });
}

void ReLoginDialog::ShowAddress(const std::string& shown) {
  ipText->Set(shown);
  // Stays -1 when the address is none of those offered, and the list is then refreshed without a
  // choice.
  int index = -1;
  for (size_t i = 0; i < address.size(); ++i) {
    if (address[i]->button->text == shown) index = int(i);
  }
  ipDropdown->Refresh(index);
}

const std::string& ReLoginDialog::Next(const std::string& current, const std::string& developers) {
  // The counter goes up first, so the first press gives the developers' value and the second the
  // current one. The three buttons share the counter.
  return ++currentIndex_ % 2 == 0 ? current : developers;
}

void ReLoginDialog::ChangeAllConfig() {
  // Starting from -1 this gives 1, then 3, then 2, then 1 again: (1 + 1) % 3 + 1 = 3.
  currentConfigType_ = (currentConfigType_ + 1) % 3 + 1;
  const Endpoints set = ConfigManager::GetEnvByType(ConfigType(currentConfigType_));
  ShowAddress(set.ipWsUrl);
  ipOnline->Set(set.baseUrl);
  ipChat->Set(set.chatWsUrl);
  ipChatSuffix->Set(set.chatWsSuffix);
}

void ReLoginDialog::ShowChangLoginPanel(bool isOn) {
  if (const LoginUser user = isOn ? LoginHelper::GetLoginUserInfo() : nullptr) {
    userIdInput->Set(std::to_string(user->userId));
    tokenInput->Set(user->token);
  }
  changeLoginPanel->SetActive(isOn);
}

void ReLoginDialog::ChangeLoginAccount() {
  const std::optional<int> userId = ParseNumber<int>(userIdInput->text);
  // Text that is no number changes nothing, and the panel stays open.
  if (!userId) return;
  LoginUser user = LoginHelper::GetLoginUserInfo();
  if (!user) user = std::make_shared<LoginUserInfo>();
  user->userId = *userId;
  user->token = tokenInput->text;
  LoginHelper::ChangeUserInfo(user);
  showChangeLogin->Set(false);
}

void ReLoginDialog::OnClickConfirm() {
  // A reference, so the lines below change the configuration itself before StoreAddresses runs.
  Endpoints& current = ConfigManager::CurrentConfig();
  current.ipWsUrl = ipText->text;
  current.baseUrl = ipOnline->text;
  current.chatWsUrl = ipChat->text;
  current.chatWsSuffix = ipChatSuffix->text;
  ConfigManager::StoreAddresses();
  Close();
  Run::Get<GameManager>().ShowAggreDialog();
}

}  // namespace game
