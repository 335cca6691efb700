using Draskel.Online;

namespace Draskel.Client;

/// Says that the raid is over for this player, once for each raid. It looks at what all peers agree on, whatever is drawn and whoever was
/// there to hear it: who comes late or back learns of his end like everybody else. Who wasn't there then hears it at home, from the raid's relay.
public sealed class RaidEndManager : Manager<RaidEndManager>
{
    /// To be read by whoever has lost nothing.
    public const string KitIsBack = "You have all that you had brought along.";

    /// He was expected, and never had a character there.
    public const string BegunWithout = Relay.BegunWithout;

    /// To be read by whoever has played alone.
    public const string EndedWithGame = "It ended with the game.";

    public const string KitIsLost = "What you carried is lost. What you wore can be bought back at home.";

    /// The session's raid, and the last one's until he is at home.
    OpenRaid? here;

    /// His things are where they belong then, and the save follows. Whoever hears it needs no other listener to be first.
    public static Notice<RaidEnd> OnOver { get; } = new();

    /// None at home, and when it is over for him.
    public OpenRaid? Open => IsOver ? null : here;

    /// Everything that he has with him can still be lost.
    public bool IsAtStake => Open is { HasBegun: true, Kit: not null };

    /// He loses it by leaving now. A relay's raid ends with the last one who plays there, and nobody can take anything.
    public bool LeavingCosts => IsAtStake && (Open!.Place == "" || Q.FV.HasOthersThan(PlayerHandle.OfSlot(Q.Game.LocalSlots[0])));

    /// He has played this one to his end, and what still happens there is no longer his business.
    public bool IsOver => End != null;

    /// How the session's raid has ended for him. None while it goes on, and at home.
    public RaidEnd? End { get; private set; }

    /// For the server, which counts each raid once. The same name for whoever comes back to it.
    public string Raid { get; private set; } = "";

    /// Of the last raid that began or ended for him. After a crash it needn't be the chosen one.
    public PlayData Mode { get => field ?? GameManager.Instance!.PlayData; private set; }

    static PlayerDataManager Player => PlayerDataManager.Instance!;

    /// A raid begins for him, or he comes back to it. `place`: none, if he plays alone.
    public OpenRaid Enter(ReconnectInformation? place, int seed)
    {
        var words = place?.Write() ?? "";
        here = Player.Belongings.Raids.FirstOrDefault(raid => raid.Place == words);
        if (here == null)
        {
            here = Player.Belongings.SetOut(GameManager.Instance!.PlayData.Name, words, DateTime.Now);
            here.Paid = RaidEntry.Pay();
        }
        Name(here, place, $"{seed}");
        return here;
    }

    /// What the last ticks have brought.
    public void Look()
    {
        if (Open is not { } raid || !Q.IsRunning || Q.FV.RuntimeConfig.IsLobby || Q.Own.IsNone) return;
        if (!raid.HasBegun && Q.FV.Global.Playing)
        {
            raid.HasBegun = true;
            SaveManager.Instance?.TrySave();
        }
        if (EndOf(Q.FV, Q.Own) is { } end) Close(raid, end);
    }

    /// He goes because he wants to. Who has lost his line learns at home what has become of his raid.
    public void Leave()
    {
        Look();
        if (Open is { } raid && MultiplayerManager.Instance is not { HasLostLine: true }) Close(raid, LeavingCosts ? RaidEnd.Left : RaidEnd.CalledOff);
    }

    /// The session's raid can't go on, or the one to which he was on his way back, through nobody's doing. He reads `why` at home.
    public void CallOff(string why, OpenRaid? raid = null)
    {
        Look();

        // He reads his result already.
        if (IsOver) return;
        if ((raid ?? Open) is { } open) Close(open, RaidEnd.CalledOff);
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Explain(why, KitIsBack);
    }

    /// A raid without a relay ends with the program.
    public void EndLocal()
    {
        foreach (var raid in Player.Belongings.Raids.Where(static raid => raid.Place == "").ToArray()) Learn(raid, []);
    }

    /// What a raid has left him that he was in when his line broke or his program ended: nothing, if it was called off.
    public void Learn(OpenRaid raid, ReadOnlySpan<byte> words)
    {
        var (fate, hadKit) = (new PlayerFate(), raid.Kit != null);
        Name(raid, ReconnectInformation.Read(raid.Place), "");
        var end = hadKit && fate.TryRead(words) ? fate.End : RaidEnd.CalledOff;
        Close(raid, end, fate);
        if (!hadKit || end is RaidEnd.Won or RaidEnd.Fallen || Mode.gameMode == GameMode.FTUE) return;
        if (end == RaidEnd.Left) Explain("Your character is no longer there.", KitIsLost);
        else Explain(raid.Place == "" ? EndedWithGame : "", KitIsBack);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "Raids", Player.Belongings.SaveRaids, Player.Belongings.ReadRaids, () => Player.Belongings.UnreadRaids.Count);
    }

    protected override void OnGameStarted(Game game)
    {
        End = null;
        if (game.Verified.RuntimeConfig.IsLobby) here = null;
    }

    protected override void OnFrame() => Look();

    /// Why it has ended for him, if there is more to say than what has become of his things.
    static void Explain(string why, string things) => DialogScreen.Show(
        DialogScreen.DialogType.Error, why == BegunWithout ? "You came too late" : "Your raid is over", $"{why} {things}".TrimStart(), static () => { }, null);

    static bool IsForLoot(Frame frame) => frame.RuntimeConfig.GameMode is GameMode.Raid or GameMode.FTUE;

    /// None: it goes on. In an arena the dead come back, and the whole match ends at once, with `EventOnDeathmatchFinished`.
    static RaidEnd? EndOf(Frame verified, EntityHandle me)
    {
        if (!IsForLoot(verified))
        {
            var isFinished = verified.Global.GameStartFrame != 0 && !verified.Global.Playing;
            return !isFinished ? null : HasWonMatch(verified, me) ? RaidEnd.Won : RaidEnd.Fallen;
        }
        if (verified.IsAboard(me)) return RaidEnd.Won;
        return verified.TryGet(me, out Health health) && health.IsDead && !health.IsReviving ? RaidEnd.Fallen : null;
    }

    /// The scores stand still from the kill that ended it.
    static bool HasWonMatch(Frame verified, EntityHandle me) => verified.TryGetTeam(me, out var team)
        && Q.TryGetDeathmatchScores(out var scores) && scores.Count > 0 && scores.MaxBy(static each => each.Score).TeamID == team;

    void Name(OpenRaid raid, ReconnectInformation? place, string otherwise) =>
        (Mode, Raid) = (GameAssets.All.Find<PlayData>(raid.Mode) ?? GameManager.Instance!.PlayData, place?.Raid ?? otherwise);

    /// `fate`: for who wasn't there to see it.
    void Close(OpenRaid raid, RaidEnd end, PlayerFate? fate = null)
    {
        if (raid == here) End = end;
        Player.Settle(raid, end, fate);
        OnOver.Raise(end);
        if (end == RaidEnd.Won && Mode.IsForLoot) PlayerView.OnExtractLocalPlayer.Raise();
        if (end == RaidEnd.Fallen && Mode.IsForLoot) PlayerView.OnDieLocalPlayer.Raise();
        SaveManager.Instance?.TrySaveNow();
    }
}
