using Draskel.Online;

namespace Draskel.Client;

/// Says that the raid is over for this player, once for each raid. It looks at what all peers agree on, whatever is drawn and whoever was
/// there to hear it: who comes late or back learns of his end like everybody else. Who wasn't there then hears it at home, from the raid's relay.
public sealed class RaidEndManager : Manager<RaidEndManager>
{
    /// To be read by whoever has lost nothing.
    public const string KitIsBack = "You have all that you had brought along.";

    /// To be read by whoever has played alone.
    public const string EndedWithGame = "It ended with the game.";

    /// The same where others had been there, who may have the rest.
    public const string RestIsBack = "You have what you still had there of all that you had brought along.";

    public const string KitIsLost = "What you carried is lost. What you wore can be bought back at home.";

    /// His things are where they belong then, and the save follows. Whoever hears it needs no other listener to be first.
    public static Notice<RaidResult> OnOver { get; } = new();

    /// The raid that has the player, or to which he is on his way back. None at home, on the way into a new one, and when it is over for him.
    public UnfinishedRaid? Open { get => IsOver ? null : field; set; }

    /// The player has come back into the middle of his raid. Nothing of what he did before is told again.
    public bool HasReturned { get; set; }

    /// Everything that he has with him can still be lost.
    public bool IsAtStake => Open is { HasBegun: true, Kit: not null };

    /// He loses it by leaving now.
    public bool LeavingCosts => IsAtStake && IsThere && IfLeft.End == RaidEnd.Left;

    /// He has played this one to his end, and what still happens there is no longer his business.
    public bool IsOver => End != null;

    /// How the session's raid has ended for him. None while it goes on, and at home.
    public RaidEnd? End { get; private set; }

    /// Of the last raid that has ended for him, wherever he was.
    public RaidResult? Last { get; private set; }

    /// The session's frames are a raid's.
    static bool IsThere => Q.IsRunning && !Q.FV.RuntimeConfig.IsLobby;

    static PlayerFate IfLeft => RaidEnds.FateWithout(Q.FV, Q.Own, wantsTo: true);

    static PlayerDataManager Player => PlayerDataManager.Instance!;
    internal static DateTime Now => TimerManager.Time.GetLocalNow().DateTime;

    /// A raid begins for him, or he comes back to it. `place`: none, if he plays alone.
    public UnfinishedRaid Enter(ReconnectInformation? place)
    {
        var words = place?.Write() ?? "";
        var raid = Player.Belongings.Raids.FirstOrDefault(raid => raid.Place == words);
        HasReturned = raid is { HasBegun: true };
        if (raid == null)
        {
            raid = Player.Belongings.SetOut(GameManager.Instance!.PlayData.Name, words, Now);
            raid.Paid = RaidEntry.Pay();
        }
        return Open = raid;
    }

    /// What the last ticks have brought.
    public void Look()
    {
        if (Open is not { } raid || !IsThere || Q.Own.IsNone) return;
        if (!raid.HasBegun && Q.FV.Global.Playing)
        {
            raid.HasBegun = true;
            SaveManager.Instance?.TrySave();
        }
        if (MultiplayerManager.Instance is not { HasLostLine: true }) raid.HeardAt = Now;
        if (RaidEnds.FateOf(Q.FV, Q.Own) is { } fate) Close(raid, fate);
        else if (!Q.FV.IsDead(Q.Own)) raid.Seen = RaidEnds.FateWithout(Q.FV, Q.Own, wantsTo: false, isLast: true, into: raid.Seen);
    }

    /// He goes because he wants to. Who has lost his line learns at home what has become of his raid.
    public void Leave()
    {
        Look();
        if (IsThere && Open is { } raid && MultiplayerManager.Instance is not { HasLostLine: true }) Close(raid, IfLeft);
        Open = null;
    }

    /// The player's raid can't go on, through nobody's doing. He reads `why` at home.
    public void CallOff(string why)
    {
        Look();

        // He reads his result already.
        if (IsOver) return;
        var gotAllBack = Open is not { } open || Close(open, open.Seen ?? PlayerFate.CalledOff).GotAllBack;
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Explain(why, gotAllBack ? KitIsBack : RestIsBack);
    }

    /// A raid without a relay ends with the program: the next start tells so.
    public void EndLocal()
    {
        foreach (var raid in Player.Belongings.Raids.Where(static raid => raid.Place == "").ToArray())
        {
            raid.Seen = null;
            Learn(raid, []);
        }
    }

    /// What a raid has left him that he was in when his line broke or his program ended: nothing, if it was called off.
    public void Learn(UnfinishedRaid raid, ReadOnlySpan<byte> words)
    {
        var (fate, hadKit) = (new PlayerFate(), raid.Kit != null);
        if (!hadKit || !fate.TryRead(words)) fate = raid.Seen ?? PlayerFate.CalledOff;
        var result = Close(raid, fate);
        if (!hadKit || fate.End is RaidEnd.Won or RaidEnd.Fallen || result.Mode.gameMode == GameMode.FTUE) return;
        if (fate.End == RaidEnd.Left) Explain("Your character is no longer there.", KitIsLost);
        else Explain(raid.Place == "" ? EndedWithGame : raid.Silence > default(TimeSpan) ? "Its server gives no answer." : "", result.GotAllBack ? KitIsBack : RestIsBack);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "Raids", Player.Belongings.SaveRaids, Player.Belongings.ReadRaids, () => Player.Belongings.UnreadInRaids);
    }

    protected override void OnGameStarted(Game game)
    {
        End = null;
        if (game.Verified.RuntimeConfig.IsLobby) (Open, HasReturned) = (null, false);
    }

    protected override void OnFrame() => Look();

    /// Why it has ended for him, if there is more to say than what has become of his things.
    static void Explain(string why, string things) => DialogScreen.Show(
        DialogScreen.DialogType.Error, why == Relay.BegunWithout ? "You came too late" : "Your raid is over", $"{why} {things}".TrimStart(), static () => { }, null);

    RaidResult Close(UnfinishedRaid raid, PlayerFate fate)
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
