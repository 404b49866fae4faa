#include "engine/canvas/Canvas.h"
#include "engine/canvas/Control.h"
#include "engine/canvas/Label.h"
#include "engine/draw/Screen.h"
#include "support/Visitor.h"
#include "ui/LoadingScreenMessages.h"

#include <gtest/gtest.h>

#include <regex>

namespace devtools {
namespace {

TEST(PiecesWindow, ComesWithItsSceneAndEveryPageStaysOnTheScreen)
{
    test::Visitor visitor;
    const auto scene = engine::Prefab::Load("scenes/kit");
    engine::Instantiate(*scene->Template().FindChild("Pieces"), visitor.Game.Runtime.Root());
    visitor.Game.Get<core::IMessageBus>()->Publish(ui::LoadingScreenHiddenMessage{{this}});
    visitor.Wait(0.6);
    ASSERT_EQ(visitor.Window(), "PiecesWindow");

    const std::regex key("[a-z]+_[a-z]");
    glm::vec2& screen = engine::Screen::Current().Size;
    const engine::Subscription restore([&screen, before = screen] { screen = before; });
    for (const float width : {960.f, 1280.f, 1680.f}) {
        screen = {width, 720};
        const glm::vec2 half = glm::vec2(width / 720, 1) * engine::Canvas::kWorldHeight / 2.0f;
        for (const auto& page : visitor.At("Body").Children()) {
            visitor.Wait(0.1);
            visitor.Click("Header/" + page->Name, 0.1);
            ASSERT_TRUE(page->IsActive()) << page->Name;
            for (const engine::Label* const label : page->GetAllBelow<engine::Label>()) {
                const std::string path = label->GetObject().Path();
                EXPECT_FALSE(std::regex_search(label->Text(), key)) << path << " says " << label->Text();
                const bool scrolls = path.find("/Window/") != std::string::npos;
                for (const glm::vec3& corner : label->Rect().WorldCorners())
                    EXPECT_TRUE(std::abs(corner.x) <= half.x && (scrolls || std::abs(corner.y) <= half.y))
                        << path;
            }
        }
    }
}

}
}
