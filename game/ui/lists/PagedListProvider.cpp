#include "ui/lists/PagedListProvider.h"

namespace ui {

const engine::Table PagedListConfig::kTable =
    engine::Describe<PagedListConfig, engine::Component>("PagedListConfig",
        {
            {"ItemsPerPage", &PagedListConfig::ItemsPerPage},
            {"Prefab", &PagedListConfig::Prefab},
            {"LayoutGroup", &PagedListConfig::LayoutGroup},
            {"Pager", &PagedListConfig::Pager},
            {"Swipebar", &PagedListConfig::Swipebar},
            {"TweenInDuration", &PagedListConfig::TweenInDuration},
            {"TweenOutDuration", &PagedListConfig::TweenOutDuration},
            {"TweenType", &PagedListConfig::TweenType},
        });

BasePagedListProvider::BasePagedListProvider(const engine::Handle<PagedListConfig>& config)
    : _config(config)
{
}

void BasePagedListProvider::Bind(int page)
{
    while (std::ssize(_slots) < _config->ItemsPerPage) {
        _slots.emplace_back(
            &engine::Instantiate(*_config->Prefab, *_config->LayoutGroup, engine::Start::Hidden));
        _slots.back()->SetActive(true);
    }
    if (_config->Swipebar) {
        const bool isByFinger = engine::Input::Current().IsByFinger;
        _config->Swipebar->GetObject().SetActive(isByFinger);
        if (_config->Pager)
            _config->Pager->GetObject().SetActive(!isByFinger);
    }
    JumpToPage(page);
}

void BasePagedListProvider::JumpToPage(int pageIndex)
{
    FinishSlide();
    Data().SelectPage(pageIndex);
    Refresh();
}

void BasePagedListProvider::Refresh()
{
    FillSlots();
    if (_config->Pager)
        _config->Pager->UpdateData(this);
    if (_config->Swipebar)
        _config->Swipebar->UpdateData(this);
}

// The end of the way out starts the way in, and the end of that puts the slots back where they rest.
void BasePagedListProvider::FinishSlide()
{
    while (_slide.IsRunning())
        engine::Tween(_slide).Cancel(engine::Cancelled::AsDone);
}

void BasePagedListProvider::Turn(int step)
{
    FinishSlide();
    const int page = Data().SelectedPageIndex() + step;
    if (page < 0 || page >= Data().PageCount())
        return;
    if (_config->TweenType == engine::Ease::None) {
        JumpToPage(page);
        return;
    }
    const engine::Handle<engine::Rect> layout = &engine::Rect::Of(*_config->LayoutGroup);
    const glm::vec2 rest = layout->Position();
    const float way = layout->Size().x * static_cast<float>(step);
    _slide = Slide(rest.x, rest.x - way, _config->TweenOutDuration).OnDone([this, layout, rest, way, page] {
        Data().SelectPage(page);
        Refresh();
        layout->SetPosition({rest.x + way, rest.y});
        _slide = Slide(rest.x + way, rest.x, _config->TweenInDuration)
                     .With(_config->TweenType)
                     .OnDone([layout, rest] { layout->SetPosition(rest); });
    });
}

engine::Tween BasePagedListProvider::Slide(float from, float to, float seconds)
{
    engine::Rect& layout = engine::Rect::Of(*_config->LayoutGroup);
    const auto step = [&layout](float x) { layout.SetPosition({x, layout.Position().y}); };
    return engine::Tween::Value(layout.GetObject(), from, to, seconds, step).InRealTime();
}

}
