namespace Draskel.Client.Tests;

/// Out of a raid, and to the volume, without dying.
public sealed class RaidMenuTests : HudTest
{
    [Fact]
    public void Escape_opens_the_settings_and_from_there_the_player_can_leave_without_his_backpack()
    {
        StartSafeRaid();
        Carry("ring", "smg");
        Strike(Key.Escape);
        Pass(1);
        var settings = Screen<SettingsScreen>();
        Assert.True(settings.IsOpen);
        Strike(Key.Escape);
        Pass(1);
        Assert.False(settings.IsOpen);

        // Up from the first thing that the ring shows stands the way out; leaving is asked about first.
        Strike(Key.Escape);
        Pass(1);
        var leave = Scenes.FindAll<JuicyButton>().Single(button => button.Caption == "Leave the raid");
        for (var i = 0; i < 20 && Keys.Ringed != leave; i++) Strike(Key.Tab);
        Strike(Key.Enter);
        Pass(1);
        Strike(Key.Escape);
        Pass(1);
        Assert.Equal((true, false), (Q.IsPlaying, Screen<DialogScreen>().IsOpen));
        Strike(Key.Enter);
        Pass(1);
        Strike(Key.F);
        Until(() => IsAtHome, "The way home");
        Assert.Empty(new LoadoutInfo(Q.Me, Q.FP).backpack);
    }
}
