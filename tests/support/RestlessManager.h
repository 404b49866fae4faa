#pragma once

#include "model/net/TransferData.h"
#include "net/Changes.h"
#include "support/Game.h"

#include <functional>
#include <random>
#include <set>
#include <string>
#include <vector>

namespace test {

// Returns a club that can be changed without touching this one.
model::Club CopyOf(const model::Club& club);

// Does things at random to the club of a development run, whether they make sense or not. It knows every kind
// of change that the game's services do not make by themselves, so a new kind needs a line in its deeds.
class RestlessManager {
public:
    explicit RestlessManager(LocalGame& game); // Makes the club rich.

    // Goes on until the server has been sent so many changes and one of each kind. A kind that never comes
    // about fails the test.
    void MakeEveryKindOfChange(int atLeast);

    std::function<void(const model::Club& before, const std::string& name, const net::TransferData& fields)>
        OnFirstOfItsKind;

private:
    void ManageSquad(const model::Club& club);
    void ManageClub(const model::Club& club);
    void Trade(const model::Club& club);
    void Craft(const model::Club& club);
    void OpenPack(const model::Club& club);
    void Play(const model::Club& club);
    void WorkForSponsors(const model::Club& club);
    void Build(const model::Club& club);
    void Cheat(const model::Club& club);
    void Wait();

    template <class C>
    void Try(const C& change, const net::IChanges::Answer& done = {});
    template <class T>
    T AnyOf(const std::vector<T>& all);
    int Below(size_t count);

    LocalGame& _game;
    std::mt19937 _random{7};
    std::set<std::string> _made; // the kinds that this manager has made itself
    std::set<std::string> _missing; // the kinds that the server has not been sent yet
    int _sent = 0;
    engine::Subscription _sending;
};

}
