/*
 * Turns tagged text into bare text and spans that say how each stretch of it looks. Parse goes
 * through the input from front to back and copies what lies outside tags, while a TagReader gets
 * what stands between the angle brackets. The reader keeps a stack of open tags and starts a new
 * span when that stack changes. Both write to the same RichText, so a span begins at the byte that
 * its text has reached. A tag that the reader turns down stays in the text.
 */
#include "engine/render/RichText.h"

#include <charconv>

#include "engine/core/Phrase.h"
#include "engine/core/Utf8.h"

namespace engine {
namespace {

constexpr char32_t kObject = 0xFFFC;  // stands for a picture

constexpr std::pair<std::string_view, uint32_t> kColors[] = {
    {"red", 0xE8402F},    {"green", 0x4E9A2A},  {"blue", 0x2783B0},  {"yellow", 0xFFC83D},
    {"orange", 0xF58A2C}, {"purple", 0x7D5A80}, {"white", 0xFFFFFF}, {"black", 0x4A3347},
    {"grey", 0x8E8794},   {"gray", 0x8E8794}};

// Takes off one pair of like quotes. The size is checked so that a lone quote mark isn't taken for
// its own partner.
std::string_view Unquoted(std::string_view value) {
  if (value.size() >= 2 && (value[0] == '"' || value[0] == '\'') && value.back() == value[0]) {
    return value.substr(1, value.size() - 2);
  }
  return value;
}

std::optional<Color> ReadColor(std::string_view value) {
  for (const auto& [name, rgb] : kColors) {
    if (name == value) return Color::Hex(rgb);
  }
  Color color;
  if (Color::Parse(value, color)) return color;
  return std::nullopt;
}

// Keeps the open tags; a closing tag ends the innermost of its name.
class TagReader {
 public:
  TagReader(RichText& out, float size) : out_(out), size_(size) {}

  // `tag` is what stands between < and >. False when it is none of ours.
  bool Read(std::string_view tag) {
    if (tag.starts_with('/')) return Close(tag.substr(1));
    const size_t nameEnd = std::min(tag.find_first_of("= "), tag.size());
    const std::string_view name = tag.substr(0, nameEnd);
    const std::string_view rest = tag.substr(std::min(nameEnd + 1, tag.size()));
    if (name == "sprite") return AddPicture(rest);

    RichText::Span span;
    if (name == "b") {
      span.bold = true;
    } else if (name == "color") {
      span.color = ReadColor(Unquoted(rest));
      // Turned down before anything is pushed, so that the tag stays in the text and opens no
      // span.
      if (!span.color) return false;
    } else if (name == "size") {
      const std::string_view value = Unquoted(rest);
      float number = 0;
      const auto [end, error] = std::from_chars(value.data(), value.data() + value.size(), number);
      if (error != std::errc() || !(number > 0)) return false;
      // from_chars stops at the first character that can't belong to the number, so "150%" is read
      // as 150 and gives 1.5. Without the sign, 40 in a text of size 20 gives 2.
      span.scale = value.ends_with('%') ? number / 100 : number / size_;
    } else if (name == "link" || (name == "a" && rest.starts_with("href="))) {
      span.link = static_cast<int>(out_.links.size());
      out_.links.emplace_back(Unquoted(name == "a" ? rest.substr(5) : rest));
    } else if (name != "i") {  // the fonts have no slanted letters
      return false;
    }
    open_.push_back({name, span});
    BeginSpan();
    return true;
  }

 private:
  struct Open {
    // Points into the text that Parse was given, so it holds only while that lives.
    std::string_view name;
    RichText::Span asks;
  };

  bool Close(std::string_view name) {
    const auto last =
        std::find_if(open_.rbegin(), open_.rend(), [&](const Open& o) { return o.name == name; });
    if (last == open_.rend()) return false;
    // The base of a reverse iterator lies one behind its element, hence the step. Tags opened
    // later stay open, even when they are closed in the wrong order.
    open_.erase(std::next(last).base());
    BeginSpan();
    return true;
  }

  bool AddPicture(std::string_view rest) {
    const size_t name = rest.find(" name=");
    if (name == rest.npos) return false;
    BeginSpan().picture = static_cast<int>(out_.pictures.size());
    out_.pictures.push_back(
        fmt::format("{}/{}", Unquoted(rest.substr(0, name)), Unquoted(rest.substr(name + 6))));
    AppendCharacter(out_.text, kObject);
    // Ends the picture's span right behind its one character. What follows looks as the open tags
    // ask again.
    BeginSpan();
    return true;
  }

  // Works out the look anew from the open tags, outermost first, so that inner ones win. The
  // reference holds until the next call.
  RichText::Span& BeginSpan() {
    RichText::Span span;
    for (const Open& open : open_) {
      span.bold |= open.asks.bold;
      if (open.asks.color) span.color = open.asks.color;
      // Goes by the name, since a scale of 1 may be asked for: 100% inside 200% gives 1. Sizes
      // replace each other and aren't multiplied.
      if (open.name == "size") span.scale = open.asks.scale;
      if (open.asks.link >= 0) span.link = open.asks.link;
    }
    span.begin = static_cast<uint32_t>(out_.text.size());
    // Of several tags in a row only the last span is kept, or there would be some without text.
    // This needs a span to be there already, which Plain sees to.
    if (out_.spans.back().begin == span.begin) out_.spans.pop_back();
    return out_.spans.emplace_back(span);
  }

  RichText& out_;
  float size_;
  std::vector<Open> open_;
};

}  // namespace

RichText RichText::Plain(std::string_view text) { return {std::string(text), {Span()}, {}, {}}; }

RichText RichText::Parse(std::string_view tagged, float size) {
  RichText out = Plain("");
  TagReader reader(out, size);
  while (!tagged.empty()) {
    const size_t open = tagged.find('<');
    out.text += tagged.substr(0, open);
    if (open == tagged.npos) break;
    tagged.remove_prefix(open);
    const size_t close = tagged.find_first_of("<>", 1);
    if (close != tagged.npos && tagged[close] == '>' && reader.Read(tagged.substr(1, close - 1))) {
      tagged.remove_prefix(close + 1);
    } else {
      // Passes over this one character only, so that a tag further on is still found.
      out.text += '<';
      tagged.remove_prefix(1);
      if (tagged.starts_with(Phrase::kNoTag)) tagged.remove_prefix(Phrase::kNoTag.size());
    }
  }
  return out;
}

}  // namespace engine
