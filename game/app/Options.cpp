/*
 * Turns the words of the command line into the fields of Options. One table holds each option's
 * name, the kind of value it takes, its help text and the function that stores it, so Read and
 * Help can't disagree about what exists. A new option needs a field and a row here, but no change
 * to either of them.
 */
#include "game/app/Options.h"

#include "engine/core/Numbers.h"

namespace game {
namespace {

// Text that can't be parsed counts as 0, so it is refused just like zero and negative numbers. The
// number is overwritten even then.
template <class T>
bool ReadPositive(std::string_view text, T& number) {
  number = ParseNumber<T>(text).value_or(T(0));
  return number > 0;
}

// An empty `value` marks a switch: Read then takes no further word for it. Otherwise it is the
// placeholder that Help shows.
struct Option {
  std::string_view name, value, meaning;
  // False when the value makes no sense.
  bool (*read)(Options& options, const std::string& value);
};

// The lambdas capture nothing, so they convert to plain function pointers. Switches return the
// `true` they assign and thus can't fail; the file and folder options refuse an empty value.
constexpr Option kOptions[] = {
    {"--help", "", "shows this", [](Options& o, const std::string&) { return o.help = true; }},
    {"--headless", "", "plays the same game with no display",
     [](Options& o, const std::string&) { return o.headless = true; }},
    {"--seconds", "N", "ends after that long",
     [](Options& o, const std::string& v) { return ReadPositive(v, o.seconds); }},
    {"--screenshot", "FILE.png", "keeps the last frame",
     [](Options& o, const std::string& v) { return o.screenshot = v, !v.empty(); }},
    {"--dialogs", "FILE.png", "draws all dialogs on one picture, and ends",
     [](Options& o, const std::string& v) { return o.dialogs = v, !v.empty(); }},
    {"--particles", "", "lists how many particles each effect needs, and ends",
     [](Options& o, const std::string&) { return o.particles = true; }},
    {"--sounds", "", "lists how long and how loud each sound is, and ends",
     [](Options& o, const std::string&) { return o.sounds = true; }},
    {"--record", "FILE", "plays into a WAV file instead of the speakers",
     [](Options& o, const std::string& v) { return o.record = v, !v.empty(); }},
    {"--developer", "", "shows the button of the developers' panel",
     [](Options& o, const std::string&) { return o.developer = true; }},
    {"--identities", "FILE.json", "for developers: who they are at the outside sign-in services",
     [](Options& o, const std::string& v) { return o.identities = v, !v.empty(); }},
    {"--data", "DIR", "where settings and saved files go",
     [](Options& o, const std::string& v) { return o.data = v, !v.empty(); }},
    {"--size", "WxH", "of the window, in pixels",
     [](Options& o, const std::string& v) {
       // "1280x720" splits at index 4 into 1280 and 720. Without an x, or with a first part that
       // isn't positive, the height isn't read at all.
       const size_t x = v.find('x');
       return x != v.npos && ReadPositive(std::string_view(v).substr(0, x), o.size.x) &&
              ReadPositive(std::string_view(v).substr(x + 1), o.size.y);
     }},
    {"--server", "URL", "plays on that server instead of one of its own",
     [](Options& o, const std::string& v) {
       // A value of slashes only gives npos, and npos + 1 wraps to 0, leaving an empty text that
       // the next line refuses.
       o.server = v.substr(0, v.find_last_not_of('/') + 1);  // one server has one name
       return o.server.starts_with("http://") || o.server.starts_with("https://");
     }},
};

}  // namespace

// Stops at the first mistake, with the options before it already stored. When an option is
// repeated, the later value wins.
std::string Options::Read(const std::vector<std::string>& arguments) {
  for (size_t i = 0; i < arguments.size(); ++i) {
    const Option* option = nullptr;
    for (const Option& known : kOptions) {
      if (known.name == arguments[i]) option = &known;
    }
    if (!option) return "there is no option " + arguments[i] + "; --help lists them";
    const bool takesValue = !option->value.empty();
    // Moves on to the value, which the loop then skips. The next word is taken whatever it looks
    // like, even if it is an option's name.
    if (takesValue && ++i == arguments.size()) return std::string(option->name) + " needs a value";
    if (!option->read(*this, takesValue ? arguments[i] : "")) {
      return arguments[i] + " is no value for " + std::string(option->name);
    }
  }
  return "";
}

std::string Options::Help() {
  std::string help = "An island farm.\n\n";
  for (const Option& option : kOptions) {
    // Pads name and placeholder to 24 characters. "--identities FILE.json" has 22; anything beyond
    // 24 would push its meaning out of the column.
    help += fmt::format("  {:24}{}\n", fmt::format("{} {}", option.name, option.value), option.meaning);
  }
  return help;
}

}  // namespace game
