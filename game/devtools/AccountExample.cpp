/*
 * A panel for trying out the account functions by hand: logging in, binding further ways to an
 * account, logging out and deleting it. Its buttons mostly start an SDK operation through Do,
 * which logs the end and has UpdateView read the login state anew. The email way takes two steps
 * in one field, first the address and then the code.
 */
#include "game/devtools/AccountExample.h"

#include "game/account/sdk/AccountSDK.h"
#include "game/account/sdk/LoginHelper.h"

namespace game {

VIEW(ExampleEmailField, View)
VIEW(AccountExample, View)

namespace {

// In the order of the buttons in `ways`, which are matched to it by index and must not outnumber
// it.
constexpr int kWays[] = {AuthType::Email, AuthType::Facebook, AuthType::Google, AuthType::AppleGameCenter};

AccountSDK& Sdk() { return Run::Get<AccountSDK>(); }
void Log(std::string_view line) { LogInfo("vantor log -> [account example]: {}", line); }

bool IsAddress(std::string_view text) {
  const size_t at = text.find('@'), dot = text.rfind('.');
  return at != 0 && at != text.npos && dot != text.npos && dot > at + 1 && dot + 1 < text.size();
}

template <class Result>
Task<> Then(Task<Result> operation, std::function<void()> next) {
  // If the operation throws, `next` is not called, so no success is logged.
  co_await std::move(operation);
  next();
}

}  // namespace

void ExampleEmailField::Awake() {
  okButton->onClick.Add([this] { Forget(SimulateEmailLogin(Life())); });
}

void ExampleEmailField::WaitEmail() {
  object->SetActive(true);
  email_.clear();
  emailField->Set("");
  emailField->placeholder = "请输入邮箱";
}

Task<> ExampleEmailField::SimulateEmailLogin(std::stop_token stop) {
  const std::string typed = emailField->text;
  // An address already kept in email_ means that the text typed now is the code.
  if (!email_.empty()) co_return onCode.Raise(email_, typed);
  if (!IsAddress(typed)) co_return LogError("input email error");
  co_await Sdk().EmailLogin(typed);
  // The view may have gone during the wait, so its members are not touched after a stop. email_ is
  // set only here, so a failed request leaves the field waiting for an address.
  if (stop.stop_requested()) co_return;
  email_ = typed;
  emailField->Set("");
  emailField->placeholder = "请输入验证码";
}

template <class Result>
void AccountExample::Do(Task<Result> operation, std::string_view done) {
  // The Ref tells whether the view still exists when the operation ends. `done` is only a view of
  // its text, so callers have to pass something lasting, such as a literal.
  Forget(Then(std::move(operation), [self = Ref<AccountExample>(this), done] {
    Log(done);
    if (self) self->UpdateView();
  }));
}

void AccountExample::Start() {
  for (size_t i = 0; i < ways.size(); ++i) {
    ways[i]->onClick.Add([this, kind = kWays[i]] {
      if (kind == AuthType::Email) return emailField->WaitEmail();
      // Read at the click, not in Start, so the same button logs in or binds according to the
      // present state.
      const LoginUser user = LoginHelper::GetLoginUserInfo();
      user ? Do(Sdk().BindPlatform(kind, user), "绑定完成...") : Do(Sdk().Login(kind), "登录完成...");
    });
  }
  emailField->onCode.Add([this](std::string address, std::string code) {
    const LoginUser user = LoginHelper::GetLoginUserInfo();
    user ? Do(Sdk().EmailBind(address, code, user), "邮箱绑定成功...")
         : Do(Sdk().EmailLogin(address, code), "邮箱登录成功...");
  });
  logoutButton->onClick.Add([this] {
    Sdk().Logout();
    Log("登出...");
    UpdateView();
  });
  deleteButton->onClick.Add([this] { Do(Sdk().AccountDelete(), "删除账号..."); });
  UpdateView();
}

void AccountExample::UpdateView() {
  const LoginUser user = LoginHelper::GetLoginUserInfo();
  panel->SetCurrentState(user ? "Bind" : "Login");
  if (user) idText->Set(fmt::format("ID: {}", user->userId));
  emailField->object->SetActive(false);
  for (size_t i = 0; i < ways.size(); ++i) {
    // A way already in use stays visible with a check mark but can't be pressed.
    const bool isBound = LoginHelper::IsLogin(kWays[i]);
    ways[i]->object->SetActive(Sdk().Offers(kWays[i]));
    ways[i]->interactable = !isBound;
    ways[i]->sprite = isBound ? "stroke/check" : "";
  }
}

}  // namespace game
