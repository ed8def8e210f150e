/*
 * Gathers the hooks that features register before main, and calls one kind of hook for all of
 * them. Facts holds the resulting lines as a sorted set, so client and server can be compared
 * whatever the order in which they were added.
 */
#include "tests/FeatureFixture.h"

namespace {

std::vector<FeatureFixture::Hooks>& All() {
  // Made at the first call, so a fixture in any file can register, whichever file is initialized
  // first.
  static std::vector<FeatureFixture::Hooks> all;  // complete before main
  return all;
}

// `hook` is a pointer to a member of Hooks; features that left it null are skipped.
template <auto hook, class... Args>
void CallAll(Args&... args) {
  for (const FeatureFixture::Hooks& feature : All()) {
    if (feature.*hook) (feature.*hook)(args...);
  }
}

}  // namespace

std::string Facts::Text() const {
  std::string text;
  for (const std::string& line : lines_) text += line + "\n";
  return text;
}

std::string Facts::Beyond(const Facts& other, std::string_view mark) const {
  std::string text;
  for (const std::string& line : lines_) {
    if (!other.lines_.contains(line)) text.append(mark).append(line).append("\n");
  }
  return text;
}

std::string Facts::Difference(const Facts& client, const Facts& server) {
  // If the client has a and b and the server b and c, this gives \"only the client: a\" and \"only
  // the server: c\".
  return client.Beyond(server, "only the client: ") + server.Beyond(client, "only the server: ");
}

FeatureFixture::FeatureFixture(Hooks hooks) { All().push_back(hooks); }

void FeatureFixture::Settle(server::Player& player) { CallAll<&Hooks::settle>(player); }

void FeatureFixture::Equip(server::Player& player, int level) { CallAll<&Hooks::equip>(player, level); }

Facts FeatureFixture::OfClient() {
  Facts facts;
  CallAll<&Hooks::ofClient>(facts);
  return facts;
}

Facts FeatureFixture::OfServer(server::Player& player) {
  Facts facts;
  CallAll<&Hooks::ofServer>(player, facts);
  return facts;
}
