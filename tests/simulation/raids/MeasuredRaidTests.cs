/*
 * Plays whole raids with seven bots through `PlayedRaid` and checks the results that come out.
 * `Play` fixes the content, the mode and the number of bots, so that a test varies just the seed
 * and the minutes. The first test compares checksums, the second compares one raid's tallies with
 * each other, and the third looks at raids that end before everybody's fate is settled.
 */
using Draskel.Accounts;
using Draskel.Generation;
using Draskel.Trials.Raids;

namespace Draskel.Simulation.Tests;

/// <summary>Raids that bots play for <c>headless -- raid</c>.</summary>
public sealed class MeasuredRaidTests
{
    private static readonly AssetDatabase Content = RuleContext.ReadContent().Assets;

    private static readonly PlayData Mode = Content.Find<PlayData>("mode_apo")!;

    /// <summary>Raids that run side by side share the designers' data, so no raid may store anything in this data.</summary>
    [Fact]
    public void A_raid_repeats_also_beside_others()
    {
        // Takes the first seed from 1 to 100 whose raid draws an infestation. `First` throws if
        // there is none.
        var seed = Enumerable.Range(1, 100).First(HasInfestation);
        var alone = Play(seed);
        var beside = new PlayedRaid[3];
        // Each run writes to its own place in the array, so the runs need no lock.
        Parallel.For(0, beside.Length, place => beside[place] = Play(seed));
        Assert.All(beside, raid => Assert.Equal(alone.Checksum, raid.Checksum));
        // The next seed has to give another checksum, or the equal ones above would prove little.
        Assert.NotEqual(alone.Checksum, Play(seed + 1).Checksum);
    }

    [Fact]
    public void The_books_of_a_raid_agree_with_each_other()
    {
        var raid = Play(seed: 1, minutes: PlayedRaid.LongestMinutes);
        var fallen = raid.Casualties.FelledBy;
        var escaped = raid.Outcomes.Where(outcome => outcome.IsOut).ToArray();
        // Seven bots give eight outcomes, and each of the eight either got out or died.
        Assert.Equal((8, 8), (raid.Outcomes.Count, raid.Extracted + raid.Dead));
        Assert.Equal(raid.Extracted, escaped.Length);
        Assert.Equal(raid.Dead, raid.Casualties.SecondsLived.Count);
        // A player who was helped up can be felled again, so there may be more falls than deaths.
        // With 3 dead and 2 revived, 3 to 13 falls pass.
        Assert.InRange(fallen.Enemies + fallen.Players + fallen.World, raid.Dead, raid.Dead + raid.Revived + 8);
        Assert.All(raid.Outcomes.Except(escaped), dead => Assert.Equal((0, false), (dead.Coins, dead.HasFinds)));
        Assert.Equal(0, new RaidTotals(Mode.RaidId, [raid]).ToJson().Count(letter => letter == '\n'));
    }

    [Fact]
    public void Whoever_lives_when_a_raid_is_cut_short_is_not_counted_among_the_dead()
    {
        var cut = Play(seed: 1, minutes: 2);
        // This raid gets a token that is already cancelled, while the one above reaches its limit
        // of two minutes.
        var brokenOff = PlayedRaid.Play(Content, Mode, seed: 2, bots: 7, minutes: 2, recorder: null, end: new(canceled: true));
        Assert.All([cut, brokenOff], raid =>
        {
            Assert.Equal(raid.Dead, raid.Outcomes.Count(outcome => outcome.Fate == Fate.Dead));
            Assert.Contains(
                raid.Outcomes,
                outcome => outcome.Fate == Fate.Playing && Outcome.FromLine(outcome.ToLine()).Fate == Fate.Playing);
        });

        // Raids that were broken off count only if there are no others.
        Assert.Equal([cut], RaidTotals.Of(Mode.RaidId, [cut, brokenOff]).Raids);
        Assert.Equal([brokenOff], RaidTotals.Of(Mode.RaidId, [brokenOff]).Raids);
    }

    private static bool HasInfestation(int seed)
    {
        // Generates the raid's content without playing it, then uses the drawn index to look up
        // the modifier in the mode's own list.
        var generator = new RaidGenerator(
            Content, Content.All.OfType<ItemDatabase>().Single(), Content.All.OfType<BalancingSettings>().Single(), new ClientRandom(seed));
        return Content.Find<GameModifier>(Mode.GameModifiers[generator.GenerateRaid(Mode).GameModifierIndex].Value.Id)
            is GameModifierInfestation;
    }

    private static PlayedRaid Play(int seed, int minutes = 2) => PlayedRaid.Play(Content, Mode, seed, bots: 7, minutes, recorder: null);
}
