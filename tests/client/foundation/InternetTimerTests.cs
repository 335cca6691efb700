using System.Text.Json.Nodes;

namespace Draskel.Client.Tests;

public sealed class InternetTimerTests
{
    [Fact]
    public void A_timer_that_ran_out_while_the_game_was_closed_ends_at_the_first_check()
    {
        var timer = new InternetTimer(TimeSpan.FromMinutes(30), "shop");
        timer.StartTimer();
        timer._startTime -= TimeSpan.FromHours(1);

        var ended = 0;
        var again = new InternetTimer(JsonNode.Parse(timer.ToSave().ToJsonString())!.AsObject());
        again.OnTimerEnd.Subscribe(this, () => ended++);
        Assert.Equal(("shop", InternetTimer.StateTimer.onGoing), (again.ID, again.State));
        Assert.True(again.RemainingTime < TimeSpan.Zero);
        again.CheckTimer();
        again.CheckTimer();
        Assert.Equal((1, true, TimeSpan.FromMinutes(30)), (ended, again.Expired, again.GetTimer()));
    }
}
