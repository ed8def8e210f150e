#include "engine/render/Font.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_OUTLINE_H
#include FT_STROKER_H
#include <hb-ot.h>
#include <hb.h>

#include <cstdlib>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/core/Utf8.h"

namespace engine {
namespace {

constexpr int kChinese = 2, kSymbols = 3;
// The Chinese font and that of the symbols have one thin weight. Their strokes grow by this much of an em to
// sit well beside the others.
constexpr float kChineseGrowth = 0.045f, kSymbolsGrowth = 0.02f;
// Has emoji and other signs. The game's own texts need none, but players write them.
constexpr std::string_view kSymbolsFile = "Symbola_hint.ttf";
// Stands for a character that no font has.
constexpr char32_t kUnknown = 0x2022;  // a dot
constexpr float kBoxAdvance = 0.6f;

std::string FindFontFile(const std::string& name) {
  namespace fs = std::filesystem;
  std::error_code none;
  if (fs::path(name).is_absolute()) return name;
  const char* home = std::getenv("HOME");
  for (const fs::path& folder : {fs::path(home ? home : "/") / ".local/share/fonts",
                                 fs::path("/usr/local/share/fonts"), fs::path("/usr/share/fonts")}) {
    for (const auto& entry :
         fs::recursive_directory_iterator(folder, fs::directory_options::skip_permission_denied, none)) {
      if (entry.path().filename() == name) return entry.path();
    }
  }
  return {};
}

bool IsIdeographic(char32_t c) {
  return (c >= 0x2E80 && c < 0xA4D0) || (c >= 0xAC00 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) ||
         (c >= 0xFE30 && c < 0xFE50) || (c >= 0xFF00 && c < 0xFFF0) || (c >= 0x20000 && c < 0x32000);
}

// The skin of the emoji before it, which one colour can't show.
bool IsSkinTone(char32_t c) { return c >= 0x1F3FB && c < 0x1F400; }

// Whether the character only changes the one beside it, and so needs no picture of its own.
bool IsUnseen(char32_t c) { return c == 0x200D || c == 0xFE0F || IsSkinTone(c); }

// Joins the character before it: an accent, a joiner, a colour or style of an emoji.
bool IsAttached(char32_t c) {
  if (c < 0x300) return false;
  switch (hb_unicode_general_category(hb_unicode_funcs_get_default(), c)) {
    case HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK:
    case HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK:
      return true;
    default:
      return c == 0x200D || IsSkinTone(c);
  }
}

// Without any font.
void ShapeAsBoxes(std::string_view text, size_t begin, size_t end, std::vector<Glyph>& glyphs) {
  for (size_t at = begin; at < end;) {
    const auto position = static_cast<uint32_t>(at);
    NextCharacter(text, at);
    glyphs.push_back({0, 0, position, kBoxAdvance, Vec2(0)});
  }
}

}  // namespace

struct Fonts::Library {
  Library() { FT_Init_FreeType(&freeType); }
  ~Library() {
    hb_buffer_destroy(buffer);
    FT_Done_FreeType(freeType);
  }
  FT_Library freeType = nullptr;
  hb_buffer_t* buffer = hb_buffer_create();
};

struct Fonts::File {
  File(FT_Library library, const std::string& path) {
    blob = hb_blob_create_from_file_or_fail(path.c_str());
    unsigned size = 0;
    const char* data = blob ? hb_blob_get_data(blob, &size) : nullptr;
    if (!data || FT_New_Memory_Face(library, reinterpret_cast<const FT_Byte*>(data), size, 0, &face)) return;
    hb_face_t* shapes = hb_face_create(blob, 0);
    font = hb_font_create(shapes);
    hb_face_destroy(shapes);
    unitsPerEm = static_cast<float>(face->units_per_EM);
  }
  ~File() {
    if (font) hb_font_destroy(font);
    if (face) FT_Done_Face(face);
    hb_blob_destroy(blob);
  }
  hb_codepoint_t Find(char32_t c) const {
    hb_codepoint_t glyph = 0;
    hb_font_get_nominal_glyph(font, c, &glyph);
    return glyph;  // 0: it has none
  }
  // Appends the glyphs of a part of the text, each with that number of this font.
  void Shape(hb_buffer_t* buffer, std::string_view text, size_t begin, size_t end, int number,
             std::vector<Glyph>& glyphs) const;

  hb_blob_t* blob = nullptr;
  hb_font_t* font = nullptr;
  FT_Face face = nullptr;
  float unitsPerEm = 1000;
};

Fonts::Fonts() : Fonts(Files{"Mplus1-Bold.otf", "Mplus1-ExtraBold.otf", "wqy-microhei.ttc"}) {}

Fonts::Fonts(const Files& files) : library_(std::make_unique<Library>()) {
  for (const std::string& name : {files.bold, files.extraBold, files.fallback, std::string(kSymbolsFile)}) {
    const std::string path = FindFontFile(name);
    auto file = path.empty() ? nullptr : std::make_unique<File>(library_->freeType, path);
    if (!file || !file->face) {
      LogError("font {} is {}: another one stands in", name, path.empty() ? "missing" : "broken");
      file = nullptr;
    }
    files_.push_back(std::move(file));
  }
}

Fonts::~Fonts() { files_.clear(); }

// The first font that has all of the text, else the first that has its first character, else any.
int Fonts::Choose(std::string_view text, FontWeight weight) const {
  // The other fonts draw Chinese as Japanese, and only some of it: two words side by side would look
  // different.
  size_t start = 0;
  const bool ideographic = !text.empty() && IsIdeographic(NextCharacter(text, start));
  const int first = ideographic ? kChinese : int(weight), second = ideographic ? int(weight) : kChinese;
  int begun = -1, any = -1;
  for (const int index : {first, second, 1 - int(weight), kSymbols}) {
    const File* file = files_[index].get();
    if (!file) continue;
    if (any < 0) any = index;
    size_t at = 0;
    bool all = true;
    while (at < text.size() && all) {
      const bool first = at == 0;
      const char32_t c = NextCharacter(text, at);
      all = file->Find(c) || IsUnseen(c);
      if (first && all && begun < 0) begun = index;
    }
    if (all) return index;
  }
  return begun >= 0 ? begun : any;
}

void Fonts::File::Shape(hb_buffer_t* buffer, std::string_view text, size_t begin, size_t end, int number,
                        std::vector<Glyph>& glyphs) const {
  hb_buffer_reset(buffer);
  hb_buffer_add_utf8(buffer, text.data(), static_cast<int>(text.size()), static_cast<unsigned>(begin),
                     static_cast<int>(end - begin));
  unsigned count = 0;
  hb_glyph_info_t* characters = hb_buffer_get_glyph_infos(buffer, &count);
  for (unsigned i = 0; i < count; ++i)
    if (IsSkinTone(characters[i].codepoint)) characters[i].codepoint = 0xFE0F;
  hb_buffer_set_not_found_glyph(buffer, Find(kUnknown));
  hb_buffer_guess_segment_properties(buffer);
  hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
  // A ligature would leave no room for the caret between its letters.
  constexpr hb_feature_t kNoLigatures = {HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)};
  hb_shape(font, buffer, &kNoLigatures, 1);
  const hb_glyph_info_t* info = hb_buffer_get_glyph_infos(buffer, &count);
  const hb_glyph_position_t* place = hb_buffer_get_glyph_positions(buffer, nullptr);
  for (unsigned i = 0; i < count; ++i) {
    glyphs.push_back({static_cast<uint16_t>(number), info[i].codepoint, info[i].cluster,
                      static_cast<float>(place[i].x_advance) / unitsPerEm,
                      Vec2(place[i].x_offset, place[i].y_offset) / unitsPerEm});
  }
}

void Fonts::Shape(std::string_view text, FontWeight weight, std::vector<Glyph>& glyphs) const {
  const auto shape = [&](size_t begin, size_t end, int font) {
    if (font < 0)
      ShapeAsBoxes(text, begin, end, glyphs);
    else
      files_[font]->Shape(library_->buffer, text, begin, end, font, glyphs);
  };

  // Chinese and Japanese characters that stand together come from one font, others each from the first that
  // has them.
  size_t runBegin = 0;
  int runFont = -2;
  for (size_t at = 0; at < text.size();) {
    const size_t begin = at;
    const bool ideographic = IsIdeographic(NextCharacter(text, at));
    while (at < text.size()) {
      size_t next = at;
      const char32_t c = NextCharacter(text, next);
      if (!IsAttached(c) && !(ideographic && IsIdeographic(c))) break;
      at = next;
    }
    const int font = Choose(text.substr(begin, at - begin), weight);
    if (font != runFont && begin > runBegin) {
      shape(runBegin, begin, runFont);
      runBegin = begin;
    }
    runFont = font;
  }
  if (runBegin < text.size()) shape(runBegin, text.size(), runFont);
}

GlyphImage Fonts::Draw(int font, uint32_t index, float size, float outline, float shift) const {
  const File* file = files_[font].get();
  if (!file) {
    const auto width = static_cast<int>(size * kBoxAdvance * 0.8f), height = static_cast<int>(size * 0.7f);
    return {{width, height}, {0, 0}, std::vector<uint8_t>(size_t(width) * height, 255)};
  }
  const auto toFixed = [](float pixels) { return static_cast<FT_Pos>(std::lround(pixels * 64)); };
  FT_Set_Char_Size(file->face, 0, toFixed(size), 72, 72);
  if (FT_Load_Glyph(file->face, index, FT_LOAD_NO_HINTING | FT_LOAD_NO_BITMAP)) return {};
  const float growth = font == kChinese ? kChineseGrowth : font == kSymbols ? kSymbolsGrowth : 0;
  if (growth > 0) FT_Outline_Embolden(&file->face->glyph->outline, toFixed(size * growth));

  FT_Glyph glyph;
  if (FT_Get_Glyph(file->face->glyph, &glyph)) return {};
  if (outline > 0) {
    FT_Stroker stroker;
    FT_Stroker_New(library_->freeType, &stroker);
    FT_Stroker_Set(stroker, toFixed(outline), FT_STROKER_LINECAP_ROUND, FT_STROKER_LINEJOIN_ROUND, 0);
    FT_Glyph_StrokeBorder(&glyph, stroker, false, true);
    FT_Stroker_Done(stroker);
  }
  FT_Vector origin{toFixed(shift), 0};
  GlyphImage image;
  if (!FT_Glyph_To_Bitmap(&glyph, FT_RENDER_MODE_NORMAL, &origin, true)) {
    const auto* drawn = reinterpret_cast<FT_BitmapGlyph>(glyph);
    const FT_Bitmap& bitmap = drawn->bitmap;
    const IVec2 pixels(bitmap.width, bitmap.rows);
    image = {pixels, {drawn->left, drawn->top - pixels.y}, std::vector<uint8_t>(size_t(pixels.x) * pixels.y)};
    for (int row = 0; row < pixels.y; ++row) {
      const uint8_t* from = bitmap.buffer + ptrdiff_t(pixels.y - 1 - row) * bitmap.pitch;
      std::copy_n(from, pixels.x, image.coverage.data() + ptrdiff_t(row) * pixels.x);
    }
  }
  FT_Done_Glyph(glyph);
  return image;
}

}  // namespace engine
