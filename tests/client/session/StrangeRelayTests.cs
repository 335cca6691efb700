using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>A relay may send anything, or nothing.</summary>
public sealed class StrangeRelayTests : CableTest
{
    private static RoomClient Client => MultiplayerManager.Instance!.Client!;

    private static ReadOnlySpan<byte> Start(string mode, int present = 0)
    {
        var start = new MessageWriter();
        new RaidPlan(mode).Write(start.Begin(MessageKind.Start).Byte(0).Byte(RoomOptions.Places).Byte(SessionArguments.GameRate).Tick(0).Tick(present).Long(5));
        return start.Written;
    }

    /// <summary>The relay sends a message that doesn't belong into a running raid. The player is asked whether he wants to go back: otherwise, he could lose
    /// his kit, or be left in a world that stands still.</summary>
    [Theory]
    [InlineData((int)RoomMessage.Welcome)]
    [InlineData((int)RoomMessage.JoinRefused)]
    public void What_comes_out_of_turn_in_a_raid_asks_him_back_to_all_his_things(int word)
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        BeginBesideStranger();
        Client.Hear(new MessageWriter().Begin((MessageKind)word).Text("local").Text("").Short(5).Written);
        UntilTheRelay(static () => Asks("Back to your raid"));
        Press("Back to your raid");
        UntilTheRelay(static () => HasBegun && !UIManager.Instance!.IsLoading);
        Assert.Equal(things, Things());
    }

    /// <summary>A real relay lets the game in. Then a message says that the raid has been running for three days.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("Leave")]
    [InlineData("Keep waiting")]
    public void Who_never_sees_his_raid_is_at_home_after_a_minute_with_all_his_things(string answer)
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        Join(players: 1);
        UntilTheRelay(static () => MultiplayerManager.Instance!.Client is { Room: not null });
        Client.Hear(Start("desert_FTUE", present: 0xFFFFFF));
        var since = Clock.Time;
        UntilTheRelay(static () => Asks("Keep waiting"));
        if (answer != "") Press(answer);
        UntilToldAtHome("Your raid is over");
        Assert.InRange(Clock.Time - since, 10, answer == "Leave" ? 20 : 60);
        Assert.Contains(Words(), static words => words.Contains(RaidEndManager.KitIsBack));
        Assert.Equal(things, Things());
        Assert.Empty(LoadoutRetrievalManager.Instance!.Loadouts.All);
    }

    /// <summary>The player who opens a private room decides what is played there, and may have a changed client.</summary>
    [Theory]
    [InlineData("nothing")]
    [InlineData(PlayData.Intro)]
    public void Who_is_to_play_what_nobody_plays_is_brought_home_with_all_his_things(string mode)
    {
        StartAtHome();
        TakeUp("smg");
        var things = Things();
        MultiplayerManager.Instance!.StartPrivateRoom();
        UntilTheRelay(static () => Client is { Room: not null });
        Client.Hear(Start(mode));
        UntilTheRelay(static () => IsAtHome && UIManager.Instance!.GetScreen<DialogScreen>()!.IsOpen);
        Assert.Contains(Words(), static words => words.Contains("other rules"));
        Assert.Equal(things, Things());
    }

    /// <summary>The raid runs but never begins: the player has no character in it, or it goes on waiting for other players.</summary>
    [Theory]
    [InlineData(false, 40, 60)]
    [InlineData(true, 120, 150)]
    public void Who_waits_for_a_raid_that_never_begins_is_asked_back(bool hasCharacter, int from, int to)
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("desert_FTUE");
        Join(players: 2);
        UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && !Q.Own.IsNone);
        Truth.Global.TimeBeforeAutoGeneration = 1000;
        if (!hasCharacter) Truth.Destroy(Q.Own);
        var since = Clock.Time;
        UntilTheRelay(static () => Asks("Keep waiting"));
        UntilTheRelay(static () => Asks("Back to your raid"));
        Assert.InRange(Clock.Time - since, from, to);
    }

    /// <summary>The player comes back to a match that has ended, and reads its result. He must not wait for the match's start, which removes the loading
    /// screen: it doesn't come again.</summary>
    [Fact]
    public void Who_comes_back_to_a_match_that_has_ended_reads_its_result()
    {
        StartAtHome();
        SocialManager.Instance!.Choice.SelectRaid("arena");
        Join(players: 1);
        UntilTheRelay(static () => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby && Q.FV.Exists(Q.Me));
        Truth.Global.GameStartFrame = 1;
        UntilTheRelay(static () => !UIManager.Instance!.IsLoading && UIManager.Instance.GetScreen<HUDGameOver>() is { IsOpen: true });
    }
}
