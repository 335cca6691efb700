namespace Draskel.Trials.Tests;

/// <summary>A short round of each command. Several run at once, since most of them spend their time waiting for something.
/// The longest come first: otherwise the last one would run on alone.</summary>
public sealed class ShortRounds
{
    public static readonly ShortRound[] All =
    [
        new("play together FOLDER --seconds 1", "They met"),
        new("play openings --seconds 1", @"Screen +\d"),
        // This trial also floods the server with requests. On a busy machine, other players' answers may then take too long, which counts as one attempt that
        // got through. No other attempt may get through.
        new("headless rights --rounds 1 --seconds 3", "theirs(: too much[^:]* tries, 1|[^:]* tries, 0) got through", IsTimed: true),
        new("play starts --starts 1", "a character that obeys.*a character that obeys"),
        new("headless cheat --seconds 5", "[1-9][0-9]* of a member.*[1-9][0-9]* of the leader.*[1-9][0-9]* of raids.*[1-9][0-9]* of frames"),
        new("play --server ws://127.0.0.1:1 --profile FOLDER/ada --lessons off --invite draskel://FRIEND_INVITE?af_sub1=nobody --advise desert --picture FOLDER/end.png --seconds 20", "moment"),
        new("play walkthrough FOLDER --seconds 1", "[1-9][0-9]* moments"),
        new("play film FOLDER --scenes 1-2", "20 pictures"),
        new("play told --seconds 2", "\"raids\":1", IsTimed: true),
        new("play moments news FOLDER --seconds 1", "[1-9][0-9]* pictures"),
        new("play errand FOLDER --seconds 1", "[1-9][0-9]* moments"),
        new("play story FOLDER --seconds 1", "\"stuckAt\":null"),
        new("headless relay --rooms 1 --seconds 1", @"1 raids of 8 .*late by \d", IsTimed: true),
        new("headless backend --clients 4 --kills 1", "[1-9][0-9]* changes acknowledged, 0 missing", IsTimed: true),
        new("play endurance --seconds 1", "1 raids: "),
        new("play career --seconds 1", "\"stuck\":0"),
        new("play check", "0 problems"),

        new("headless arena --weapon rifle --tries 1 --seconds 2", @"rifle +\d"),
        new("headless check", "[1-9][0-9]* assets, 0 problems"),
        new("headless fuzz --seconds 1", "[1-9][0-9,]* refused"),
        new("headless items --seconds 1", "[1-9][0-9]* commands in"),
        new("headless map desert --picture FOLDER/desert.svg", "to the exit.*Drawn to"),
        new("headless month", "\"days\":30"),
        new("headless moves --seconds 1", "[1-9][0-9]* moves, .* 0 lost, 0 doubled"),
        new("headless raid --seconds 1 --record FOLDER/raid && headless replay FOLDER/raid", "desert, 1 raids of|[1-9][0-9]* ticks, all the same"),
        new("headless skirmish", "teams left"),
        new("headless sync --seconds 2", "[1-9][0-9]* ticks, [1-9][0-9]* frames compared"),
        new("play look", "Samples: "),
    ];

    private readonly Dictionary<ShortRound, Task<string?>> _results;

    public ShortRounds()
    {
        var places = new SemaphoreSlim(Math.Max(2, Environment.ProcessorCount * 3 / 4));
        _results = All.ToDictionary(static round => round, round => Task.Run(async () =>
        {
            await places.WaitAsync();
            try { return await round.Run(); }
            finally { places.Release(); }
        }));
    }

    public Task<string?> ResultOf(ShortRound round) => _results[round];
}
