/*
 * Runs Timers on a clock that moves only when a test moves it, and checks when timers end, how
 * often, and what a save keeps of them. A timer doesn't end by itself: Check compares it with the
 * clock and raises OnTimerEnd, which the tests count in _ended.
 */
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public sealed class TimerTests
{
    private readonly Clock _clock = new();
    private int _ended;

    [Fact]
    public void A_timer_that_ran_out_while_the_game_was_closed_ends_once_at_the_first_check()
    {
        var before = new Timers(_clock);
        before.Create(TimeSpan.FromMinutes(30), "shop").StartTimer();
        _clock.Now += TimeSpan.FromHours(1);

        var after = new Timers(_clock);
        after.FromSave(JsonNode.Parse(before.ToSave().ToJsonString()));
        var timer = after.Find("shop")!;
        // Listeners aren't part of a save, so this one is added after loading, and before the
        // first Check, which would otherwise end the timer unheard.
        timer.OnTimerEnd += () => _ended++;
        // An hour has passed for a timer of 30 minutes, so -30 remain. It still counts as OnGoing,
        // because nobody has called Check.
        Assert.Equal((InternetTimer.StateTimer.OnGoing, TimeSpan.FromMinutes(-30)), (timer.State, timer.RemainingTime));
        after.Check();
        after.Check();
        Assert.Equal((1, true, TimeSpan.FromMinutes(30)), (_ended, timer.Expired, timer.GetTimer()));
    }

    /// <summary>A timer of half an hour. <c>moves</c>: by how many minutes the clock is moved, one after the other. <c>ends</c>: how often the timer has ended
    /// after each of them.</summary>
    [Theory]
    [InlineData(new[] { 29, 1, 1 }, new[] { 0, 0, 1 })]
    [InlineData(new[] { -500_000, 29, 2 }, new[] { 0, 0, 1 })]    // not frozen until next year
    [InlineData(new[] { 31, -60, -60, 600 }, new[] { 1, 1, 1, 1 })]   // not paid again
    [InlineData(new[] { 9, -500_000, 500_000, 20, 2 }, new[] { 0, 0, 0, 0, 1 })]   // not ended by a clock that is right again
    public void A_clock_that_is_set_back_neither_freezes_a_timer_nor_ends_it_twice(int[] moves, int[] ends)
    {
        var timers = new Timers(_clock);
        var timer = timers.Create(TimeSpan.FromMinutes(30));
        timer.OnTimerEnd += () => _ended++;
        timer.StartTimer();
        // Select is lazy: the clock moves while Assert.Equal goes through the results, one after
        // the other. In the first row, the timer hasn't ended after exactly 30 minutes, but has
        // after 31. In the last one, the jumps back and forth cancel out, and 9 + 20 + 2 = 31 end
        // it.
        Assert.Equal(ends, moves.Select(minutes =>
        {
            _clock.Now += TimeSpan.FromMinutes(minutes);
            timers.Check();
            return _ended;
        }));
    }

    /// <summary>In this test's time zone, clocks are set forward at the end of March, and back at the end of October.</summary>
    [Theory]
    [InlineData(3, 29, 24)]
    [InlineData(3, 30, 23)]
    [InlineData(10, 26, 25)]
    public void A_day_ends_at_midnight_also_when_the_clocks_are_changed(int month, int day, int hours)
    {
        var hour = TimeSpan.FromHours(1);
        var toSummer = TimeZoneInfo.TransitionTime.CreateFixedDateRule(new(1, 1, 1, 2, 0, 0), 3, 30);
        var toWinter = TimeZoneInfo.TransitionTime.CreateFixedDateRule(new(1, 1, 1, 3, 0, 0), 10, 26);
        var rule = TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(DateTime.MinValue.Date, DateTime.MaxValue.Date, hour, toSummer, toWinter);
        _clock.Zone = TimeZoneInfo.CreateCustomTimeZone("here", hour, "here", "here", "here in summer", [rule]);
        var begin = new DateTime(2031, month, day);
        // The clock stands at local midnight, so the time until the next midnight is the length of
        // the whole day.
        _clock.Now = new DateTimeOffset(begin, _clock.Zone.GetUtcOffset(begin)).ToUniversalTime();
        Assert.Equal(hours, new Timers(_clock).UntilMidnight.TotalHours);
    }

    [Fact]
    public void A_timer_that_cannot_be_read_costs_no_other_and_is_kept()
    {
        var timers = new Timers(_clock);
        timers.Create(TimeSpan.FromDays(1), "skill");
        var saved = timers.ToSave();
        saved.Insert(0, new JsonObject { ["ID"] = "pass", ["StartTime"] = "soon" });
        // The insertion above has moved the record of skill to index 1. It is cloned because a
        // JsonNode can't be in the array twice.
        saved.Add(saved[1]!.DeepClone());

        Assert.Equal(["skill"], timers.FromSave(saved));
        Assert.NotNull(timers.Find("skill"));
        // The doubled skill is written only once. The record that couldn't be read is kept as
        // well, but now comes after those that could.
        Assert.Equal(["skill", "pass"], timers.ToSave().Select(record => (string?)record!["ID"]));
    }

    private sealed class Clock : TimeProvider
    {
        public DateTimeOffset Now { get; set; } = new(2031, 5, 4, 12, 0, 0, TimeSpan.Zero);

        public TimeZoneInfo Zone { get; set; } = TimeZoneInfo.Utc;

        /// <summary>
        /// Replaces the time zone of the machine, so that the tests give the same result
        /// everywhere.
        /// </summary>
        public override TimeZoneInfo LocalTimeZone => Zone;
        public override DateTimeOffset GetUtcNow() => Now;
    }
}
