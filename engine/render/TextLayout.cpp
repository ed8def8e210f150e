/*
 * Shapes a text into glyphs, groups them into clusters, breaks these into lines and places each
 * sign, after which carets, points and links can be looked up. Shape runs once and keeps widths in
 * em, so trying another font size or box width takes only another BreakLines. Cut then shortens
 * what is too long, and Place turns the final lines into signs and gives the clusters their x. The
 * lookups rest on that x and on the empty cluster that closes the list.
 */
#include "engine/render/TextLayout.h"

#include "engine/core/Run.h"
#include "engine/core/Utf8.h"
#include "engine/render/LineBreak.h"

namespace engine {
namespace {

// Capital letters stand in the middle of a line, so that a text centred in a button looks centred. Half their
// height:
constexpr float kCapitalMiddle = 0.365f;
// A picture in the text is this much of an em wide and high, and reaches below the base line.
constexpr float kPictureSize = 1.2f, kPictureDrop = 0.24f;
// How much too wide a text may be by rounding: it fits a box of its own measured width.
constexpr float kRounding = 0.01f;

// How amounts are written, whoever writes them: "X3" and "x3" are ×3, and "2k" is 2K. Empty for what is no
// part of an amount.
std::string_view AmountSign(std::string_view text, size_t at) {
  // The caller asks for each glyph, so other characters leave before any word is searched.
  if (text[at] != 'x' && text[at] != 'X' && text[at] != 'k') return {};
  const size_t begin = text.find_last_of(" \n", at) + 1;  // 0 in the first word
  const std::string_view word = text.substr(begin, text.find_first_of(" \n", begin) - begin);
  // Digits and dots, not starting with a dot: "2.5" passes, ".5" and "" don't.
  const auto isNumber = [](std::string_view part) {
    return !part.empty() && part[0] != '.' && part.find_first_not_of("0123456789.") == part.npos;
  };
  // Everything before the last k must be a number, so "2k" matches, while "x2k" and "ok" stay as
  // written.
  if (text[at] == 'k') return word.back() == 'k' && isNumber(word.substr(0, word.size() - 1)) ? "K" : "";
  return at == begin && isNumber(word.substr(1)) ? "×" : "";
}

}  // namespace

TextLayout::TextLayout(std::string_view text, const TextStyle& style, Vec2 box)
    : text_(style.tags ? RichText::Parse(text, style.size) : RichText::Plain(text)) {
  Shape(style.weight);
  fontSize_ = style.size;
  letterSpacing_ = style.letterSpacing;
  air_ = std::max(style.lineHeight - 1, 0.f);
  BreakLines(style, box);
  // Goes down by 1 and ends exactly on minSize: from 28 with a minimum of 20.5 the last steps are
  // 21 and 20.5. At the minimum it stops, whether the text fits or not, and leaves the rest to
  // Cut.
  while (style.minSize > 0 && fontSize_ > style.minSize && !Fits(style, box)) {
    fontSize_ = std::max(fontSize_ - 1, style.minSize);
    BreakLines(style, box);
  }
  // Centred lines look best about equally long: as narrow as the same number of them can be, with whole
  // words.
  if (style.align == TextAlign::Center && style.wrap && box.x > 0 && LineCount() > 1 && Fits(style, box)) {
    const int lines = LineCount();
    // The widest stretch without a break is the lower bound, since anything narrower would split
    // it.
    float narrow = 0, wide = box.x, word = 0;
    for (const Cluster& cluster : clusters_) {
      if (!cluster.space) narrow = std::max(narrow, word += WidthOf(cluster));
      if (cluster.breakAfter || cluster.newline) word = 0;
    }
    // Halves the range while `wide` stays a width known to give the same number of lines. With a
    // box of 300 and a longest word of 100, six rounds bring the range from 200 down to about 3.
    while (wide - narrow > 4) {
      const float middle = (narrow + wide) / 2;
      BreakLines(style, {middle, box.y});
      (LineCount() == lines ? wide : narrow) = middle;
    }
    // The last width tried may have given too many lines, so the lines are broken once more at the
    // one that is known to work.
    BreakLines(style, {wide, box.y});
  }
  // Must come before the visible bytes and the size are read, since it may drop lines and shorten
  // the last one.
  const std::vector<Glyph> dots = Cut(style, box);
  visible_ = clusters_[lines_.back().end].position;
  for (const Line& line : lines_) size_.x = std::max(size_.x, line.width);
  size_.y = Height();
  // Without a box width the lines are aligned within the widest of them. Balanced lines are still
  // centred in the full box, not in the narrower width found above.
  Place(style, box.x > 0 ? box.x : size_.x, dots);
}

void TextLayout::Shape(FontWeight weight) {
  const Fonts& fonts = Run::Get<Fonts>();
  const std::string_view text = text_.text;
  for (uint32_t span = 0; span < text_.spans.size(); ++span) {
    const RichText::Span& look = text_.spans[span];
    const size_t spanEnd = span + 1 < text_.spans.size() ? text_.spans[span + 1].begin : text.size();
    for (size_t begin = look.begin; begin < spanEnd;) {
      const auto firstGlyph = static_cast<uint32_t>(glyphs_.size());
      // A run ends at a line break or with its span, whichever comes first, so newlines never
      // reach the font.
      const size_t end = std::min(text.find('\n', begin), spanEnd);
      if (end == begin || look.picture >= 0) {
        const bool newline = end == begin;
        // A newline or a picture gets a cluster with no glyphs. The picture's takes the whole rest
        // of its span, so a caret can't stand inside it.
        clusters_.push_back(
            {static_cast<uint32_t>(begin), firstGlyph, span, newline ? 0 : kPictureSize, false, newline});
        begin = newline ? begin + 1 : spanEnd;
        continue;
      }
      fonts.Shape(text.substr(begin, end - begin), look.bold ? FontWeight::ExtraBold : weight, glyphs_);
      for (uint32_t g = firstGlyph; g < glyphs_.size(); ++g) {
        Glyph& glyph = glyphs_[g];
        // The font counts from the start of the run; from here on positions count from the start
        // of the text.
        glyph.position += static_cast<uint32_t>(begin);
        if (const std::string_view sign = AmountSign(text, glyph.position); !sign.empty()) {
          std::vector<Glyph> other;
          fonts.Shape(sign, look.bold ? FontWeight::ExtraBold : weight, other);
          // Only the glyph changes. It keeps the position of the letter it replaces, so carets and
          // Text() still speak of the "x" that was written. This comes before the width is added,
          // which must be that of the new sign.
          other[0].position = glyph.position;
          glyph = other[0];
        }
        // Glyphs of the same position, such as a letter and its accent, share a cluster and add up
        // their widths. The first glyph of a run opens its own, as the last cluster belongs to
        // something earlier.
        if (g == firstGlyph || clusters_.back().position != glyph.position) {
          clusters_.push_back({glyph.position, g, span, 0});
        }
        clusters_.back().width += glyph.advance;
      }
      begin = end;
    }
  }
  // Runs before the closing cluster is added, so the last character has no next one and gets no
  // break after it.
  for (size_t i = 0; i < clusters_.size(); ++i) {
    const auto characterAt = [&](size_t position) { return NextCharacter(text, position); };
    Cluster& cluster = clusters_[i];
    const char32_t character = characterAt(cluster.position);
    cluster.space = IsBreakingSpace(character);
    cluster.breakAfter =
        i + 1 < clusters_.size() && MayBreakBetween(character, characterAt(clusters_[i + 1].position));
  }
  const auto lastSpan = static_cast<uint32_t>(text_.spans.size() - 1);
  // Its firstGlyph ends the glyph range of the cluster before it, and its position is the caret's
  // place behind the text.
  clusters_.push_back(
      {static_cast<uint32_t>(text.size()), static_cast<uint32_t>(glyphs_.size()), lastSpan, 0});
}

float TextLayout::WidthOf(const Cluster& cluster) const {
  // Letter spacing is added once for each cluster that has a width, so newlines and the end stay
  // at 0. Place moves its pen by the same rule; if they differed, lines would miss their measured
  // width.
  return cluster.width * text_.spans[cluster.span].scale * fontSize_ +
         (cluster.width > 0 ? letterSpacing_ : 0);
}

void TextLayout::BreakLines(const TextStyle& style, Vec2 box) {
  lines_.clear();
  float top = 0;
  const auto add = [&](uint32_t begin, uint32_t end) {
    Line line{begin, end};
    // Starts from the cluster at `begin`, even when the line is empty, so that an empty line has a
    // height, too. That cluster exists because of the closing one.
    float width = 0, scale = text_.spans[clusters_[begin].span].scale;
    for (uint32_t i = begin; i < end; ++i) {
      width += WidthOf(clusters_[i]);
      // The running width counts spaces, but the line's takes it over only at other clusters,
      // which leaves out the spaces at its end.
      if (!clusters_[i].space) line.width = width;
      scale = std::max(scale, text_.spans[clusters_[i].span].scale);
    }
    line.height = scale * fontSize_ * style.lineHeight;
    line.top = top;
    top -= line.height;
    lines_.push_back(line);
  };

  const auto count = static_cast<uint32_t>(clusters_.size() - 1);
  const float limit = style.wrap && box.x > 0 ? box.x + kRounding : std::numeric_limits<float>::max();
  uint32_t begin = 0, breakAt = 0;
  float width = 0;
  // Spaces may hang over the limit, and the first cluster of a line stays however wide it is, so
  // each line makes progress. With a limit of 100 and clusters of 20, "ab cdef" overflows at e; if
  // a break is allowed after the space, the line ends there and counting starts again at c.
  for (uint32_t i = 0; i < count; ++i) {
    const Cluster& cluster = clusters_[i];
    width += WidthOf(cluster);
    if (cluster.newline) {
      add(begin, i + 1);
      begin = i + 1;
      width = 0;
    } else if (width > limit && !cluster.space && i > begin) {
      // A break from an earlier line doesn't count. If this line has none, the word is split
      // before the cluster that overflowed.
      const uint32_t end = breakAt > begin ? breakAt : i;
      add(begin, end);
      begin = end;
      width = 0;
      i = end - 1;  // the rest of the word begins the next line
    } else if (cluster.breakAfter) {
      breakAt = i + 1;
    }
  }
  // Also adds the empty line after a final newline, and the one line of an empty text, so
  // lines_.back() is valid from here on.
  add(begin, count);
}

// Two lines of size 20 at a line height of 1.25 are 50 high, 5 of it air, and fit a box of 45.
bool TextLayout::IsTooHigh(Vec2 box) const { return box.y > 0 && Height() - Air() > box.y + kRounding; }

bool TextLayout::Fits(const TextStyle& style, Vec2 box) const {
  if ((style.maxLines > 0 && LineCount() > style.maxLines) || IsTooHigh(box)) return false;
  return box.x <= 0 || std::all_of(lines_.begin(), lines_.end(),
                                   [&](const Line& l) { return l.width <= box.x + kRounding; });
}

std::vector<Glyph> TextLayout::Cut(const TextStyle& style, Vec2 box) {
  const size_t all = lines_.size();
  // The limit on lines holds for every kind of overflow; the box's height drops lines only for Cut
  // and Ellipsis, and one line is left even then.
  if (style.maxLines > 0) lines_.resize(std::min(all, size_t(style.maxLines)));
  const bool mustFit = style.overflow != TextOverflow::Show;
  while (mustFit && lines_.size() > 1 && IsTooHigh(box)) lines_.pop_back();
  Line& last = lines_.back();
  const float limit = mustFit && box.x > 0 ? box.x + kRounding : std::numeric_limits<float>::max();
  // When lines were dropped, the last one goes on to be shortened even if it fits, since it may
  // need dots.
  if (lines_.size() == all && last.width <= limit) return {};

  std::vector<Glyph> dots;
  float dotsWidth = 0;
  if (style.overflow == TextOverflow::Ellipsis) Run::Get<Fonts>().Shape("…", style.weight, dots);
  for (const Glyph& dot : dots) dotsWidth += dot.advance * fontSize_;
  float width = 0, solidWidth = 0;
  uint32_t solidEnd = last.begin;
  for (uint32_t i = last.begin; i < last.end; ++i) {
    width += WidthOf(clusters_[i]);
    // With a limit of 100, dots of 15 and letters of 20, four letters stay: 80 + 15 fits, 100 + 15
    // doesn't. If not even the first letter fits, the line is left with the dots alone.
    if (width + dotsWidth > limit) break;
    // Ending at the last cluster that isn't a space or newline puts the dots right behind a word.
    if (!clusters_[i].space && !clusters_[i].newline) {
      solidWidth = width;
      solidEnd = i + 1;
    }
  }
  last.end = solidEnd;
  last.width = solidWidth + dotsWidth;
  return dots;
}

void TextLayout::Place(const TextStyle& style, float boxWidth, const std::vector<Glyph>& dots) {
  signs_.reserve(glyphs_.size() + dots.size());
  for (const Line& line : lines_) {
    const float free = boxWidth - line.width;
    Vec2 pen(style.align == TextAlign::Left     ? 0
             : style.align == TextAlign::Center ? free / 2
                                                : free,
             line.top - line.height / 2 - kCapitalMiddle * line.height / style.lineHeight);
    for (uint32_t i = line.begin; i < line.end; ++i) {
      const RichText::Span& span = text_.spans[clusters_[i].span];
      const float signSize = span.scale * fontSize_;
      clusters_[i].x = pen.x;
      if (span.picture >= 0) {
        const Vec2 corner = pen - Vec2(0, kPictureDrop * signSize);
        signs_.push_back({0, 0, kPictureSize * signSize, corner, std::nullopt, span.picture});
        pen.x += kPictureSize * signSize;
      }
      for (uint32_t g = clusters_[i].firstGlyph; g < clusters_[i + 1].firstGlyph; ++g) {
        const Glyph& glyph = glyphs_[g];
        signs_.push_back({glyph.font, glyph.index, signSize, pen + glyph.offset * signSize, span.color});
        pen.x += glyph.advance * signSize;
      }
      if (clusters_[i].width > 0) pen.x += letterSpacing_;
    }
    // Set before the dots are drawn, so the caret at the end of a cut text stands in front of
    // them.
    clusters_[line.end].x = pen.x;  // the next line, if it begins there, sets it anew
    if (&line != &lines_.back()) continue;
    for (const Glyph& dot : dots) {
      signs_.push_back({dot.font, dot.index, fontSize_, pen, std::nullopt});
      pen.x += dot.advance * fontSize_;
    }
  }
}

size_t TextLayout::ClusterAt(size_t position) const {
  // Finds the last cluster that begins at or before the position, so a byte in the middle of a
  // character leads to that character. What was cut off counts as the end of the last line.
  const auto behind = std::upper_bound(clusters_.begin(), clusters_.end(), position,
                                       [](size_t p, const Cluster& c) { return p < c.position; });
  return std::min(size_t(behind - clusters_.begin()) - 1, size_t(lines_.back().end));
}

Rect TextLayout::CaretAt(size_t position) const {
  const size_t cluster = ClusterAt(position);
  // At a wrap the cluster belongs to the line that begins with it, so the caret shows at the start
  // of the next line.
  const auto behind = std::upper_bound(lines_.begin(), lines_.end(), cluster,
                                       [](size_t c, const Line& l) { return c < l.begin; });
  const Line& line = *std::prev(behind);
  return {clusters_[cluster].x, line.top - line.height, 0, line.height};
}

const TextLayout::Line& TextLayout::LineAt(float y) const {
  // Lines run downwards, so the first whose lower edge is below y is the one. Above the text that
  // is the first line, below it the last.
  const auto line =
      std::find_if(lines_.begin(), lines_.end(), [&](const Line& l) { return y > l.top - l.height; });
  return line == lines_.end() ? lines_.back() : *line;
}

size_t TextLayout::PositionAt(Vec2 point) const {
  const Line& line = LineAt(point.y);
  // Behind the last character of a wrapped line the caret would already stand in the next one.
  const uint32_t end = &line == &lines_.back() ? line.end : line.end - 1;
  uint32_t nearest = line.begin;
  for (uint32_t i = line.begin; i <= end; ++i) {
    if (std::abs(clusters_[i].x - point.x) < std::abs(clusters_[nearest].x - point.x)) nearest = i;
  }
  return clusters_[nearest].position;
}

size_t TextLayout::PositionAfter(size_t position) const {
  return clusters_[std::min(ClusterAt(position) + 1, clusters_.size() - 1)].position;
}

size_t TextLayout::PositionBefore(size_t position) const {
  const size_t cluster = ClusterAt(position);
  return clusters_[cluster > 0 ? cluster - 1 : 0].position;
}

std::string_view TextLayout::LinkAt(Vec2 point) const {
  const Line& line = LineAt(point.y);
  // LineAt returns a line for any height, so points above or below the text are sorted out here.
  if (point.y > 0 || point.y < line.top - line.height) return {};
  for (uint32_t i = line.begin; i < line.end; ++i) {
    const float right = clusters_[i].x + WidthOf(clusters_[i]);
    const int link = text_.spans[clusters_[i].span].link;
    if (point.x >= clusters_[i].x && point.x < right)
      return link < 0 ? std::string_view() : text_.links[link];
  }
  return {};
}

}  // namespace engine
