#pragma once

#include "engine/canvas/ScrollView.h"

#include <functional>
#include <optional>
#include <vector>

namespace engine {

// A long list in a scroll view that has hardly more rows than can be seen: they are filled anew as it moves.
// It stands on the content and runs the way its view does. The rows are copies of a template that lies
// inactive in it and has a length of its own in that direction. In a paged view each page holds what fits.
class RowList : public Part {
public:
    Handle<Object> Template;
    Handle<ScrollView> View;
    // So many rows stand abreast; 0 means as many as fit. Rows without a breadth of their own share the room.
    int Columns = 1;
    float Gap = 12;
    Edges Padding;
    bool IsCentred = false; // Rows that do not fill the window stand in its middle.

    // The list keeps `fill` and calls it whenever a row comes into sight, before the row is shown.
    void Show(int count, std::function<void(Object& row, int index)> fill);
    void Refresh(); // Fills the rows again.
    int Count() const { return _count; }
    std::vector<Object*> Rows() const; // Returns the rows that are filled now, by their position.

    void ScrollTo(int index); // Puts that row at the start at once.
    void Reveal(int index); // Glides no further than is needed to see that row.

    void Enabled() override;
    void Disabled() override;

    static const Table kTable;

private:
    struct Shown {
        Handle<Object> Thing;
        int Index = -1;
    };

    // How the rows lie in a window of one size. Of each vector, x runs along the list and y across it.
    struct Plan {
        glm::vec2 Window{0}, Cell{0}, Start{0};
        int Abreast = 1;
        int Lines = 1; // that fit into the window
        bool IsPaged = false;

        bool operator==(const Plan&) const = default;
    };

    glm::vec2 Turned(const glm::vec2& vector) const; // from width and height to along and across, and back
    Plan MakePlan() const;
    float Length() const;
    glm::vec2 PlaceOf(int index) const;
    void Arrange();
    void ShowRows();
    void Fill(size_t row, int index);

    int _count = 0;
    std::function<void(Object&, int)> _fill;
    std::vector<Shown> _rows; // The row of an index is the one at the index modulo their number.
    Plan _plan;
    bool _isArranged = false; // It has been laid out since it was enabled.
    std::optional<int> _wanted; // the row to show once it is
    Subscription _laidOut, _moved;
};

}
