using Draskel.Online;

namespace Draskel.Client;

/// How a raid ended for the player at this machine.
public enum RaidEnd
{
    /// The helicopter has left with him.
    Won,
    Fallen,

    /// He went while it was running.
    Left,

    /// Through nobody's doing: his kit comes back, and nothing else counts.
    CalledOff,
}

/// Says that the raid is over for this player, once for each raid. It looks at what all peers agree on, whatever is drawn and whoever was
/// there to hear it: who comes late or back learns of his end like everybody else.
public sealed partial class RaidEndManager : Manager<RaidEndManager>
{
    /// To be read by whoever has lost nothing.
    public const string KitIsBack = "What you had brought along is back in your stash.";

    /// He was expected, and never had a character there.
    public const string BegunWithout = Relay.BegunWithout;

    const string IsOverTitle = "Your raid is over";

    /// The session's raid. Empty at home.
    string here = "";

    /// The last raid that has ended for him. It is saved together with what came of it: after a crash nothing counts twice.
    string ended = "";

    /// The last one that counts already. Saved for the same reason.
    string counted = "";

    /// His things are where they belong then, and the save follows. Whoever hears it needs no other listener to be first.
    public static Notice<RaidEnd> OnOver { get; } = new();

    /// What a raid means for all but his things and its price. Just before `OnOver`, or when he sets out for another one: only his things wait for
    /// the relay's answer, and raids count in the order in which he has played them.
    public static Notice<RaidEnd> OnCounted { get; } = new();

    /// None: nothing waits for him anywhere.
    public OpenRaid? Open
    {
        get => OpenRaid.Current;
        private set => OpenRaid.Current = value;
    }

    /// Everything that he has with him can still be lost.
    public bool IsAtStake => Open is { HasBegun: true } && Mode.IsForLoot;

    /// He has played this one to his end, and what still happens there is no longer his business.
    public bool IsOver => End != null;

    /// How the session's raid has ended for him. None while it goes on, and at home.
    public RaidEnd? End { get; private set; }

    /// The same name for whoever comes back to it.
    public string Raid => here != "" ? here : Open?.Name ?? "";

    /// After a crash it needn't be the chosen one.
    public PlayData Mode => GameManager.Instance!.PlayDataInfo.GetPlayData(Open?.Mode) ?? GameManager.Instance.PlayData;

    /// Something of him is still in a raid.
    public bool IsAwaited => Open != null || Player.Belongings.IsAwaited;

    /// Only the relay knows who has been there since he left, and it hasn't said so yet.
    static bool IsUnanswered => MultiplayerManager.Instance is { CanReturn: true } or { IsGivingUp: true };

    static PlayerHandle Me => PlayerHandle.OfSlot(Q.Game.LocalSlots[0]);
    static PlayerDataManager Player => PlayerDataManager.Instance!;

    /// He has a place in a raid through a relay. Who comes back has another one in the same raid.
    public void Enter(PlayData mode, ReconnectInformation? place, bool isReturn) =>
        Open = ((isReturn ? Open : null) ?? new(isReturn ? "" : mode.id) { HasCharacter = isReturn }) with { Place = place, Raid = place?.Raid ?? "" };

    /// The room has said which raid it is.
    public void Learn(RaidPlan plan) => Open = Open == null ? null : Open with { Mode = plan.Mode, IsAlone = plan.IsAlone };

    /// The relay has said whether others were there when he was away, and could take what his character had.
    public void LearnOfOthers(bool wereThere) => Open = Open?.LearnOfOthers(wereThere);

    /// What the last ticks have brought.
    public void Look()
    {
        if (here == "" || here == ended || here == left || !Q.IsRunning) return;
        var (verified, me) = (Q.FV, Q.Own);
        if (me.IsNone) return;
        if (EndOf(verified, me) is { } end) Tell(end);
        else if (Open != null || IsForLoot(verified) && verified.Global.Playing) Follow(verified);
    }

    /// He goes because he wants to. Who has lost his line learns at home what has become of his raid. So does who leaves before it has begun:
    /// his line may be dead, and nobody knows it yet.
    public void Leave()
    {
        Look();
        if (here == "" || MultiplayerManager.Instance is { HasLostLine: true }) return;
        if (Open is not { CanReturn: true, HasBegun: false } || (Q.IsRunning && Q.FV.LooksOn(Me))) Close(RaidEnd.Left);
    }

    /// The raid can't go on, through nobody's doing. The player reads `why` at home.
    public void CallOff(string why)
    {
        Look();

        // He reads his result already.
        if (IsOver) return;
        Close(RaidEnd.CalledOff);
        GoHome(why);
    }

    /// A raid that hasn't begun has no end. Who leaves one takes all with him; only who isn't there any more has left it behind.
    public void Close(RaidEnd end, bool isGone = false)
    {
        if (IsAtStake) Tell(end);
        else if (here == "" || isGone || end == RaidEnd.CalledOff)
        {
            Player.Settle(end);
            SaveManager.Instance?.TrySaveNow();
        }
        Forget();
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        cutOff = OpenRaid.Load();
        SaveManager.Keep(this, "LastRaid", () => ended, saved =>
        {
            ended = (string?)saved ?? "";

            // The program ended between the save and the end of this.
            if (Open is { HasBegun: true } open && open.Name == ended) Forget();
            if (cutOff?.Name == ended) cutOff = null;
        });
        SaveManager.Keep(this, "LastRaidCounted", () => counted, saved => counted = (string?)saved ?? "");
    }

    protected override void OnGameStarted(Game game)
    {
        (End, left) = (null, "");
        here = game.Verified.RuntimeConfig is { IsLobby: false, Seed: var seed } ? $"{MultiplayerManager.Instance?.Raid} {seed}" : "";
        if (here != "" && Open != null) Open = Open with { HasCharacter = true };
    }

    protected override void OnGameDestroyed(Game game) => here = "";

    protected override void OnFrame()
    {
        if (!Q.IsRunning) return;
        if (here != "") Look();
        else if (!Q.Own.IsNone) LookAtHome();
    }

    static void GoHome(string why)
    {
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Explain(why, KitIsBack);
    }

    /// Why it has ended for him, if there is more to say than what has become of his things.
    static void Explain(string? why, string things, string title = IsOverTitle) => DialogScreen.Show(
        DialogScreen.DialogType.Error, why == BegunWithout ? "You came too late" : title, $"{why} {things}".TrimStart(), static () => { }, null);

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

    void Follow(Frame verified)
    {
        // While all wait nobody can take anything.
        var hasCompany = verified.Global.Playing && verified.HasOthersThan(Me);
        var name = verified.Global.Playing ? here : Open!.Name;
        if (Open is { } known && known.Name == name && known.HasCompany == hasCompany) return;
        var hadBegun = IsAtStake;
        Open = (Open ?? new("")) with { Mode = Mode.id, Name = name, HasCompany = hasCompany, IsLocal = SessionRunner.Default!.Session is LocalSession };
        if (IsAtStake && !hadBegun) SaveManager.Instance?.TrySave();
    }

    void Tell(RaidEnd end)
    {
        (ended, End) = (Raid, here != "" ? end : null);
        var isMatch = here != "" && !IsForLoot(Q.FV);
        Player.Settle(end);
        Count(end);
        OnOver.Raise(end);
        if (end == RaidEnd.Won && !isMatch) PlayerView.OnExtractLocalPlayer.Raise();
        if (end == RaidEnd.Fallen && !isMatch) PlayerView.OnDieLocalPlayer.Raise();

        // Until it is saved he can come back: otherwise a crash now would cost him all that he has carried out.
        SaveManager.Instance?.TrySaveNow();
        Forget();
    }

    void Count(RaidEnd end)
    {
        if (IsEarlier || counted == Raid) return;
        counted = Raid;
        OnCounted.Raise(end);
    }

    void Forget() => Open = null;
}
