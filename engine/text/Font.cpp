/*
 * Finds fonts by name, turns text into placed glyphs and draws single glyphs as coverage.
 * Fontconfig picks the files, HarfBuzz shapes and FreeType draws. All fonts share one list of
 * faces, in which a file and index is opened once and then known by number. Shape splits a piece
 * of text into runs that one face can show, has ShapeRun lay them out at size 1 and keeps the
 * result under the text. The faces, the shaping buffer and the language are shared without a lock,
 * so calls must not overlap on different threads.
 */
#include "engine/text/Font.h"

#include "engine/base/Text.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include <cmath>
#include <cstring>
#include <map>
#include <memory>

namespace engine {
namespace {

// Makes a library's own release function the deleter of a unique_ptr, at no cost in size.
template <auto Free>
struct Freer {
    template <class T>
    void operator()(T* thing) const
    {
        Free(thing);
    }
};

template <class T, auto Free>
using Owned = std::unique_ptr<T, Freer<Free>>;
using Pattern = Owned<FcPattern, FcPatternDestroy>;

// One font as two libraries see it. Both read the same file and index, so a glyph number from
// shaping names the same glyph in drawing.
struct Face {
    Owned<FT_FaceRec, FT_Done_Face> Outlines;
    Owned<hb_font_t, hb_font_destroy> Shapes;
    // Font units in one em. Dividing by it gives measures for size 1, which hold for any size when
    // multiplied.
    float UnitsPerSize = 1000;
};

// Owns the handles of the font libraries. `Library` stands first, so that it is destroyed after the faces.
struct Faces {
    Faces()
    {
        FT_Library opened = nullptr;
        FT_Init_FreeType(&opened);
        Library.reset(opened);
    }
    ~Faces() { FcFini(); }

    FaceId Open(const std::string& file, int index)
    {
        // The number is the position in `All`, from which nothing is removed, so it stays valid. A
        // reference to a Face does not: a later Open may move the list.
        const auto [known, isNew] = Known.try_emplace({file, index}, static_cast<FaceId>(All.size()));
        if (!isNew)
            return known->second;
        Face& face = All.emplace_back();
        FT_Face outlines = nullptr;
        if (FT_New_Face(Library.get(), file.c_str(), index, &outlines) != 0)
            throw Error("cannot open the font " + file);
        face.Outlines.reset(outlines);
        const Owned<hb_blob_t, hb_blob_destroy> blob(hb_blob_create_from_file(file.c_str()));
        // For FreeType the upper half of the index may name an instance of a variable font. Only
        // the lower half is the face within the file.
        const Owned<hb_face_t, hb_face_destroy> shapes(hb_face_create(blob.get(), index & 0xffff));
        // HarfBuzz counts references: the font keeps the face and the face keeps the blob, so the
        // local owners may let go of theirs.
        face.Shapes.reset(hb_font_create(shapes.get()));
        face.UnitsPerSize = static_cast<float>(hb_face_get_upem(shapes.get()));
        return known->second;
    }

    Owned<FT_LibraryRec_, FT_Done_FreeType> Library;
    std::vector<Face> All;
    std::map<std::pair<std::string, int>, FaceId> Known;
    Owned<hb_buffer_t, hb_buffer_destroy> Buffer{hb_buffer_create()};
    std::string Language = "en";
    uint32_t LanguageTurn = 0;
};

Faces& AllFaces()
{
    static Faces faces;
    return faces;
}

Pattern Prepared(const std::string& name)
{
    Pattern pattern(FcNameParse(reinterpret_cast<const FcChar8*>(name.c_str())));
    // The language goes in before the substitutions, so that the system's rules can take it into
    // account.
    FcPatternAddString(pattern.get(), FC_LANG, reinterpret_cast<const FcChar8*>(AllFaces().Language.c_str()));
    FcConfigSubstitute(nullptr, pattern.get(), FcMatchPattern);
    FcDefaultSubstitute(pattern.get());
    return pattern;
}

std::string TextOf(const FcPattern* pattern, const char* key)
{
    FcChar8* text = nullptr;
    return FcPatternGetString(pattern, key, 0, &text) == FcResultMatch ? reinterpret_cast<const char*>(text)
                                                                       : "";
}

int IndexOf(const FcPattern* pattern)
{
    int index = 0;
    FcPatternGetInteger(pattern, FC_INDEX, 0, &index);
    return index;
}

// The font of exactly this family; the system would rather answer with any other than with none.
Pattern Find(const std::string& name)
{
    const Pattern wanted = Prepared(name);
    FcResult result = FcResultNoMatch;
    Pattern found(FcFontMatch(nullptr, wanted.get(), &result));
    // Whatever follows a colon is style: of "Sans:bold" only "Sans" is compared. A font may carry
    // several family names, and one that matches is enough.
    const std::string_view family = Trim(Split(name, ':').front());
    FcChar8* known = nullptr;
    for (int i = 0; found && FcPatternGetString(found.get(), FC_FAMILY, i, &known) == FcResultMatch; ++i) {
        if (EqualsIgnoringCase(family, reinterpret_cast<const char*>(known)))
            return found;
    }
    return nullptr;
}

}

Ref<Font> Font::Load(const std::string& name)
{
    static std::map<std::string, Ref<Font>> loaded;
    const auto known = loaded.find(name);
    if (known != loaded.end())
        return known->second;
    const Pattern found = Find(name);
    // A miss is not remembered, so each further Load or Exists of that name searches the system
    // again.
    if (!found)
        return {};
    const Ref<Font> font = MakeRef<Font>();
    font->_name = name;
    font->_face = AllFaces().Open(TextOf(found.get(), FC_FILE), IndexOf(found.get()));
    const Face& face = AllFaces().All[font->_face];
    const FT_Face metrics = face.Outlines.get();
    // FreeType's descender is negative below the baseline, hence the subtraction.
    const float height = static_cast<float>(metrics->ascender - metrics->descender) / face.UnitsPerSize;
    float capital = 0.7f;
    if (FT_Load_Char(metrics, 'H', FT_LOAD_NO_SCALE) == 0)
        capital = static_cast<float>(metrics->glyph->metrics.height) / face.UnitsPerSize;
    // Shares out the height so that capitals stand in the middle of the line. With height 1.2 and
    // capitals of 0.7 this gives 0.95 above and 0.25 below the baseline, and 0.95 - 0.7 leaves
    // 0.25 over the capitals too.
    font->_above = (height + capital) / 2;
    font->_below = (height - capital) / 2;
    return loaded[name] = font;
}

bool Font::Exists(const std::string& name) { return static_cast<bool>(Load(name)); }

void Font::SetLanguage(const std::string& code)
{
    AllFaces().Language = code;
    // Tells each font that what it has kept is out of date. It notices at its next Shape.
    ++AllFaces().LanguageTurn;
}

void Font::Shape(std::u32string_view piece, uint32_t first, std::vector<ShapedGlyph>& glyphs)
{
    constexpr size_t kMostPieces = 8192;
    // The language affects both the shapes and the choice of helping fonts, so both are forgotten.
    // A cache grown too large is emptied as a whole as well.
    if (_language != AllFaces().LanguageTurn || _pieces.size() > kMostPieces) {
        _pieces.clear();
        _helpers.clear();
        _othersKnown = false;
        _language = AllFaces().LanguageTurn;
    }
    auto known = _pieces.find(piece);
    if (known == _pieces.end()) {
        std::vector<ShapedGlyph> shaped;
        // Where the font lacks only the middle letter of three, this makes three runs: its own
        // face, a helper, its own again.
        for (size_t start = 0; start < piece.size();) {
            const FaceId face = FaceFor(piece[start]);
            size_t end = start + 1;
            while (end < piece.size() && FaceFor(piece[end]) == face)
                ++end;
            ShapeRun(face, piece, start, end - start, shaped);
            start = end;
        }
        known = _pieces.emplace(std::u32string(piece), std::move(shaped)).first;
    }
    for (const ShapedGlyph& glyph : known->second) {
        glyphs.push_back(glyph);
        // Kept glyphs count characters from the start of the piece. Adding `first` to the copy
        // lets one entry serve wherever the same text occurs.
        glyphs.back().Character += first;
    }
}

void Font::ShapeRun(FaceId face, std::u32string_view piece, size_t first, size_t count,
    std::vector<ShapedGlyph>& glyphs) const
{
    // Asks for figures of equal width, where the font has them, so that a changing number does not
    // shift about.
    static const hb_feature_t kEqualFigures{
        HB_TAG('t', 'n', 'u', 'm'), 1, HB_FEATURE_GLOBAL_START, HB_FEATURE_GLOBAL_END};
    hb_buffer_t* const buffer = AllFaces().Buffer.get();
    hb_buffer_clear_contents(buffer);
    // Passes the whole piece and marks the run within it. HarfBuzz then sees the neighbouring
    // characters as context, and its clusters count from the start of the piece, not of the run.
    hb_buffer_add_utf32(buffer, reinterpret_cast<const uint32_t*>(piece.data()),
        static_cast<int>(piece.size()), static_cast<unsigned>(first), static_cast<int>(count));
    hb_buffer_guess_segment_properties(buffer);
    // Must follow the guess, which settles script and direction from the text but knows nothing of
    // the language chosen here.
    hb_buffer_set_language(buffer, hb_language_from_string(AllFaces().Language.c_str(), -1));
    const Face& opened = AllFaces().All[face];
    hb_shape(opened.Shapes.get(), buffer, &kEqualFigures, 1);
    unsigned number = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &number);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &number);
    const float scale = 1 / opened.UnitsPerSize;
    for (unsigned i = 0; i < number; ++i) {
        // The infos and places belong to the shared buffer and are overwritten by the next run, so
        // they are copied out. No scale was set on the font, so they are in font units.
        glyphs.push_back(
            {face, infos[i].codepoint, infos[i].cluster, static_cast<float>(places[i].x_advance) * scale,
                glm::vec2(places[i].x_offset, places[i].y_offset) * scale});
    }
}

// Tries the font's own face, then the helper remembered for this character, then the system's
// other fonts in order of preference. The last step may open files, so its outcome is remembered
// even when no font has the character.
FaceId Font::FaceFor(char32_t character)
{
    const auto has = [character](FaceId face) {
        hb_codepoint_t glyph = 0;
        return hb_font_get_nominal_glyph(AllFaces().All[face].Shapes.get(), character, &glyph) != 0;
    };
    if (has(_face))
        return _face;
    const auto known = _helpers.find(character);
    if (known != _helpers.end())
        return known->second;
    if (!_othersKnown) {
        _othersKnown = true;
        _others.clear();
        FcResult result = FcResultNoMatch;
        // FcTrue leaves out fonts that add no characters to those before them. The list is made at
        // the first character that is lacking, and its files are opened only as the search reaches
        // them.
        const Owned<FcFontSet, FcFontSetDestroy> sorted(
            FcFontSort(nullptr, Prepared(_name).get(), FcTrue, nullptr, &result));
        for (int i = 0; sorted && i < sorted->nfont; ++i)
            _others.emplace_back(TextOf(sorted->fonts[i], FC_FILE), IndexOf(sorted->fonts[i]));
    }
    for (const auto& [file, index] : _others) {
        const FaceId other = AllFaces().Open(file, index);
        if (has(other))
            return _helpers[character] = other;
    }
    return _helpers[character] = _face; // shows the font's sign for "missing"
}

GlyphPicture DrawGlyph(FaceId face, uint32_t index, float pixels, float shift)
{
    const FT_Face outlines = AllFaces().All[face].Outlines.get();
    GlyphPicture picture;
    // FreeType takes sizes in 64ths of a point, and at 72 dots per inch a point is a pixel: 12.5
    // pixels become 800.
    FT_Set_Char_Size(outlines, 0, static_cast<FT_F26Dot6>(std::lround(pixels * 64)), 72, 72);
    if (FT_Load_Glyph(outlines, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0)
        return picture;
    // Moves the outline before it is rendered, in 64ths of a pixel: a shift of 0.5 becomes 32. The
    // edges are then smoothed for that position.
    if (outlines->glyph->format == FT_GLYPH_FORMAT_OUTLINE)
        FT_Outline_Translate(&outlines->glyph->outline, std::lround(shift * 64), 0);
    if (FT_Render_Glyph(outlines->glyph, FT_RENDER_MODE_NORMAL) != 0)
        return picture;
    const FT_Bitmap& bitmap = outlines->glyph->bitmap;
    if (bitmap.pixel_mode != FT_PIXEL_MODE_GRAY)
        return picture;
    picture.Width = static_cast<int>(bitmap.width);
    picture.Height = static_cast<int>(bitmap.rows);
    picture.Left = outlines->glyph->bitmap_left;
    picture.Top = outlines->glyph->bitmap_top;
    picture.Coverage.resize(static_cast<size_t>(picture.Width) * picture.Height);
    for (int row = 0; row < picture.Height; ++row) {
        // Rows in FreeType's bitmap lie `pitch` bytes apart, which may be more than the width, so
        // they are copied one by one into a picture without padding.
        std::memcpy(&picture.Coverage[static_cast<size_t>(row) * picture.Width],
            bitmap.buffer + row * bitmap.pitch, picture.Width);
    }
    return picture;
}

}
