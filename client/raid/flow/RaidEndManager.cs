using Draskel.Online;

namespace Draskel.Client;

/// <summary>Says that the raid is over for this player, once for each raid. It reads the verified frame, not events, so that a player who came late or came
/// back gets his result like all others. A player who was away when his raid ended gets his result at home.</summary>
public sealed class RaidEndManager : Manager<RaidEndManager>
{
    /// <summary>Shown to a player who has lost nothing.</summary>
    public const string KitIsBack = "You have all that you had brought along.";

    /// <summary>Shown to a player whose program ended while he played a raid alone.</summary>
    public const string EndedWithGame = "It ended with the game.";

    /// <summary>Shown to a player who has got back only a part: others had been in the raid, and may have the rest.</summary>
    public const string RestIsBack = "You have what you still had there of all that you had brought along.";

    public const string KitIsLost = "What you carried is lost. At home you can get back what you wore at the start.";

    /// <summary>Shown instead of <c>KitIsLost</c> to a player who had come without gear.</summary>
    private const string BackpackIsLost = "What you carried is lost.";

    /// <summary>A raid is over for the player. His things are at home or lost by then, and the save follows. No listener needs another one to be called first.</summary>
    public static Notice<RaidResult> OnOver { get; } = new();

    /// <summary>The raid in which the player is, or to which he is on his way back. Null: he is at home, or on his way into a new raid, or his raid is over for
    /// him.</summary>
    public UnfinishedRaid? Open { get => IsOver ? null : field; set; }

    /// <summary>The player has come back into the middle of his raid. Nothing that happened before is shown or counted again.</summary>
    public bool HasReturned { get; set; }

    /// <summary>The player can still lose all that he has with him.</summary>
    public bool IsAtStake => Open is { HasBegun: true, Kit: not null };

    /// <summary>The player would lose all that he has with him by leaving now.</summary>
    public bool LeavingCosts => IsAtStake && IsThere && IfLeft.End == RaidEnd.Left;

    /// <summary>The session's raid is over for the player. What still happens there doesn't concern him.</summary>
    public bool IsOver => End != null;

    /// <summary>How the session's raid has ended for the player. Null while it goes on, and at home.</summary>
    public RaidEnd? End { get; private set; }

    /// <summary>The result of the last raid that has ended for the player, wherever he was.</summary>
    public RaidResult? Last { get; private set; }

    /// <summary>The running session is a raid.</summary>
    private static bool IsThere => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby;

    private static PlayerFate IfLeft => RaidEnds.FateIfLeaving(Q.FV, Q.Own, wantsTo: true);

    private static PlayerDataManager Player => PlayerDataManager.Instance!;
    internal static DateTime Now => TimerManager.Time.GetLocalNow().DateTime;

    /// <summary>Called when the player gets into a raid, for the first time or again. <c>place</c>: what he needs to come back to this raid. Null: he plays
    /// alone.</summary>
    public UnfinishedRaid Enter(ReconnectInformation? place)
    {
        var words = place?.Write() ?? "";
        var raid = Player.Belongings.Raids.FirstOrDefault(raid => raid.Place == words);
        HasReturned = raid is { HasBegun: true };
        if (raid == null)
        {
            raid = Player.Belongings.SetOut(GameManager.Instance!.PlayData.Name, words, Now);
            raid.Paid = EntryFee.Pay();
        }
        return Open = raid;
    }

    /// <summary>Looks whether the last ticks have begun the raid, or ended it for the player.</summary>
    public void Look()
    {
        if (Open is not { } raid || !IsThere || Q.Own.IsNone) return;
        if (!raid.HasBegun && Q.FV.Global.Playing)
        {
            raid.HasBegun = true;
            SaveManager.Instance?.TrySave();
        }
        if (MultiplayerManager.Instance is not { HasLostConnection: true }) raid.HeardAt = Now;
        if (RaidEnds.FateOf(Q.FV, Q.Own) is { } fate) Close(raid, fate);
        else if (!Q.FV.IsDead(Q.Own)) raid.Seen = RaidEnds.FateIfLeaving(Q.FV, Q.Own, wantsTo: false, isLast: true, into: raid.Seen);
    }

    /// <summary>The player leaves because he wants to. If he has lost his connection, he learns at home what has become of his raid.</summary>
    public void Leave()
    {
        Look();
        if (IsThere && Open is { } raid && MultiplayerManager.Instance is not { HasLostConnection: true }) Close(raid, IfLeft);
        Open = null;
    }

    /// <summary>Ends a raid that can't go on for the player, and takes him home. He keeps what he had brought, or what his character still has. <c>why</c>:
    /// shown to him at home.</summary>
    public void CallOff(string why)
    {
        Look();

        // Does nothing if the raid is over for the player: he reads his result already.
        if (IsOver) return;
        var gotAllBack = Open is not { } open || Close(open, open.Seen ?? PlayerFate.CalledOff).GotAllBack;
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Explain(why, gotAllBack ? KitIsBack : RestIsBack);
    }

    /// <summary>Settles raids without a relay, at the game's start: they have ended with the program.</summary>
    public void EndLocal()
    {
        foreach (var raid in Player.Belongings.Raids.Where(static raid => raid.Place == "").ToArray())
        {
            raid.Seen = null;
            Learn(raid, []);
        }
    }

    /// <summary>Settles a raid in which the player's connection or program ended. <c>words</c>: what the raid has left him, as the relay says. Empty: the relay
    /// hasn't answered, or the raid was called off.</summary>
    public void Learn(UnfinishedRaid raid, ReadOnlySpan<byte> words)
    {
        var fate = new PlayerFate();
        var hadKit = raid.Kit != null;
        var hadGear = raid.Kit?.Gear.Any() == true;
        if (!hadKit || !fate.TryRead(words)) fate = raid.Seen ?? PlayerFate.CalledOff;
        var result = Close(raid, fate);
        if (!hadKit || fate.End is RaidEnd.Won or RaidEnd.Fallen || result.Mode.GameMode == GameMode.FTUE) return;
        if (fate.End == RaidEnd.Left) Explain("Your character is no longer there.", hadGear ? KitIsLost : BackpackIsLost);
        else
        {
            var why = raid.Place == "" ? EndedWithGame : raid.Silence > default(TimeSpan) ? "Its server gives no answer." : "";
            Explain(why, result.GotAllBack ? KitIsBack : RestIsBack);
        }
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "Raids", Player.Belongings.SaveRaids, Player.Belongings.ReadRaids, () => Player.Belongings.UnreadInRaids);
    }

    protected override void OnGameStarted(Game game)
    {
        End = null;
        if (game.Verified.RuntimeConfig.IsLobby)
        {
            Open = null;
            HasReturned = false;
        }
    }

    protected override void OnFrame() => Look();

    /// <summary>Shows why the raid has ended for the player, and what has become of his things. <c>why</c>: empty if there is nothing to say.</summary>
    private static void Explain(string why, string things)
    {
        var title = why == Relay.BegunWithout ? "You came too late" : "Your raid is over";
        DialogScreen.Show(DialogScreen.DialogType.Error, title, $"{why} {things}".TrimStart(), static () => { }, null);
    }

    private RaidResult Close(UnfinishedRaid raid, PlayerFate fate)
    {
        if (raid == Open) End = fate.End;
        Last = new(raid, fate, Player.Belongings.Settle(raid, fate));
        OnOver.Raise(Last);
        if (fate.End == RaidEnd.Won && Last.Mode.IsForLoot) PlayerView.OnExtractLocalPlayer.Raise();
        if (fate.End == RaidEnd.Fallen && Last.Mode.IsForLoot) PlayerView.OnDieLocalPlayer.Raise();
        SaveManager.Instance?.TrySaveNow();
        return Last;
    }
}
