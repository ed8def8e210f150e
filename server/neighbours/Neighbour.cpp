#include "server/neighbours/Neighbour.h"

#include "engine/core/Run.h"
#include "server/Calendar.h"
#include "server/content/Content.h"
#include "server/neighbours/Strangers.h"

namespace server {
namespace {

// Below those of the accounts.
constexpr int kFirstId = 90'001, kLastId = 99'999;

struct Line {
  int neighbour = 0;
  Occasion occasion = Occasion::Chat;
  std::string en, zh;
  FIELDS(neighbour, occasion, en, zh)
};

// Read when somebody first asks for a neighbour.
struct Cast {
  Cast() {
    Sheets sheets = Data().sheets;
    sheets.names.Add("greeting", int(Occasion::Greeting));
    sheets.names.Add("chat", int(Occasion::Chat));
    sheets.names.Add("thanks", int(Occasion::Thanks));
    neighbours = sheets.Read<Neighbour>("neighbours");
    lines = sheets.Read<Line>("neighbour_lines");
  }
  std::vector<Neighbour> neighbours;
  std::vector<Line> lines;
};

}  // namespace

int64_t Neighbour::LastSeen() const {
  const int64_t sinceArrival = ((Now() - comes) % kDay + kDay) % kDay;
  return Now() - std::max<int64_t>(0, sinceArrival - stays);
}

std::string Neighbour::Say(Occasion occasion, const Player& listener, engine::Random& dice) const {
  std::vector<const Line*> fitting;
  for (const Line& line : engine::Run::Get<Cast>().lines)
    if (line.occasion == occasion && (line.neighbour == id || line.neighbour == 0)) fitting.push_back(&line);
  const Line& line = *fitting.at(size_t(dice.Range(0, int(fitting.size()))));
  return listener.signIn.Query("lg").starts_with("zh") ? line.zh : line.en;
}

const std::vector<Neighbour>& AllNeighbours() { return engine::Run::Get<Cast>().neighbours; }

const Neighbour* FindNeighbour(int id) {
  if (id < kFirstId || id > kLastId) return nullptr;
  const Neighbour* neighbour = game::FindRow(AllNeighbours(), &Neighbour::id, id);
  return neighbour ? neighbour : FindStranger(id);
}

const Neighbour& AnyNeighbour(engine::Random& dice) {
  return AllNeighbours()[size_t(dice.Range(0, int(AllNeighbours().size())))];
}

std::optional<std::string> TranslateLine(std::string_view text, std::string_view language) {
  for (const Line& line : engine::Run::Get<Cast>().lines)
    if (line.en == text || line.zh == text) return language.starts_with("zh") ? line.zh : line.en;
  return {};
}

engine::Random Dice(std::string_view purpose, int64_t who, int64_t round) {
  uint64_t seed = 0xcbf29ce484222325;  // FNV-1a, since std::hash differs between libraries
  for (const unsigned char letter : fmt::format("{} {} {}", purpose, who, round))
    seed = (seed ^ letter) * 0x100000001b3;
  engine::Random dice;
  dice.seed(seed);
  return dice;
}

}  // namespace server
