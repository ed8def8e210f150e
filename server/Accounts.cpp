#include "server/Accounts.h"

#include "engine/core/Cipher.h"
#include "engine/core/Hash.h"
#include "engine/core/JsonValue.h"
#include "engine/core/Run.h"
#include "engine/net/WebSocket.h"
#include "game/rules/HttpEncoder.h"
#include "server/Allowance.h"
#include "server/Calendar.h"
#include "server/Hooks.h"
#include "server/MailCodes.h"
#include "server/features/Presence.h"
#include "server/social/Traces.h"

namespace server {

using engine::JsonValue;

namespace {

constexpr int kGuest = 4, kEmail = 89;
constexpr int kBadRequest = 400, kNotAllowed = 401, kNoAccount = 303, kTooMany = 429;
constexpr const char* kUnused = "unused account";
constexpr int kMostTokens = 20;             // of one account: one for each device and a few more
constexpr int64_t kTokenTime = 180 * kDay;  // unused
constexpr size_t kMostIdentities = 10, kLongestId = 254;

struct Answer {
  JsonValue data = {};
  int code = 200;
  std::string text = {};
};

struct Account {
  int authType = kGuest;
  std::vector<int> kinds;
  std::vector<std::string> identities, tokens;  // the keys of its rows, which go with it
  FIELDS(authType, kinds, identities, tokens)
};
struct Holder {
  int id = 0;
  Moment used = 0;  // a token, last
  FIELDS(id, used)
};
// What was given to those who have no account yet, by their address: nobody can keep others out.
struct Given {
  Meter<std::string> accounts, codes;
};
struct LastAccount {
  int id = 100'000;
  FIELDS(id)
};

struct AccountBook {
  Realm& realm;
  const std::string asker = {};  // the address
  Records& world = realm.World();
  Table<Account> accounts = world.RowsOf<Account>();
  // E-mail addresses and accounts of outside services, as "89:anna@farm" and "1:id".
  Table<Holder, std::string> identities = world.RowsOf<Holder, std::string>("identities");
  // Tokens are kept by their digest: whoever reads the file can't use them.
  Table<Holder, std::string> tokens = world.RowsOf<Holder, std::string>("tokens");
};

// Nobody here can ask an outside service who somebody is. Developers are taken at their word.
bool CanBeProved(const AccountBook& book, int64_t kind) {
  return kind == kEmail || (kind > 0 && book.realm.isForDevelopers);
}

int KindOf(const std::string& identity) { return std::atoi(identity.c_str()); }

// Whether the account's owner can sign in without a token.
bool HasWayBack(const AccountBook& book, int id) {
  const Account account = book.accounts.Find(id).value_or(Account());
  return std::ranges::any_of(
      account.identities, [&](const std::string& identity) { return CanBeProved(book, KindOf(identity)); });
}

// Older versions took identities of any length and number, and each sign-in had to read them.
void DropEndless(AccountBook& book, Account& account) {
  const bool isFull = account.identities.size() > kMostIdentities;
  std::erase_if(account.identities, [&](const std::string& identity) {
    if (identity.size() <= 2 * kLongestId && (!isFull || CanBeProved(book, KindOf(identity)))) return false;
    book.identities.Erase(identity);
    return true;
  });
}

// The new token takes the place of the one that was used longest ago, if there are too many.
std::string GiveToken(AccountBook& book, int id) {
  std::string token = engine::RandomKey();
  Account account = book.accounts.Find(id).value();
  DropEndless(book, account);
  if (std::ssize(account.tokens) >= kMostTokens) {
    const auto oldest = std::ranges::min_element(account.tokens, {}, [&](const std::string& digest) {
      return book.tokens.Find(digest).value_or(Holder()).used;
    });
    book.tokens.Erase(*oldest);
    account.tokens.erase(oldest);
  }
  book.tokens.Put(account.tokens.emplace_back(engine::Sha256(token)), {id, Now()});
  book.accounts.Put(id, account);
  return token;
}

// Whether the token has expired. A player without another way back keeps theirs for good.
bool IsOver(const AccountBook& book, const Holder& token) {
  return token.used != 0 && Now() >= token.used + kTokenTime && HasWayBack(book, token.id);
}

// The account's record, with a token for the one who asks.
JsonValue SignIn(AccountBook& book, int id) {
  const Account account = book.accounts.Find(id).value();
  JsonValue user, kinds(JsonValue::List{});
  for (const int kind : account.kinds) kinds.Add(kind);
  user.Set("userId", id);
  user.Set("name", fmt::format("Player_{}", id));
  user.Set("profile", "");
  user.Set("token", GiveToken(book, id));
  user.Set("authType", account.authType);
  user.Set("login_auth_types", kinds);
  return user;
}

int Open(AccountBook& book, int kind) {
  const int id = ++book.world.Edit<LastAccount>().id;
  book.accounts.Put(id, {kind, {kind}});
  book.realm.AddPlayer(id);
  return id;
}

void TakeOne(AccountBook& book, Meter<std::string> Given::*what, const Allowance& allowance) {
  if (!(book.realm.Shared<Given>().*what).Take(book.asker, allowance))
    throw Refusal{kTooMany, "too many at once"};
}

// Opens an account for whoever asks. Accounts that are never used go after a week, and a script that asks for
// them without end doesn't get enough of them to fill the disk.
int OpenToPublic(AccountBook& book, int kind) {
  TakeOne(book, &Given::accounts, {.atOnce = 30, .seconds = 60});
  const int id = Open(book, kind);
  SetDeadline(book.realm.AddPlayer(id), kUnused, 0, Now() + 7 * kDay);
  return id;
}

void Link(AccountBook& book, int id, const std::string& identity) {
  Account account = book.accounts.Find(id).value();
  if (account.identities.size() >= kMostIdentities) throw Refusal{kBadRequest, "too many are linked"};
  account.identities.push_back(identity);
  book.accounts.Put(id, account);
  book.identities.Put(identity, {id});
}

int FindOwner(AccountBook& book, const std::string& token) {
  const std::string digest = engine::Sha256(token);
  const auto holder = book.tokens.Find(digest);
  if (!holder || IsOver(book, *holder)) return 0;
  if (Now() >= holder->used + kDay) book.tokens.Put(digest, {holder->id, Now()});
  return holder->id;
}

int OwnerOf(AccountBook& book, const std::string& token) {
  const int owner = FindOwner(book, token);
  if (owner == 0) throw Refusal{kNotAllowed, "sign in first"};
  return owner;
}

// An address has to be proved by the token of the e-mail login.
std::string IdentityOf(AccountBook& book, const JsonValue& info) {
  const int64_t kind = info["authType"].Int();
  const std::string& id = kind == kEmail ? info["email"].Text() : info["id"].Text();
  if (kind <= 0 || id.empty() || id.size() > kLongestId) throw Refusal{kBadRequest, "no identity"};
  if (!CanBeProved(book, kind)) throw Refusal{kNotAllowed, "this server can't ask who that is"};
  if (kind == kEmail && !IsAddressProven(book.realm, id, info["credential"].Text()))
    throw Refusal{kNotAllowed, "the address isn't proved"};
  return fmt::format("{}:{}", kind, id);
}

int KindOf(const JsonValue& info) { return static_cast<int>(info["authType"].Int()); }

JsonValue ThirdLogin(AccountBook& book, const JsonValue& info) {
  const auto owner = book.identities.Find(IdentityOf(book, info));
  if (!owner) throw Refusal{kNoAccount, "no account"};
  return SignIn(book, owner->id);
}

JsonValue ThirdRegister(AccountBook& book, const JsonValue& info) {
  const std::string identity = IdentityOf(book, info);
  if (book.identities.Has(identity)) throw Refusal{kBadRequest, "it has an account"};
  const int id = OpenToPublic(book, KindOf(info));
  Link(book, id, identity);
  return SignIn(book, id);
}

JsonValue ThirdBind(AccountBook& book, const JsonValue& info, const std::string& token) {
  const int asking = OwnerOf(book, token);
  const std::string identity = IdentityOf(book, info);
  if (!book.identities.Has(identity)) Link(book, asking, identity);
  const int owner = book.identities.Find(identity)->id;
  Account account = book.accounts.Find(owner).value();
  if (std::ranges::find(account.kinds, KindOf(info)) == account.kinds.end())
    account.kinds.push_back(KindOf(info));
  account.authType = KindOf(info);
  book.accounts.Put(owner, account);
  JsonValue user = SignIn(book, owner);
  user.Set("thirdStatus", owner == asking ? 0 : 1);
  return user;
}

void EndTokens(AccountBook& book, int id) {
  Account account = book.accounts.Find(id).value();
  for (const std::string& digest : std::exchange(account.tokens, {})) book.tokens.Erase(digest);
  book.accounts.Put(id, account);
}

// Returns the addresses that the account had.
std::vector<std::string> Delete(AccountBook& book, int id) {
  std::vector<std::string> addresses;
  const std::string byMail = fmt::format("{}:", kEmail);
  const Account account = book.accounts.Find(id).value();
  for (const std::string& identity : account.identities) {
    book.identities.Erase(identity);
    if (identity.starts_with(byMail)) addresses.push_back(identity.substr(byMail.size()));
  }
  for (const std::string& address : addresses) ForgetAddress(book.realm, address);
  EndTokens(book, id);
  book.accounts.Erase(id);
  ForgetPlayer(book.realm.GetPlayer(id));
  return addresses;
}

Answer EmailLogin(AccountBook& book, const JsonValue& login) {
  const auto token = ExchangeCode(book.realm, login["email"].Text(), login["code"].Text());
  if (!token) throw Refusal{kNotAllowed, "wrong code"};
  JsonValue data;
  data.Set("token", *token);
  return {data};
}

bool IsAddress(const std::string& text) {
  const size_t at = text.rfind('@');  // with a name before it and a host after it
  return at != text.npos && at > 0 && at + 1 < text.size() && text.size() <= kLongestId &&
         std::ranges::none_of(text, [](unsigned char sign) { return sign <= ' '; });
}

// --- Pages ---

using Function = std::function<Answer(AccountBook&, const JsonValue& body, const Request&)>;

// Bodies are encoded JSON both ways, and a refusal is an answer like others.
Reply AnswerTo(const Request& request, Realm& realm, const Function& function) {
  // A picture on any web page can ask for what a GET does.
  if (request.method != "POST") return {405, "only by POST", "text/plain"};
  const game::HttpEncoder encoder;
  const std::string text = *encoder.Decode(request.body);
  JsonValue body, reply;
  if (!engine::FromJson(text, body).empty()) body = JsonValue(text);
  Answer answer;
  try {
    AccountBook book{realm, request.address};
    realm.Do([&] { answer = function(book, body, request); });
  } catch (const Refusal& refusal) {
    answer = {.code = refusal.code, .text = refusal.text};
  }
  reply.Set("code", answer.code);
  reply.Set("msg", answer.text);
  reply.Set("data", answer.data);
  return Reply{200, *encoder.Encode(engine::ToJson(reply))};
}

Reply Document(std::string_view title, std::string_view text) {
  return {200,
          fmt::format("<!doctype html><meta charset=utf-8><title>{0}</title>"
                      "<body style='max-width:40em;margin:2em auto;font:18px/1.5 sans-serif'><h1>{0}</h1>{1}",
                      title, text),
          "text/html"};
}

void ForgetUnused(Player& player, int64_t) {
  AccountBook book{player.realm};
  if (WhenLastSeen(player) == 0 && book.accounts.Has(player.id)) Delete(book, player.id);
}

}  // namespace

int Accounts::Owner(const std::string& token) {
  int owner = 0;
  AccountBook book{realm_};
  realm_.Do([&] { owner = FindOwner(book, token); });
  return owner;
}

Accounts::Guest Accounts::MakeGuest() {
  AccountBook book{realm_};
  const int id = Open(book, kGuest);
  return {id, GiveToken(book, id)};
}

bool Accounts::SignOutEverywhere(Player& player) {
  AccountBook book{realm_};
  if (!HasWayBack(book, player.id)) return false;
  EndTokens(book, player.id);
  for (const auto& line : {player.game, player.social})
    if (line) line->Close(engine::CloseCode::Lost);
  return true;
}

void Accounts::AddPages(Routes& routes) {
  realm_.Shared<Hooks>().Deadline(kUnused, ForgetUnused);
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
  const auto page = [&](const char* path, const Function& function) {
    routes.pages[path] = [this, function](const Request& request) {
      return AnswerTo(request, realm_, function);
    };
  };
  page("/passport/guest/register", [](AccountBook& book, const JsonValue&, const Request&) -> Answer {
    return {SignIn(book, OpenToPublic(book, kGuest))};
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
         for (const std::string& address : Delete(book, OwnerOf(book, request.Query("token"))))
           if (onForget) onForget(address);
         return {};
       });
  page("/user/verification/code", [this](AccountBook& book, const JsonValue& body, const Request&) -> Answer {
    const std::string& address = body["email"].Text();
    if (!IsAddress(address)) throw Refusal{kBadRequest, "no address"};
    // Nobody can make the server write to all the world.
    TakeOne(book, &Given::codes, {.atOnce = 25, .seconds = 10});
    const auto code = AskForCode(book.realm, address);
    if (!code) throw Refusal{kTooMany, "the last code was sent a moment ago"};
    if (onMail) onMail(address, *code);
    return {};
  });
  page("/user/login",
       [](AccountBook& book, const JsonValue& body, const Request&) { return EmailLogin(book, body); });
}

}  // namespace server
