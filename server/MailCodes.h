// Codes by e-mail, which prove that somebody reads an address's mail: they type the code that was sent there,
// and get a token for it.
//
// A code is so long that guessing leads nowhere. So no wrong attempt uses it up, and asking again sends the
// same one: else whoever knows an address could keep its owner out.
#pragma once
#include <optional>
#include <string>

#include "server/Realm.h"

namespace server {

// The code to send there now. None while a mail that was sent just before is on its way, with a code that
// still works.
std::optional<std::string> AskForCode(Realm& realm, const std::string& address);
// None for a wrong code. The right one can be used once.
std::optional<std::string> ExchangeCode(Realm& realm, const std::string& address, std::string_view code);
// A proof is good for some minutes.
bool IsAddressProven(Realm& realm, const std::string& address, const std::string& token);
void ForgetAddress(Realm& realm, const std::string& address);

}  // namespace server
