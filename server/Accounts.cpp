#include "server/Accounts.h"

#include "engine/core/Cipher.h"
#include "engine/core/Hash.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Random.h"
#include "engine/core/Run.h"
#include "game/rules/HttpEncoder.h"

namespace server {

using engine::JsonValue;

namespace {

constexpr int kGuest = 4, kEmail = 89;
constexpr int kBadRequest = 400, kNotAllowed = 401, kNoAccount = 303;

struct Answer {
  JsonValue data = {};
  int code = 200;
  std::string text = {};
};

struct Account {
  std::string name;
  int authType = kGuest;
  std::vector<int> kinds;
  FIELDS(name, authType, kinds)
};

struct AccountBook {
  int lastId = 100'000;
  std::map<int, Account> accounts;
  std::map<std::string, int> identities;          // of outside services, as "1:id"
  std::map<std::string, int> tokens;              // by their digest: whoever reads the file can't use them
  std::map<std::string, std::string> codes;       // sent to an address, and not used yet
  std::map<std::string, std::string> mailTokens;  // digests by address
  FIELDS(lastId, accounts, identities, tokens, codes, mailTokens)
};

std::string GiveToken(AccountBook& book, int id) {
  std::string token = engine::RandomKey();
  book.tokens[engine::Sha256(token)] = id;
  return token;
}

// The account's record, with a token for the one who asks.
JsonValue SignIn(AccountBook& book, int id) {
  const Account& account = book.accounts.at(id);
  JsonValue user, kinds(JsonValue::List{});
  for (const int kind : account.kinds) kinds.Add(kind);
  user.Set("userId", id);
  user.Set("name", account.name);
  user.Set("profile", "");
  user.Set("token", GiveToken(book, id));
  user.Set("authType", account.authType);
  user.Set("login_auth_types", kinds);
  return user;
}

int Open(AccountBook& book, int kind) {
  const int id = ++book.lastId;
  book.accounts[id] = {fmt::format("Player_{}", id), kind, {kind}};
  return id;
}

int OwnerOf(const AccountBook& book, const std::string& token) {
  const auto owner = book.tokens.find(engine::Sha256(token));
  if (owner == book.tokens.end()) throw Refusal{kNotAllowed, "sign in first"};
  return owner->second;
}

// There are no outside services to ask: their identities are taken at their word. An address has to be proved
// by the token of the e-mail login.
std::string Identity(const AccountBook& book, const JsonValue& info) {
  const int64_t kind = info["authType"].Int();
  const std::string& id = kind == kEmail ? info["email"].Text() : info["id"].Text();
  if (kind <= 0 || id.empty()) throw Refusal{kBadRequest, "no identity"};
  if (kind == kEmail) {
    const auto token = book.mailTokens.find(id);
    if (token == book.mailTokens.end() || token->second != engine::Sha256(info["credential"].Text()))
      throw Refusal{kNotAllowed, "the address isn't proved"};
  }
  return fmt::format("{}:{}", kind, id);
}

int KindOf(const JsonValue& info) { return static_cast<int>(info["authType"].Int()); }

JsonValue ThirdLogin(AccountBook& book, const JsonValue& info) {
  const auto owner = book.identities.find(Identity(book, info));
  if (owner == book.identities.end()) throw Refusal{kNoAccount, "no account"};
  return SignIn(book, owner->second);
}

JsonValue ThirdRegister(AccountBook& book, const JsonValue& info) {
  const std::string identity = Identity(book, info);
  if (book.identities.contains(identity)) throw Refusal{kBadRequest, "it has an account"};
  return SignIn(book, book.identities[identity] = Open(book, KindOf(info)));
}

JsonValue ThirdBind(AccountBook& book, const JsonValue& info, const std::string& token) {
  const int asking = OwnerOf(book, token);
  const int owner = book.identities.try_emplace(Identity(book, info), asking).first->second;
  Account& account = book.accounts.at(owner);
  if (std::ranges::find(account.kinds, KindOf(info)) == account.kinds.end())
    account.kinds.push_back(KindOf(info));
  account.authType = KindOf(info);
  JsonValue user = SignIn(book, owner);
  user.Set("thirdStatus", owner == asking ? 0 : 1);
  return user;
}

int Delete(AccountBook& book, const std::string& token) {
  const int id = OwnerOf(book, token);
  book.accounts.erase(id);
  std::erase_if(book.identities, [&](const auto& entry) { return entry.second == id; });
  std::erase_if(book.tokens, [&](const auto& entry) { return entry.second == id; });
  return id;
}

// A code is short: one attempt uses it up, also a wrong one.
Answer EmailLogin(AccountBook& book, const JsonValue& login) {
  const std::string address = login["email"].Text();
  const auto sent = book.codes.extract(address);
  if (!sent || sent.mapped() != login["code"].Text()) return {.code = kNotAllowed, .text = "wrong code"};
  const std::string token = engine::RandomKey();
  book.mailTokens[address] = engine::Sha256(token);
  JsonValue data;
  data.Set("token", token);
  return {data};
}

Reply Document(std::string_view title, std::string_view text) {
  return {200,
          fmt::format("<!doctype html><meta charset=utf-8><title>{0}</title>"
                      "<body style='max-width:40em;margin:2em auto;font:18px/1.5 sans-serif'><h1>{0}</h1>{1}",
                      title, text),
          "text/html"};
}

}  // namespace

int Accounts::Owner(const std::string& token) {
  const auto& tokens = realm_.World().Get<AccountBook>().tokens;
  const auto owner = tokens.find(engine::Sha256(token));
  return owner == tokens.end() ? 0 : owner->second;
}

Accounts::Guest Accounts::MakeGuest() {
  auto& book = realm_.World().Edit<AccountBook>();
  const int id = Open(book, kGuest);
  return {id, GiveToken(book, id)};
}

void Accounts::AddPages(Routes& routes) {
  routes.pages["/terms"] = [](const Request&) {
    return Document("Terms of Service",
                    "<p>Play fair, and be kind to your neighbours. The island is yours for as long as you "
                    "want it.</p>");
  };
  routes.pages["/privacy"] = [](const Request&) {
    return Document("Privacy Policy",
                    "<p>This server keeps your island, a number for your account and, if you link one, your "
                    "e-mail address. Nothing is passed on. Deleting your account deletes all of it.</p>");
  };
  using Function = std::function<Answer(AccountBook&, const JsonValue& body, const Request&)>;
  const auto page = [&](const char* path, Function function) {
    routes.pages[path] = [this, function](const Request& request) {
      const game::HttpEncoder encoder;
      const std::string text = *encoder.Decode(request.body);
      JsonValue body, reply;
      if (!engine::FromJson(text, body).empty()) body = JsonValue(text);
      Answer answer;
      try {
        realm_.Do([&] { answer = function(realm_.World().Edit<AccountBook>(), body, request); });
      } catch (const Refusal& refusal) {
        answer = {.code = refusal.code, .text = refusal.text};
      }
      reply.Set("code", answer.code);
      reply.Set("msg", answer.text);
      reply.Set("data", answer.data);
      return Reply{200, *encoder.Encode(engine::ToJson(reply))};
    };
  };
  page("/passport/guest/register", [](AccountBook& book, const JsonValue&, const Request&) -> Answer {
    return {SignIn(book, Open(book, kGuest))};
  });
  page("/passport/third/login", [](AccountBook& book, const JsonValue& body, const Request&) -> Answer {
    return {ThirdLogin(book, body)};
  });
  page("/passport/third/register", [](AccountBook& book, const JsonValue& body, const Request&) -> Answer {
    return {ThirdRegister(book, body)};
  });
  page("/passport/third/bind",
       [](AccountBook& book, const JsonValue& body, const Request& request) -> Answer {
         return {ThirdBind(book, body, request.Query("token"))};
       });
  page("/passport/account/delete",
       [this](AccountBook& book, const JsonValue&, const Request& request) -> Answer {
         Player& player = realm_.GetPlayer(Delete(book, request.Query("token")));
         player.Erase();
         player.game = player.social = nullptr;  // nobody hears what they still send
         return {};
       });
  page("/user/verification/code", [this](AccountBook& book, const JsonValue& body, const Request&) -> Answer {
    const std::string& address = body["email"].Text();
    if (address.find('@') == address.npos) throw Refusal{kBadRequest, "no address"};
    const std::string code = fmt::format("{:06}", engine::Run::Get<engine::Random>().Range(0, 1'000'000));
    book.codes[address] = code;
    if (onMail) onMail(address, code);
    return {};
  });
  page("/user/login",
       [](AccountBook& book, const JsonValue& body, const Request&) { return EmailLogin(book, body); });
}

}  // namespace server
