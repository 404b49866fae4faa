/*
 * Plays matches without a window and prints them as text: a scripted side against the computer, a
 * replay from a file, a referee's judgement, or series between pairings of sides. main hands the
 * words of the command line to Run, which picks the mode by their number and the first of them. A
 * single match prints a line after its turns through PrintTurn and closes with PrintResult, while
 * a series goes through PrintFigures. Bad input is thrown as ArgumentError, which main turns into
 * exit code 2.
 */
#include "devtools/matches/MatchSeries.h"
#include "devtools/matches/SampleMatch.h"
#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "match/EmptyStadium.h"
#include "match/Referee.h"
#include "match/SavedMatch.h"
#include "match/opponent/GameKI.h"
#include "match/pieces/BallBehaviourModule.h"
#include "model/match_flow/GameResult.h"

#include <fmt/format.h>

#include <charconv>
#include <cstdio>
#include <ctime>
#include <iostream>
#include <iterator>
#include <optional>
#include <string_view>
#include <vector>

namespace {

// Shows the newest record of the history, so at least one turn must have been recorded before the
// call. The hash is padded to 16 hexadecimal digits, which lets the output of two runs be compared
// line by line.
void PrintTurn(const match::Game& game)
{
    const match::TurnRecord& turn = game.History().back();
    const engine::FixedVector2 ball = game.GetBall()->Position();
    // Null while nobody has the ball, which is then printed as "loose".
    const auto holder = game.GetPlayerWithBallPossession();
    fmt::print("turn {:2}  {:016X}  {:4} steps  {:3} draws  ball {:5.2f} {:5.2f} {:5}  {}:{}\n",
        game.History().size(), turn.Hash, turn.Steps, turn.Draws, static_cast<double>(ball.X),
        static_cast<double>(ball.Y), holder ? holder->Id().Value() : "loose", game.GetTeams()[0]->Goals,
        game.GetTeams()[1]->Goals);
}

// The result is read only once the match has ended; before that there may be no winner to name.
void PrintResult(const match::Game& game)
{
    fmt::print("{}\n", game.IsEnded() ? engine::NameOf(game.Result()->Winner) : "Not played to its end");
}

// A scripted side plays at home against the computer.
void PlayOne(int seed)
{
    match::EmptyStadium stadium;
    // One seed feeds the record, the script and the computer's side, so the number on the command
    // line is all that tells one such match from another.
    const engine::Ref<match::Game> game = stadium.NewGame(devtools::SampleRecord({.Seed = seed}), "home");
    game->SetPlanner(match::Side::User, devtools::MakeScriptedSide(seed));
    // The last digit of the seed is the first argument: seed 27 gives 7 and 27. ReadCount admits
    // no negative seed, so the remainder lies from 0 to 9.
    game->SetPlanner(match::Side::Opponent, engine::MakeRef<match::GameKI>(seed % 10, seed));
    match::PlayToEnd(*game, [&] { PrintTurn(*game); });
    PrintResult(*game);
}

void Replay(const std::string& file)
{
    const std::optional<std::string> text = engine::ReadFile(file);
    if (!text)
        throw engine::ArgumentError(file + " cannot be read");
    match::SavedMatch saved;
    try {
        // Only a fault of the JSON becomes a complaint about the argument. Other exceptions pass
        // on to the guard in main.
        saved = match::ReadMatch(*text);
    } catch (const engine::JsonError&) {
        throw engine::ArgumentError(file + " is no saved match");
    }
    match::EmptyStadium stadium;
    const engine::Ref<match::Game> game = stadium.NewGame(saved.Record, saved.UserId);
    // The saved turns take the place of planners, so none is set here as PlayOne does.
    match::PlayAgain(*game, saved.Turns, [&] { PrintTurn(*game); });
    PrintResult(*game);
}

// The server's referee: reads a match from the standard input, and prints one line of JSON.
void Judge()
{
    // Reads up to the end of the input, so whoever writes the match must close the stream before
    // an answer can come.
    const std::string text(std::istreambuf_iterator<char>(std::cin), {});
    const auto played = engine::FromJson<online::RefereeCase>(text);
    match::EmptyStadium stadium;
    fmt::print("{}\n", engine::ToJson(match::Judge(stadium, played)));
    std::fflush(stdout);
}

// Takes its own copy of the figures, because looking up a deed that never happened adds it to the
// map with a count of 0.
void PrintFigures(const std::string& name, devtools::SeriesFigures figures)
{
    using enum match::Deed;
    // The mean for one match, so 100 times it is a percentage: 3 wins in 12 matches give 0.25 and
    // print as 25. Matches must not be 0, which PlayMany ensures by asking for at least one.
    const auto each = [&](int sum) { return static_cast<double>(sum) / figures.Matches; };
    // A whole of 0 counts as 1, so a side without a pass shows 0% and nothing is divided by zero.
    // 45 of 60 give 75.
    const auto percent = [](int part, int whole) { return 100.0 * part / std::max(whole, 1); };
    std::map<match::Deed, int>& deeds = figures.Deeds;
    // The widths fit the heading that PlayMany prints, where for instance " drawn" takes the 6
    // places of the second number. Change both together.
    fmt::print("{:25}{:4.0f}{:6.0f}{:5.0f}{:6.1f}{:6.1f}{:6.1f}{:7.1f}{:5.0f}%{:8.1f}{:7.1f}{:5.0f}%{:6.1f}{:"
               "5}{:8}\n",
        name, 100 * each(figures.Won), 100 * each(figures.Drawn), 100 * each(figures.Lost),
        each(figures.Goals), each(deeds[Shot]), each(deeds[Save]), each(deeds[Pass]),
        percent(deeds[PassCompleted], deeds[Pass]), each(deeds[TackleWon]), each(deeds[ThrowIn]),
        percent(figures.TurnsInPossession, figures.TurnsWithHolder), each(figures.Turns), figures.LongestLull,
        figures.LongestTurn);
    // Lets each row appear when its series is over, even when the output goes to a pipe or a file.
    std::fflush(stdout);
}

// The matches are shared among the pairings whose names contain the text.
void PlayMany(int matches, std::string_view text)
{
    std::vector<devtools::Pairing> pairings = devtools::StandardPairings();
    // An empty text is found in every name, so without a third word all pairings stay.
    std::erase_if(
        pairings, [&](const auto& pairing) { return pairing.Name.find(text) == std::string::npos; });
    if (pairings.empty())
        throw engine::ArgumentError("no pairing has such a name");
    // Rounds down, but not below one: 100 matches among 7 pairings are 14 each, 98 in all, while 3
    // among 7 still play one each.
    const int each = std::max(matches / static_cast<int>(pairings.size()), 1);
    fmt::print(
        "{} matches each. Results in percent and the ball are the first side's; a lull is in turns.\n", each);
    fmt::print(
        "{:25} won drawn lost goals shots saves passes reach tackles throws  ball turns lull longest\n", "");

    match::EmptyStadium stadium;
    int64_t steps = 0;
    for (const devtools::Pairing& pairing : pairings) {
        const devtools::SeriesFigures figures = devtools::PlaySeries(stadium, pairing, each);
        PrintFigures(pairing.Name, figures);
        steps += figures.Steps;
    }
    // This is the processor time of the whole process, so the start of the program is counted too.
    // With 2 seconds and 4 million steps the line says 0.50 us a step.
    const double seconds = static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
    fmt::print("{:.1f} s of processor time, {:.2f} us a step\n", seconds,
        1e6 * seconds / static_cast<double>(steps));
}

// Returns nothing unless the text is a whole number from 0.
std::optional<int> ReadCount(std::string_view text)
{
    int number = 0;
    const auto [end, fault] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be used up, so "12x" is refused, as are an empty text, "-1" and a number
    // too large for an int.
    if (fault != std::errc() || end != text.data() + text.size() || number < 0)
        return {};
    return number;
}

// Returns false for arguments that it does not understand.
bool Run(const std::vector<std::string>& words)
{
    // A word that fails its test falls through to the last branch, so "--many x" ends in the usage
    // line rather than in an error of its own.
    if (words.size() == 1 && ReadCount(words[0]))
        PlayOne(*ReadCount(words[0]));
    else if (words.size() == 1 && words[0] == "--judge")
        Judge();
    else if (words.size() == 2 && words[0] == "--replay")
        Replay(words[1]);
    else if ((words.size() == 2 || words.size() == 3) && words[0] == "--many" && ReadCount(words[1]))
        PlayMany(*ReadCount(words[1]), words.size() == 3 ? words[2] : "");
    else
        return false;
    return true;
}

}

int main(int count, char** arguments)
{
    // Stays true if Run throws, since the assignment is then never reached; the exit code comes
    // from the handler or the guard instead.
    bool isUnderstood = true;
    const auto run = [&] {
        try {
            isUnderstood = Run({arguments + 1, arguments + count});
        } catch (const engine::ArgumentError& error) {
            // Caught inside the guarded function, so that a mistake in the arguments ends with
            // code 2 and not with the guard's 1.
            fmt::print(stderr, "touchline-match: {}\n", error.what());
            std::exit(2);
        }
    };
    if (!engine::Guard(run))
        return 1;
    if (isUnderstood)
        return 0;
    std::fputs(
        "usage: touchline-match SEED | --replay FILE | --judge | --many MATCHES [PART OF A PAIRING'S NAME]\n",
        stderr);
    return 2;
}
