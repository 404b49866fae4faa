/*
 * Plays one game, closes it and starts a second on the same data to see what has survived. Changes
 * are made just before the window is asked to close, so they have to be sent while the game quits.
 * The subscription to network calls lies outside both games and records their method names in
 * order.
 */
#include "app/account/UserManager.h"
#include "core/Localization.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "model/app/AccountChanges.h"
#include "model/app/Settings.h"
#include "net/Changes.h"
#include "support/Game.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace app {
namespace {

TEST(Journey, WhatWasChangedBeforeTheWindowClosedIsThereAfterTheNextStart)
{
    std::vector<std::string> methods;
    const auto watching =
        net::OnCallStep().Subscribe([&](net::CallStep step, const net::WebMessage& message) {
            if (step == net::CallStep::RequestCreated)
                methods.push_back(message.currentPostData.method);
        });
    core::MongoId club;
    int texts = 0;
    {
        test::LocalGame game;
        const engine::Ref<IUser> user = game.Get<IUserManager>()->User();
        club = user->Id;
        texts = game.Get<core::ILocalization>()->CurrentSize();
        EXPECT_GT(texts, 0);
        EXPECT_EQ(user->Players.size(), 9U);
        game.Frames(20, 0.0001); // the cache is written
        // Spaces at the ends, the line break and the invisible direction mark are taken out. The
        // second name is empty after that and must not replace the first.
        game.Get<IUserManager>()->ChangeUserName(" Jür\u202Egen\n");
        game.Get<IUserManager>()->ChangeUserName(" \n ");
        EXPECT_EQ(user->Username, "Jürgen");
        game.Get<net::IChanges>()->Make(SaveSettingsCommand{{.AvatarId = "striker"}});
        engine::WindowNotices::Current().QuitAsked();
        game.RunUntil([&] { return game.Runtime.IsQuitting(); });
    }
    // Texts come in parts of 1000: 2500 texts take three calls, and 3000 take four.
    EXPECT_EQ(std::ranges::count(methods, "getLocalizationPart"), texts / 1000 + 1);
    // The first game is gone by now, so its last calls cannot slip into the second list.
    methods.clear();
    {
        test::LocalGame game;
        const engine::Ref<IUser> user = game.Get<IUserManager>()->User();
        EXPECT_EQ(user->Id, club);
        EXPECT_EQ(user->Username, "Jürgen");
        EXPECT_EQ(user->Settings->AvatarId, "striker");
        EXPECT_EQ(game.Get<core::ILocalization>()->CurrentSize(), texts);
    }
    // No text is fetched again, since the cache written by the first game supplies them.
    EXPECT_EQ(methods,
        (std::vector<std::string>{"getLastRecacheDate", "validateVersion", "loginAction", "getTemplates",
            "getUser", "getCompleteParkOfUser", "getPendingGameResults", "executeBatch"}));
}

}
}
