#pragma once

#include "club/LookManagers.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Toggle.h"
#include "ui/BaseWindow.h"

#include <set>
#include <string>
#include <vector>

namespace ui {
class ListConfig;
}

namespace club {

// What the editors of kit and emblem share, on styles/LookEditor: three tabs, and for the piece of each tab a
// list of patterns and one of colours. An editor changes a working copy, which is kept only by Save.
class LookEditorWindow : public ui::BaseWindow {
public:
    static const engine::Table kTable;

protected:
    using Product = products::VOProductTemplate;

    // The fields of the working copy that one tab changes.
    struct Piece {
        const char* TitleKey;
        std::string& Pattern;
        engine::Ref<VOColour>& PrimaryColour;
        engine::Ref<VOColour>& SecondaryColour;
    };

    virtual void CopyLook() = 0; // Makes the working copy anew.
    virtual void ShowLook() = 0;
    virtual void SaveLook() = 0;
    virtual Piece PieceOf(int tab) = 0;
    virtual LookProducts PatternsOf(int tab) const = 0;
    virtual std::string PatternOf(const Product& product) const = 0; // Returns it as Piece::Pattern has it.
    virtual LookProducts NewPatterns() const = 0;
    virtual void ResetNewPatterns() = 0;
    virtual ColourCategory Category() const = 0;

    void Init() override;

private:
    void OnTabChanged(bool isOn);
    void OnPatternClicked(const engine::Ref<Product>& product);
    void OnColourClicked(const engine::Ref<Product>& product);
    void Save();
    void RefreshLists();

    std::vector<engine::Handle<engine::Toggle>> _tabs;
    engine::Handle<engine::Label> _partTypeText;
    engine::Handle<ui::ListConfig> _partsList, _colourList;
    engine::Handle<engine::ScrollView> _partsView;

    int _tab = 0;
    std::set<const Product*> _unseen; // These are new and were not pressed yet.
    core::EnsuredService<IColourManager> _colours;
};

}
