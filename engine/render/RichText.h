// Tags in text: <color=#E8694A>, <color=red>, <size=40>, <size=150%>, <b>, <i>, <link="id">, <a href=id> with
// their closing tags, and <sprite="folder" name="wheat">, a picture that stands in the line.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"

namespace engine {

struct RichText {
  // A stretch of text that looks the same throughout. It ends where the next one begins.
  struct Span {
    uint32_t begin = 0;
    std::optional<Color> color;  // else the whole text's
    float scale = 1;             // of the whole text's size
    bool bold = false;
    int link = -1;     // into `links`
    int picture = -1;  // into `pictures`: the span is one U+FFFC
  };
  std::string text;         // without the tags
  std::vector<Span> spans;  // at least one
  std::vector<std::string> links;
  std::vector<std::string> pictures;  // "folder/wheat"

  // `size` is the text's own, which sizes in tags are compared with. What is no known tag stays in the text.
  static RichText Parse(std::string_view tagged, float size);
  static RichText Plain(std::string_view text);
};

}  // namespace engine
