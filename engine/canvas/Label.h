#pragma once

#include "engine/base/Asset.h"
#include "engine/canvas/Part.h"
#include "engine/text/TextBlock.h"

#include <string>

namespace engine {

// A text. It wraps, shrinks to fit and is cut only then. Words that players or other outsiders wrote pass
// WithoutMarkup before they become a part of one.
//
//     + Label Text="Trophies" Font=$headline Size=44 Align=Center
class Label : public Graphic {
public:
    const std::string& Text() const { return _text; }
    void SetText(const std::string& text);
    const Ref<engine::Font>& Font() const { return _font.Get(); }
    void SetSize(float size);
    // A text that appears letter by letter shows only so many. Below 0 all are shown.
    int VisibleCharacters() const { return _visible; }
    void SetVisibleCharacters(int characters);

    // Returns the lines and glyphs as they were laid out last.
    const TextBlock& Block();

    void FieldsChanged() override { MarkForReading(); }
    float WantedWidth() override;
    float WantedHeight(float width) override;

    static const Table kTable;

protected:
    void Draw(Painter& painter, const Box& area) override;

private:
    void MarkForReading(); // The text or its look has changed.
    TextBlock& Read();

    std::string _text;
    Asset<engine::Font> _font{"Inter:medium"};
    float _size = 22, _smallestSize = 16;
    engine::Align _align = engine::Align::Left;
    Wrapping _wraps = Wrapping::Always;
    bool _cuts = true, _hasMarkup = true;
    int _visible = -1;

    TextBlock _block;
    bool _isRead = false;
    bool _isAsked = false; // the layout depends on how large it would like to be
    glm::vec2 _arranged{-1};
};

}
