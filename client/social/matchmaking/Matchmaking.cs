using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// From the choice of a raid to its start: who is ready, and who else could come along.
///
/// The leader's game decides. The others do what it tells them.
public sealed partial class Matchmaking(SocialPlayer me)
{
    const float SoloIntro = 5;

    /// So long a player who has pressed "Play" doesn't ask himself what is the matter.
    const float SecondsOfSilence = 1;

    /// Measuring all regions takes a second after the login.
    const float SecondsUntilRegion = 3;

    /// The leader's own search. None: nobody is looked for.
    PartyTicket? ticket;

    /// The squad for which somebody else searches.
    string? remoteTicketID;

    Tween? soloStartIfNothingFoundInvoke;

    /// The page before a raid for which nobody is searched.
    Tween? soloIntro;

    /// From the first step until the player is back at home. Meanwhile nothing can start another raid.
    bool isStarting;

    /// By the leader, while the player was in a raid.
    SelectedRaid? chosenMeanwhile;

    /// Whether the player himself wants no opponents. None while his own wish holds, and not a leader's.
    bool? ownSoloPlay;

    /// Goes up with each raid that begins: who calls his search off meanwhile is too late.
    int begun;

    double since;

    public bool IsReady { get; private set; }
    public bool IsInMatchOrFakeMatch { get; private set; }
    public bool IsInMatchmaking => ticket != null || !string.IsNullOrEmpty(remoteTicketID);
    public Match? CurrentMatch { get; private set; }

    /// The first one as long as nobody has chosen.
    PlayData Raid => me.Game.Raids.currentPlayData ?? me.Game.Raids.availablePlayDatas[0];

    /// His hands are empty, though he has a weapon: he can't be ready.
    public bool IsUnarmed => me.Squad.GetSquadMember(me.Id) is { Loadout.weapon_id: null or "" } && me.Game.HasSpareWeapon;

    /// How long the last search took.
    public TimeSpan Duration { get; private set; }

    public async Task SetReadyStatus(bool ready)
    {
        if (ready && IsUnarmed)
        {
            DialogScreen.Show(DialogScreen.DialogType.Warning, "No weapon selected", "You need to select a weapon to start the game",
                static () => UIManager.Instance?.GetScreen(ScreenType.StashScreen)?.Show(), null);
            return;
        }
        if (me.Squad.Current == null) return;
        IsReady = ready;
        var told = me.Squad.Say(OPCODE_SET_READY_STATUS, new SetReadyStatus(me.Id, ready));
        if (ready && !await IsHeard(told))
        {
            IsReady = false;
            return;
        }
        await told;
        SetReady(me.Id, ready);
    }

    /// Whoever has pressed "Play" is told if that takes long. False: he knows that it has failed, and may press again.
    static async Task<bool> IsHeard(Task told)
    {
        Tweens.Call(SecondsOfSilence, () =>
        {
            if (!told.IsCompleted) UIManager.Toast("Waiting for the server…");
        });
        try
        {
            await told;
            return true;
        }
        catch (BackendUnreachable error)
        {
            UIManager.Toast(error.Message);
            return false;
        }
    }

    /// The leader chooses for all. Lessons ask members, too: it would only look as if the squad went there.
    public void SelectRaid(string raidID)
    {
        if (!me.Squad.IsLeader && me.Game.Raids.currentPlayData != null) return;
        var isElsewhere = GoElsewhere(raidID);
        ownSoloPlay = null;
        if (me.Squad.IsLeader) MainThread.Forget(SendSelectedRaid(raidID), "Telling the squad which raid is chosen");
        foreach (var member in me.Squad.Members.ToArray())
            if (isElsewhere && member.IsReady) SetReady(member.Id, false);
        Unready();
        me.Notices.OnRaidSelected.Raise();
    }

    public Task SendSelectedRaid(string raidID) => me.Squad.Say(OPCODE_SET_SELECTED_RAID, new SelectedRaid(raidID, me.Game.Raids.soloPlay));

    public async Task<bool> CancelRaid()
    {
        await me.Squad.Say(OPCODE_SENT_CANCEL_RAID);
        Unready();
        me.Notices.OnRaidCancelled.Raise();
        me.Game.TempRegion = null;
        return true;
    }

    public Task<bool> StartMatchmaking() => StartMatchmaking(me.Squad.Current?.Id ?? "");

    /// False: no raid begins, and the player knows why.
    public async Task<bool> StartMatchmaking(string partyID)
    {
        if (partyID == "" || isStarting) return false;
        since = Clock.SinceStart;
        if (!Device.Reachable)
        {
            SocialManager.OfferRestart("No Internet Connection", "Please check your internet connection and try again.");
            return false;
        }

        isStarting = true;
        if (me.Game.Raids.soloPlay)
        {
            StartSolo(partyID);
            return true;
        }
        if (Raid.GetMaxPlayers() < 2)
        {
            // A new player's first raid has room for nobody else, and the server refuses to look for them.
            Unready();
            Begin(null);
            StartOwnRaid();
            return true;
        }

        try
        {
            await Search(partyID);
            return true;
        }
        catch (Exception error)
        {
            isStarting = false;
            if (error is BackendUnreachable)
            {
                // Nor could the squad be told.
                UIManager.Toast(error.Message);
                IsReady = false;
                SetReady(me.Id, false);
                return false;
            }
            if (error is not BackendError) throw;
            LogTolvanhex.Social.LogError($"Error starting matchmaker: {error.Message}");
            SocialManager.OfferRestart("", error.Message);
            return false;
        }
    }

    /// Auto: nobody was found, and the squad begins alone. False: this player doesn't search, or a match was found just before.
    public async Task<bool> CancelMatchmaking(bool auto)
    {
        LogTolvanhex.Social.Log("Cancelling matchmaker");
        var before = begun;
        Unready();
        StopWaiting();
        if (ticket is not { } search) return false;
        try
        {
            await me.Socket.CancelSearch(search);
            await me.Squad.Say(OPCODE_SENT_MATCHMAKING_CANCEL, new PlayCancel(auto));
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            LogTolvanhex.Social.Log($"Matchmaker already removed: {error.Message}");
        }
        ForgetTickets();

        // Too late: everybody is on the way there.
        if (begun != before) return false;
        LogTolvanhex.Social.Log("Cancelled party matchmaker");
        if (auto) return true;
        isStarting = false;
        me.Notices.OnMatchmakerRemoved.Raise();
        return true;
    }

    /// Somebody has joined who would find himself in a raid for which he was never ready.
    public async Task WaitForNewcomer()
    {
        if (IsInMatchmaking) await CancelMatchmaking(auto: false);
        if (soloIntro is not { Alive: true }) return;
        soloIntro.Kill();
        Unready();
        EndMatch();
    }

    /// The squad alone, in a room of its own.
    public Task StartCoop()
    {
        var start = DescribeStart();
        me.Game.StartRaid(me.Id, me.Game.Region, me.Squad.Members.Count, MultiplayerManager.SessionMode.Networked);
        return me.Squad.Say(OPCODE_FORCE_MATCHMAKING_START, start);
    }

    /// The player is at home again, without the readiness for the last raid and perhaps without its weapon.
    public async Task ComeHome()
    {
        (isStarting, IsInMatchOrFakeMatch, CurrentMatch) = (false, false, null);
        if (IsReady) Unready();
        if (chosenMeanwhile is { } selected && !me.Squad.IsLeader) Take(selected);
        chosenMeanwhile = null;
        await me.Squad.UpdateLoadout();
    }

    /// The relay has let the player go.
    internal void EndMatch()
    {
        (isStarting, IsInMatchOrFakeMatch, CurrentMatch) = (false, false, null);
        ForgetTickets();
        me.Notices.OnMatchmakerRemoved.Raise();
    }

    /// The squad is another one, or none.
    internal void Forget()
    {
        StopWaiting();
        (IsReady, isStarting, chosenMeanwhile) = (false, false, null);
        ForgetSearch();
    }

    /// Whoever has led before has gone, and his search with him. The player was ready to follow, not to lead.
    internal void ForgetLeader()
    {
        ForgetSearch();
        ForgetWish();
        if (IsReady) Unready();
    }

    /// The leader's: in his next raid the player has opponents as he likes it himself.
    internal void ForgetWish()
    {
        if (ownSoloPlay is not { } own) return;
        (me.Game.Raids.soloPlay, ownSoloPlay) = (own, null);
        me.Notices.OnRaidSelected.Raise();
    }

    void ForgetSearch()
    {
        if (!IsInMatchmaking) return;
        ForgetTickets();
        me.Game.TempRegion = null;
        me.Notices.OnMatchmakerRemoved.Raise();
    }

    /// A member's, or his own. The last one to be ready begins the raid, wherever the leader is at home.
    internal void SetReady(string userId, bool ready)
    {
        if (me.Squad.GetSquadMember(userId) is not { } member) return;
        member.IsReady = ready;
        me.Notices.OnSquadMemberReadyStatusChanged.Raise(userId, ready);
        if (ready && me.Squad.IsLeader && me.Game.IsAtHome && me.Squad.Members.TrueForAll(CanSetOut))
            MainThread.Forget(StartMatchmaking(), "Looking for a match");
    }

    /// Where he is himself the leader needn't ask the server, which may be away when he comes home.
    bool CanSetOut(SquadMember member) => member.IsReady && (member.Id == me.Id || member.Status == PlayerStatusCode.Online);

    /// True: another place. Whoever was ready for the last one hasn't agreed to it.
    bool GoElsewhere(string raidID)
    {
        var before = me.Game.Raids.currentPlayData?.Title;
        me.Game.Raids.SetCurrentPlayData(raidID);
        return me.Game.Raids.currentPlayData?.Title != before;
    }

    void Unready() => MainThread.Forget(SetReadyStatus(false), "Saying that the player isn't ready");

    void StopWaiting()
    {
        soloStartIfNothingFoundInvoke?.Kill();
        soloStartIfNothingFoundInvoke = null;
    }

    void StartSolo(string partyID)
    {
        Begin(null);
        UIManager.Instance?.ShowPopup<MatchIntroScreen>();
        soloIntro = Tweens.Call(SoloIntro, () =>
        {
            // Meanwhile the player may have gone elsewhere.
            if (isStarting && me.Squad.Current?.Id == partyID) StartOwnRaid();
        });
    }

    async Task Search(string partyID)
    {
        // Whoever searches in no region meets nobody.
        for (var end = Clock.SinceStart + SecondsUntilRegion; me.Game.Region == "" && Clock.SinceStart < end;) await MainThread.NextFrame();
        var (raid, session, region, before) = (Raid, me.Game.SessionVersion, me.Game.Region, begun);
        Log.Info($"Multiplayer App Version : {session}");
        var query = $"+properties.version:{Device.Version} +properties.sessionVersion:{session} +properties.playDataID:{raid.id} +properties.region:{region} ";
        var search = ticket = await me.Socket.Search(partyID, query, 2, raid.GetMaxPlayers(), new Dictionary<string, string>
        {
            ["version"] = Device.Version, ["sessionVersion"] = session, ["playDataID"] = raid.id, ["region"] = region,
        });
        LogTolvanhex.Social.Log($"Started matchmaker with party: {search.Ticket} with 2 - {raid.GetMaxPlayers()} players | Q: {query}");
        await me.Squad.Say(OPCODE_SENT_MATCHMAKING_SEARCH, new PartyMatchmakingInfo(partyID, raid.id, region, search.Ticket));
        if (begun != before) return;
        soloStartIfNothingFoundInvoke = Tweens.Call(search.AnybodyElse ? MaxTimeToFindMatch : 0,
            () => MainThread.Forget(StartWithoutOthers(), "Starting without opponents from outside"));
        me.Notices.OnMatchmakerStarted.Raise();
    }

    async Task StartWithoutOthers()
    {
        // Somebody may be found in the last moment, or the squad has changed.
        if (!await CancelMatchmaking(auto: true) || !isStarting) return;
        Begin(null);
        StartOwnRaid();
    }

    /// Everybody of the squad names the leader's room. Alone the player needs no relay.
    void StartOwnRaid()
    {
        var (start, players) = (DescribeStart(), me.Squad.Members.Count);
        me.Game.StartRaid(me.Id, me.Game.Region, players, players < 2 ? MultiplayerManager.SessionMode.Local : MultiplayerManager.SessionMode.Networked);
        MainThread.Forget(me.Squad.Say(OPCODE_FORCE_MATCHMAKING_START, start), "Telling the squad where the raid begins");
    }

    void Begin(Matched? matched)
    {
        begun++;
        (Duration, IsInMatchOrFakeMatch) = (TimeSpan.FromSeconds(Clock.SinceStart - since), true);
        me.Notices.OnMatchmakerFound.Raise(matched);
    }

    PartyMatchmakingForceStart DescribeStart() => new(me.Id, Raid.id, me.Game.Region, (float)Duration.TotalSeconds);

    void ForgetTickets() => (ticket, remoteTicketID) = (null, null);
}
