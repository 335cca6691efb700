using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

// How the leader takes his squad into a raid.
public sealed partial class Matchmaking
{
    private const float SoloIntro = 5;

    /// <summary>How long the yard is drawn behind <c>MatchIntroScreen</c>, which keeps its last picture, before the raid is loaded.</summary>
    private const float SecondsToFilm = .1f;

    /// <summary>How long a search waits for the player's region. Measuring all regions takes a second after the login.</summary>
    private const float SecondsUntilRegion = 3;

    /// <summary>The search that the player has begun as the leader.</summary>
    private PartyTicket? _ticket;

    /// <summary>The chosen raid, or the first one if none is chosen.</summary>
    private PlayData Raid => me.Game.Raids.CurrentPlayData ?? me.Game.Raids.AvailablePlayData[0];

    public Task<bool> StartMatchmaking() => StartMatchmaking(me.Squad.Current?.Id ?? "");

    /// <summary>False: this call begins no raid.</summary>
    public async Task<bool> StartMatchmaking(string partyId)
    {
        if (partyId == "" || !Go(Stage.SettingOut)) return false;
        // If the server is on another machine, no raid begins while the connection to it is lost, not even for a single player.
        if (!Device.Reachable)
        {
            Go(Stage.Home);
            SocialManager.OfferRestart("No Internet Connection", "Please check your internet connection and try again.");
            return false;
        }
        if (me.Game.Raids.SoloPlay)
        {
            ShowIntro(partyId);
            return true;
        }
        if (Raid.GetMaxPlayers() >= 2) return await TrySearch(partyId);

        // A new player's first raid from home has room for him alone, and the server refuses to search for it.
        SetReadyStatus(false);
        UIManager.Instance?.ShowPopup<MatchIntroScreen>();
        Await(SecondsToFilm, StartWithoutIntro);
        return true;
    }

    /// <summary>Ends the search for opponents. <c>auto</c>: none were found, and the squad begins alone. Returns false if this player has no search, or a match
    /// was found just before. If he only follows a leader, he stays at home, and her search ends, too.</summary>
    public Task<bool> CancelMatchmaking(bool auto) => CancelMatchmaking(auto, null);

    private async Task<bool> CancelMatchmaking(bool auto, string? why)
    {
        LogTolvanhex.Social.Log("Cancelling matchmaker");
        SetReadyStatus(false);
        if (_stage is Stage.Following or Stage.Called) CallOff("You left the queue");
        if (_stage == Stage.Intro)
        {
            CallOff(why);
            TellCancel();
            return true;
        }
        if (_ticket is not { } search || !Go(Stage.Stopping)) return false;
        var step = _steps;
        await Withdraw(search);

        // Waits until a lost connection is back. The player may have logged in on another machine: then the server says so before a raid can begin here by
        // itself.
        if (auto) await me.AwaitConnection();

        // Too late: a match was found, and all players are on their way there.
        if (_steps != step) return false;
        LogTolvanhex.Social.Log("Cancelled party matchmaker");
        if (auto)
        {
            // If this message fails, the next one, which names the raid's room, still brings the members along.
            await TrySay(OpcodeSentMatchmakingCancel, new PlayCancel(Automatic: true));
            return _steps == step;
        }
        CallOff(why);
        TellCancel();
        return true;
    }

    /// <summary>Shows members who aren't ready that the leader waits for them. The raid doesn't begin by itself once they are: the leader has to press "Play" again.</summary>
    public void CallSquad() => MainThread.Forget(
        me.TryForPlayer("calling the squad", () => me.Squad.Say(OpcodeSetReadyStatus, new SetReadyStatus(me.Id, Ready: true))),
        "Telling the squad that its leader waits");

    /// <summary>Calls the search off when a member has joined or come back: he isn't ready for the raid.</summary>
    internal async Task WaitFor(SquadMember newcomer)
    {
        await Stay($"{newcomer.DisplayName} is in your squad now");
        TakePlayBack();
    }

    /// <summary>Calls the search off when a member is gone: the squad doesn't leave without him, and opponents needn't wait for him.</summary>
    internal Task Miss(SquadMember gone, bool isLineLost) => Stay(isLineLost ? $"{gone.DisplayName}'s line is lost" : null);

    /// <summary>Handles another member's message that he is ready or not.</summary>
    internal async Task Follow(SetReadyStatus mate)
    {
        if (me.Squad.GetSquadMember(mate.UserId!) is not { } member) return;
        var wasReady = member.IsReady;
        member.StaysHome = mate.StaysHome;
        member.HasOtherRules = mate.HasOtherRules;

        // The leader is ready only once all others are. Until then, her message means that she waits for them.
        member.IsCalling = mate.Ready && member.Id == me.Squad.LeaderId && !IsReady;
        SetReady(member.Id, mate.Ready && !member.IsCalling);

        if (!me.Squad.IsLeader) return;
        if (mate.Ready)
        {
            // The leader isn't ready yet: her answer shows the member that he waits for her. The raid begins with her next press of "Play".
            if (!IsReady) await me.Squad.TellReadiness();
            return;
        }

        if (wasReady) TakePlayBack();

        // While a search ends, all members become unready, but they still come along. So their messages don't call the raid off.
        if (_stage != Stage.Stopping) await Stay($"{member.DisplayName} isn't ready any more");
    }

    /// <summary>Makes the leader unready if she has pressed "Play" just as a member joined or became unready, so that no raid begins by itself once he is ready.
    /// Her own message has shown him that she waits.</summary>
    private void TakePlayBack()
    {
        if (!IsReady || _stage != Stage.Home) return;
        IsReady = false;
        SetReady(me.Id, false);
        UIManager.Toast("Your squad isn't ready yet");
    }

    /// <summary>Keeps the player at home, and if he leads, his squad as well. <c>why</c>: the reason to show him. Null: he knows it, or reads it
    /// elsewhere.</summary>
    internal async Task Stay(string? why)
    {
        if (_stage is Stage.Searching or Stage.Intro) await CancelMatchmaking(auto: false, why);
        else CallOff(why);
    }

    /// <summary>Starts a raid for the squad alone, in a room of its own.</summary>
    public Task StartCoop() =>
        Go(Stage.SettingOut) && Go(Stage.Away) ? StartOwnRaid(MultiplayerManager.SessionMode.Networked) : Task.CompletedTask;

    /// <summary>Shows the intro before a raid without opponents. For its few seconds, each player can still cancel.</summary>
    private void ShowIntro(string partyId)
    {
        Go(Stage.Intro);
        Begin(null);
        UIManager.Instance?.ShowPopup<MatchIntroScreen>();
        var search = new PartyMatchmakingInfo(partyId, Raid.RaidId, me.Game.Region, RemoteTicket: null, SoloMode: true);
        MainThread.Forget(me.Squad.Say(OpcodeSentMatchmakingSearch, search), "Telling the squad that it sets out");
        Await(SoloIntro, () =>
        {
            if (IsSquadComplete() && Go(Stage.Away)) StartOwnRaid();
            else CallOff();
        });
    }

    private async Task<bool> TrySearch(string partyId)
    {
        var step = _steps;
        try
        {
            await Search(partyId);
            return true;
        }
        catch (Exception error) when (error is BackendException or BackendUnreachableException)
        {
            // The search was cancelled or replaced since then, so its failure doesn't matter.
            if (_steps != step) return false;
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

    /// <summary>Searches for opponents: squads that search at the same time for the same raid, in the same region and version. Ratings don't count.</summary>
    private async Task Search(string partyId)
    {
        var step = _steps;

        // A search without a region finds nobody.
        for (var end = Clock.SinceStart + SecondsUntilRegion; me.Game.Region == "" && Clock.SinceStart < end;) await MainThread.NextFrame();
        if (_steps != step) return;
        var raid = Raid;
        var session = me.Game.SessionVersion;
        var region = me.Game.Region;
        Log.Info($"Multiplayer App Version : {session}");
        var query = $"+properties.version:{Device.Version} +properties.sessionVersion:{session} "
            + $"+properties.playDataID:{raid.RaidId} +properties.region:{region} ";
        var search = await me.Socket.Search(partyId, query, 2, raid.GetMaxPlayers(), new Dictionary<string, string>
        {
            ["version"] = Device.Version, ["sessionVersion"] = session, ["playDataID"] = raid.RaidId, ["region"] = region,
        });
        LogTolvanhex.Social.Log($"Started matchmaker with party: {search.Ticket} with 2 - {raid.GetMaxPlayers()} players | Q: {query}");
        var announced = new PartyMatchmakingInfo(partyId, raid.RaidId, region, search.Ticket, SoloMode: false);
        if (_steps == step) await me.Squad.Say(OpcodeSentMatchmakingSearch, announced);
        if (_steps != step)
        {
            // A match was found, which has ended the search.
            if (_stage == Stage.Away) return;
            await Withdraw(search);
            TellCancel();
            return;
        }
        Go(Stage.Searching);
        _ticket = search;
        Await(
            search.AnybodyElse ? MaxTimeToFindMatch : 0,
            () => MainThread.Forget(StartWithoutOthers(), "Starting without opponents from outside"));
        me.Notices.OnMatchmakerStarted.Raise();
    }

    /// <summary>Cancels a search, which may have ended already.</summary>
    private async Task Withdraw(PartyTicket search)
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

    private void TellCancel() => MainThread.Forget(SayCancel(), "Telling the squad that it stays at home");

    private async Task StartWithoutOthers()
    {
        // The members are checked before the search ends, since its end makes all of them unready.
        var isComplete = IsSquadComplete();

        // The squad begins alone only if it was complete, and no opponents were found at the last moment.
        if (await CancelMatchmaking(auto: isComplete) && isComplete) StartWithoutIntro();
    }

    /// <summary>All members are ready. The squad doesn't leave without one who has changed his mind.</summary>
    private bool IsSquadComplete()
    {
        if (me.Squad.Members.TrueForAll(member => member.IsReady || member.Id == me.Id)) return true;
        UIManager.Toast("Your squad isn't ready any more");
        return false;
    }

    private void StartWithoutIntro()
    {
        Go(Stage.Away);
        Begin(null);
        StartOwnRaid();
    }

    /// <summary>Starts the squad's raid. A player without squad mates needs no relay for it.</summary>
    private void StartOwnRaid()
    {
        var mode = me.Squad.Members.Count < 2 ? MultiplayerManager.SessionMode.Local : MultiplayerManager.SessionMode.Networked;
        MainThread.Forget(StartOwnRaid(mode), "Telling the squad where the raid begins");
    }

    /// <summary>Starts the squad's raid, in the room that is named after the leader.</summary>
    private Task StartOwnRaid(MultiplayerManager.SessionMode mode)
    {
        var start = new PartyMatchmakingForceStart(me.Id, Raid.RaidId, me.Game.Region, (float)Duration.TotalSeconds, me.Game.Raids.SoloPlay);
        me.Game.StartRaid(me.Id, me.Game.Region, me.Squad.Members.Count, mode);
        return SayStart(start);
    }
}
