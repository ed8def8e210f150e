/*
 * Ties an address in two rounds with the account service: SendCode has a code sent, and Bind hands
 * in the typed one. Both may outlast the window, so they hold a Ref and test it after the wait.
 * While the window is open, a sent code and all failures end in Report, which sets codeSentTo_ and
 * thereby whether a code can be typed.
 */
#include "game/account/login/EmailDialog.h"

#include "game/account/login/ChoiceDialog.h"
#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"
#include "game/config/language/LanguageHelper.h"
#include "game/ui/tips/EventTipMessage.h"

namespace game {

VIEW(EmailDialog, UI::Dialog)

namespace {

// The same address, however it was typed.
std::string Plain(std::string address) {
  std::erase(address, ' ');
  // The cast matters: std::tolower is undefined for a negative char, which a byte beyond ASCII can
  // be.
  for (char& sign : address) sign = char(std::tolower(static_cast<unsigned char>(sign)));
  return address;
}

}  // namespace

void EmailDialog::ShowStart() {
  address->placeholder = LanguageHelper::Text("email_address");
  code->placeholder = LanguageHelper::Text("account_verify_title");
  Report(LanguageHelper::Text("account_velq_login_desc"));
  sendButton->onClick.Add([this] {
    sendButton->busy = true;
    Forget(SendCode(this, Plain(address->text)));
  });
  confirmButton->onClick.Add([this] {
    if (code->text.empty()) return code->Focus();
    confirmButton->busy = true;
    // Uses the address that the code went to, not the field's text, which may have been edited
    // since.
    Forget(Bind(this, codeSentTo_, code->text));
  });
}

void EmailDialog::Report(Phrase news, std::string codeSentTo) {
  status->Set(std::move(news));
  codeSentTo_ = std::move(codeSentTo);
  sendButton->busy = confirmButton->busy = false;
  code->Set("");
  code->interactable = !codeSentTo_.empty();
  confirmButton->SetInteractable(!codeSentTo_.empty(), LanguageHelper::Text("email_code_first"));
}

Task<> EmailDialog::SendCode(Ref<EmailDialog> dialog, std::string to) {
  std::string_view failure;
  bool mayHaveOne = false;  // from before
  try {
    const Core::Resp<> reply = co_await Run::Get<AccountSDK>().EmailLogin(to);
    constexpr int kTooMany = 429;
    // After too many requests an earlier code may still be at hand, so the code field opens for
    // this address. Other failures lock it.
    mayHaveOne = reply.code == kTooMany;
    failure = reply.Successful() ? "" : mayHaveOne ? "email_too_many" : "email_invalid";
  } catch (const std::runtime_error&) {
    failure = "email_unreachable";
  }
  if (!dialog) co_return;
  if (failure.empty())
    dialog->Report(LanguageHelper::Format("account_verify_desc_format", to), to);
  else
    dialog->Report(LanguageHelper::Text(failure), mayHaveOne ? to : "");
}

Task<> EmailDialog::Bind(Ref<EmailDialog> dialog, std::string to, std::string code) {
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  BindResult result;
  std::string_view failure = "email_wrong_code";
  try {
    if (user) result = co_await Run::Get<AccountSDK>().EmailBind(to, code, user);
  } catch (const std::runtime_error&) {
    failure = "email_unreachable";
  }
  if (result.isBind) Toast("email_linked");
  // A player who has closed the window isn't asked about another account any more.
  if (!dialog) co_return;
  // No userInfo means failure, and passing the address on allows another try. With userInfo,
  // isBind tells a tie that was made from an address that another account has.
  if (!result.userInfo) co_return dialog->Report(LanguageHelper::Text(failure), to);
  dialog->Close();
  if (!result.isBind) ChoiceDialog::ShowDialog(result.userInfo);
}

}  // namespace game
