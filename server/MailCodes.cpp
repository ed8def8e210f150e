/*
 * Keeps one Mailbox for each address among the world's records and takes it through two stages.
 * AskForCode stores a code, ExchangeCode replaces it by the digest of a new token, and
 * IsAddressProven compares a token with that digest. Beside them runs a list of mailings by time,
 * with which each call of AskForCode clears away a few old addresses without searching all
 * mailboxes.
 */
#include "server/MailCodes.h"

#include "engine/core/Cipher.h"
#include "engine/core/Hash.h"
#include "engine/core/Random.h"
#include "server/Calendar.h"

namespace server {
namespace {

constexpr int64_t kCodeTime = kHour, kProofTime = 10 * kMinute;

// By address.
struct Mailbox {
  std::string code;
  Moment sent = 0;
  int mails = 0;      // with that code
  std::string proof;  // the token's digest: whoever reads the file can't use it
  Moment proved = 0;
  FIELDS(code, sent, mails, proof, proved)

  bool IsOver() const { return Now() >= std::max(sent + kCodeTime, proved + kProofTime); }
};

// Each mail, in their order. This finds the addresses that nobody asks for any more.
struct Mailing {
  std::string address;
  Moment time = 0;
  FIELDS(address, time)
};

auto Mailboxes(Realm& realm) { return realm.World().RowsOf<Mailbox, std::string>(); }

// The oldest mailings come first, so the first young one ends the work. A code exchanged at the
// end of its hour is followed by ten minutes of proof, hence the sum of both times.
void ForgetOldAddresses(Realm& realm) {
  constexpr int kAtOnce = 10;
  auto mailings = realm.World().RowsOf<Mailing>();
  for (const auto& [number, mailing] : mailings.Read({.limit = kAtOnce})) {
    if (Now() < mailing.time + kCodeTime + kProofTime) return;
    const auto mailbox = Mailboxes(realm).Find(mailing.address);
    // The address may have been mailed again since. Its mailbox then stays until the later mailing
    // has its turn.
    if (mailbox && mailbox->IsOver()) Mailboxes(realm).Erase(mailing.address);
    mailings.Erase(number);
  }
}

std::string NewCode() {
  constexpr std::string_view kSigns = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";  // no two look alike
  constexpr int kLength = 8;
  engine::Random random;
  std::string code;
  for (int i = 0; i < kLength; ++i) code += kSigns[size_t(random.Range(0, int(kSigns.size())))];
  return code;
}

// The code as it was sent, however the player has typed it.
std::string Plain(std::string_view typed) {
  // "abcd-2345 " becomes "ABCD2345".
  std::string code;
  for (const unsigned char sign : typed)
    if (std::isalnum(sign)) code += char(std::toupper(sign));
  return code;
}

}  // namespace

std::optional<std::string> AskForCode(Realm& realm, const std::string& address) {
  ForgetOldAddresses(realm);
  Mailbox mailbox = Mailboxes(realm).Find(address).value_or(Mailbox());
  // The code is also empty after it has been exchanged, so the next mail brings a new one.
  if (mailbox.code.empty() || Now() >= mailbox.sent + kCodeTime) {
    mailbox.code = NewCode();
    mailbox.mails = 0;
  } else if (Now() < mailbox.sent + mailbox.mails * kMinute) {
    return {};  // each takes a minute longer, so that nobody's mail is flooded
  }
  // The hour counts from the latest mail. After the first mail the next may follow in one minute,
  // after the second in two.
  mailbox.sent = Now();
  ++mailbox.mails;
  Mailboxes(realm).Put(address, mailbox);
  auto mailings = realm.World().RowsOf<Mailing>();
  mailings.Put(mailings.Last() + 1, {address, Now()});
  return mailbox.code;
}

std::optional<std::string> ExchangeCode(Realm& realm, const std::string& address, std::string_view code) {
  Mailbox mailbox = Mailboxes(realm).Find(address).value_or(Mailbox());
  // Without the check for an empty code, typing nothing would match a mailbox that has none.
  if (mailbox.code.empty() || Now() >= mailbox.sent + kCodeTime || Plain(code) != mailbox.code) return {};
  std::string token = engine::RandomKey();
  // The new row has no code, which is what makes the code work only once. The token itself is
  // returned but not stored.
  Mailboxes(realm).Put(address, {.sent = mailbox.sent, .proof = engine::Sha256(token), .proved = Now()});
  return token;
}

bool IsAddressProven(Realm& realm, const std::string& address, const std::string& token) {
  const auto mailbox = Mailboxes(realm).Find(address);
  return mailbox && Now() < mailbox->proved + kProofTime && mailbox->proof == engine::Sha256(token);
}

void ForgetAddress(Realm& realm, const std::string& address) {
  Mailboxes(realm).Erase(address);
  auto mailings = realm.World().RowsOf<Mailing>();
  // Mailings are keyed by number, not by address, so all of them have to be looked through.
  for (const auto& [number, mailing] : mailings.Read())
    if (mailing.address == address) mailings.Erase(number);
}

}  // namespace server
