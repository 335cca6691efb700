using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// How the leader takes his squad into a raid.
public sealed partial class Matchmaking
{
    const float SoloIntro = 5;

    /// The page before a raid keeps the last picture of the yard.
    const float SecondsToFilm = .1f;

    /// Measuring all regions takes a second after the login.
    const float SecondsUntilRegion = 3;

    /// The leader's own search.
    PartyTicket? ticket;

    /// The first one as long as nobody has chosen.
    PlayData Raid => me.Game.Raids.currentPlayData ?? me.Game.Raids.availablePlayDatas[0];

    public Task<bool> StartMatchmaking() => StartMatchmaking(me.Squad.Current?.Id ?? "");

    /// False: no raid begins, and the player knows why.
    public async Task<bool> StartMatchmaking(string partyID)
    {
        if (partyID == "" || !Go(Stage.SettingOut)) return false;
        // Where the server is elsewhere, nobody sets out without internet, not even alone.
        if (!Device.Reachable)
        {
            Go(Stage.Home);
            SocialManager.OfferRestart("No Internet Connection", "Please check your internet connection and try again.");
            return false;
        }
        if (me.Game.Raids.soloPlay)
        {
            ShowIntro(partyID);
            return true;
        }
        if (Raid.GetMaxPlayers() >= 2) return await TrySearch(partyID);

        // A new player's first raid has room for nobody else, and the server refuses to look for them.
        SetReadyStatus(false);
        UIManager.Instance?.ShowPopup<MatchIntroScreen>();
        Await(SecondsToFilm, StartWithoutIntro);
        return true;
    }

    /// Auto: nobody was found, and the squad begins alone. False: this player doesn't search, or a match was found just before. Whoever only
    /// follows stays at home, and his leader searches on.
    public Task<bool> CancelMatchmaking(bool auto) => CancelMatchmaking(auto, null);

    async Task<bool> CancelMatchmaking(bool auto, string? why)
    {
        LogTolvanhex.Social.Log("Cancelling matchmaker");
        SetReadyStatus(false);
        if (stage is Stage.Following or Stage.Called) CallOff("You left the queue");
        if (stage == Stage.Intro)
        {
            CallOff(why);
            TellCancel();
            return true;
        }
        if (ticket is not { } search || !Go(Stage.Stopping)) return false;
        var step = steps;
        await Withdraw(search);

        // Whose line was lost meanwhile may have logged in somewhere else. He hears of that before a raid begins by itself.
        if (auto) await me.AwaitLine();

        // Too late: everybody is on the way there.
        if (steps != step) return false;
        LogTolvanhex.Social.Log("Cancelled party matchmaker");
        if (auto)
        {
            // Where the raid begins is said next, and also brings along whoever hasn't heard this.
            await IsSaid(OPCODE_SENT_MATCHMAKING_CANCEL, new PlayCancel(automatic: true));
            return steps == step;
        }
        CallOff(why);
        TellCancel();
        return true;
    }

    /// The leader would set out: whoever isn't ready reads that he is waited for. It binds the leader to nothing, since each raid begins with a press of "Play".
    public void CallSquad() => MainThread.Forget(
        me.TryForHim("calling the squad", () => me.Squad.Say(OPCODE_SET_READY_STATUS, new SetReadyStatus(me.Id, ready: true))), "Telling the squad that its leader waits");

    /// Somebody has joined, or is back, who would find himself in a raid for which he isn't ready.
    internal Task WaitFor(SquadMember newcomer) => Stay($"{newcomer.DisplayName} is in your squad now");

    /// Nobody sets out without a mate who was to come along, nor lets opponents wait for him.
    internal Task Miss(SquadMember gone, bool isLineLost) => Stay(isLineLost ? $"{gone.DisplayName}'s line is lost" : null);

    /// A mate's word.
    internal async Task Follow(SetReadyStatus mate)
    {
        if (me.Squad.GetSquadMember(mate.userID!) is not { } member) return;
        var wasReady = member.IsReady;
        member.StaysHome = mate.staysHome;

        // Who leads is ready only when everybody else is. Until then she reads so herself.
        member.IsCalling = mate.ready && member.Id == me.Squad.LeaderId && !IsReady;
        SetReady(member.Id, mate.ready && !member.IsCalling);

        if (!me.Squad.IsLeader) return;
        if (mate.ready)
        {
            // If she has called him, he waits for her now. She sets out with her next press.
            if (!IsReady) await me.Squad.TellReadiness();
            return;
        }

        // She has pressed "Play" just as he thought better of it, and doesn't set out when he is ready again. He has heard that she waits.
        if (wasReady && IsReady && stage == Stage.Home)
        {
            IsReady = false;
            SetReady(me.Id, false);
            UIManager.Toast("Your squad isn't ready yet");
        }

        // The end of a search takes everybody's readiness: whoever loses it then still comes.
        if (stage != Stage.Stopping) await Stay($"{member.DisplayName} isn't ready any more");
    }

    /// He leads, and whoever follows him hears it, too. Why: as for `CallOff`.
    internal async Task Stay(string? why)
    {
        if (stage is Stage.Searching or Stage.Intro) await CancelMatchmaking(auto: false, why);
        else CallOff(why);
    }

    /// The squad alone, in a room of its own.
    public Task StartCoop() =>
        Go(Stage.SettingOut) && Go(Stage.Away) ? StartOwnRaid(MultiplayerManager.SessionMode.Networked) : Task.CompletedTask;

    /// Everybody has these seconds to think better of it.
    void ShowIntro(string partyID)
    {
        Go(Stage.Intro);
        Begin(null);
        UIManager.Instance?.ShowPopup<MatchIntroScreen>();
        var search = new PartyMatchmakingInfo(partyID, Raid.id, me.Game.Region, RemoteTicket: null, soloMode: true);
        MainThread.Forget(me.Squad.Say(OPCODE_SENT_MATCHMAKING_SEARCH, search), "Telling the squad that it sets out");
        Await(SoloIntro, () =>
        {
            if (IsSquadComplete() && Go(Stage.Away)) StartOwnRaid();
            else CallOff();
        });
    }

    async Task<bool> TrySearch(string partyID)
    {
        var step = steps;
        try
        {
            await Search(partyID);
            return true;
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            // Nobody waits for that search any more.
            if (steps != step) return false;
            Go(Stage.Home);
            if (error is BackendException)
            {
                LogTolvanhex.Social.LogError($"Error starting matchmaker: {error.Message}");
                SocialManager.OfferRestart("", error.Message);
                return false;
            }

            UIManager.Toast(error.Message);
            SetReadyStatus(false);
            SetReady(me.Id, false);
            return false;
        }
    }

    /// Who plays with whom: those who look at the same time for the same raid, in the same region and version. Ratings don't count.
    async Task Search(string partyID)
    {
        var step = steps;

        // Whoever searches in no region meets nobody.
        for (var end = Clock.SinceStart + SecondsUntilRegion; me.Game.Region == "" && Clock.SinceStart < end;) await MainThread.NextFrame();
        if (steps != step) return;
        var (raid, session, region) = (Raid, me.Game.SessionVersion, me.Game.Region);
        Log.Info($"Multiplayer App Version : {session}");
        var query = $"+properties.version:{Device.Version} +properties.sessionVersion:{session} +properties.playDataID:{raid.id} +properties.region:{region} ";
        var search = await me.Socket.Search(partyID, query, 2, raid.GetMaxPlayers(), new Dictionary<string, string>
        {
            ["version"] = Device.Version, ["sessionVersion"] = session, ["playDataID"] = raid.id, ["region"] = region,
        });
        LogTolvanhex.Social.Log($"Started matchmaker with party: {search.Ticket} with 2 - {raid.GetMaxPlayers()} players | Q: {query}");
        if (steps == step) await me.Squad.Say(OPCODE_SENT_MATCHMAKING_SEARCH, new PartyMatchmakingInfo(partyID, raid.id, region, search.Ticket, soloMode: false));
        if (steps != step)
        {
            // A match needs no such word.
            if (stage == Stage.Away) return;
            await Withdraw(search);
            TellCancel();
            return;
        }
        Go(Stage.Searching);
        ticket = search;
        Await(search.AnybodyElse ? MaxTimeToFindMatch : 0, () => MainThread.Forget(StartWithoutOthers(), "Starting without opponents from outside"));
        me.Notices.OnMatchmakerStarted.Raise();
    }

    /// It may have ended already.
    async Task Withdraw(PartyTicket search)
    {
        try
        {
            await me.Socket.CancelSearch(search);
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            LogTolvanhex.Social.Log($"Matchmaker already removed: {error.Message}");
        }
    }

    void TellCancel() => MainThread.Forget(SayCancel(), "Telling the squad that it stays at home");

    async Task StartWithoutOthers()
    {
        // Asked first, since nobody is ready any more when the search has ended.
        var isComplete = IsSquadComplete();

        // Somebody may be found in the last moment, or the squad has changed.
        if (await CancelMatchmaking(auto: isComplete) && isComplete) StartWithoutIntro();
    }

    /// Nobody sets out while a mate isn't ready: whoever has thought better of it wouldn't come.
    bool IsSquadComplete()
    {
        if (me.Squad.Members.TrueForAll(member => member.IsReady || member.Id == me.Id)) return true;
        UIManager.Toast("Your squad isn't ready any more");
        return false;
    }

    void StartWithoutIntro()
    {
        Go(Stage.Away);
        Begin(null);
        StartOwnRaid();
    }

    /// Alone the player needs no relay.
    void StartOwnRaid() => MainThread.Forget(
        StartOwnRaid(me.Squad.Members.Count < 2 ? MultiplayerManager.SessionMode.Local : MultiplayerManager.SessionMode.Networked), "Telling the squad where the raid begins");

    /// Everybody of the squad names the leader's room.
    Task StartOwnRaid(MultiplayerManager.SessionMode mode)
    {
        var start = new PartyMatchmakingForceStart(me.Id, Raid.id, me.Game.Region, (float)Duration.TotalSeconds, me.Game.Raids.soloPlay);
        me.Game.StartRaid(me.Id, me.Game.Region, me.Squad.Members.Count, mode);
        return SayStart(start);
    }
}
