namespace Draskel.Client.Tests;

/// <summary>The raid has just started for a player, and his connection breaks before the relay knows what he brings.</summary>
public sealed class UnheardKitTests : CableTest
{
    private bool _breaks;

    /// <summary>The other players begin the raid without the player. If he comes back, his character must have his items. If he gives the raid up, he must not
    /// lose them.</summary>
    [Theory]
    [InlineData("smg", "Back to your raid", false)]
    [InlineData("smg", "Back to your raid", false, 2)]
    [InlineData("smg", "Back to your raid", true)]
    [InlineData("", "Back to your raid", false)]   // a player without a weapon gets one
    [InlineData("smg", "Give it up", false)]
    [InlineData("smg", "Give it up", true)]
    public void He_still_has_it_once_whether_he_comes_back_or_not(string weapon, string answer, bool isKilled, int times = 1)
    {
        StartAtHome();
        if (weapon == "") TakeOff();
        else TakeUp(weapon);
        SaveManager.Instance!.TrySaveNow();
        var things = Things();
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        MeetAt(Cable.Port);
        Stranger = new(Port) { IsReady = true };
        UntilTheRelay(() => Stranger.Raid?.Game != null);
        _breaks = true;
        Join(players: 2);
        for (; times > 0; times--)
        {
            UntilTheRelay(() => Cable.IsOut);
            if (isKilled) Kill(Save);

            // Waits until the other player's raid has run for 35 seconds. By then the relay, too, counts the raid as played.
            UntilTheRelay(() => Stranger.Raid!.Game!.Verified.Number > 35 * 60 && IsAtHome);
            Assert.True(Stranger.Raid!.Game!.Verified.Global.Playing);
            _breaks = times > 1;
            Answer(answer);
        }

        if (answer == "Give it up") UntilTheRelay(static () => IsAtHome && PlayerDataManager.Instance!.Belongings.Raids.Count == 0);
        else UntilTheRelay(() => HasBegun);
        Frame(5);
        Assert.False(new LoadoutInfo(Q.Me, Q.FV).Weapon.IsNull());
        if (weapon != "") Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    protected override void Carry()
    {
        if (_breaks && Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby) Cable.IsOut = true;
        base.Carry();
    }
}
