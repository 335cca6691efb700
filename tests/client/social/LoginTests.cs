using System.Numerics;
using System.Net.WebSockets;
using System.Security.Authentication;
using Draskel.Online;

namespace Draskel.Client.Tests;

/// <summary>The player's connection to the server, from the game's start to its end.</summary>
public sealed class LoginTests : PlayedTest
{
    private static string? Dialog => UIManager.Instance?.GetScreen<DialogScreen>() is { IsOpen: true } dialog
        ? string.Join('|', dialog.Node.AllInChildren<Engine.Text>().Select(text => text.Value)) : null;

    [Theory]
    [InlineData("Login", "Unable to connect with the server")]
    [InlineData("ReadAccount", "Unable to connect with the server")]
    [InlineData("Login full", "The server is full.")]
    [InlineData("Login untrusted", "begins with ws://")]
    [InlineData("Login unencrypted", "open a web page")]
    public void Without_a_server_the_player_is_asked_to_try_again(string operation, string message)
    {
        Backend.Failures[operation.Split(' ')[0]] = operation.Split(' ')[^1] switch
        {
            "full" => new BackendException(503, "The server is full."),
            "untrusted" => new BackendUnreachableException("No answer.", new AuthenticationException()),
            "unencrypted" => new BackendUnreachableException("No answer.", new WebSocketException("", new AuthenticationException())),
            _ => new BackendUnreachableException("No answer."),
        };
        Scenes.Load(GameScenes.Start);
        Until(() => Dialog != null, "The question");
        Assert.Contains(message, Dialog);
        Backend.Failures.Clear();
        Faults();
        Press("Try Again");
        Until(() => IsAtHome, "The headquarters");
    }

    /// <summary>The game always uses the same friend's server, and that doesn't answer. The player must still be able to play alone.</summary>
    [Fact]
    public void Without_a_friends_server_the_player_plays_alone_until_it_answers()
    {
        // A friend's link has opened the game.
        var friend = Await(Backend.Enter("Lin_").ReadAccount());
        SocialManager.FriendToAddOnBoot = $"{friend.User.Id}.{friend.InviteCode}";
        PlayWithoutServer();
        StartRaid();
        Backend.Failures.Clear();
        Frame(100, .1f);
        Assert.True(Q.IsPlaying, "The raid has ended for it.");
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        Until(ReturnsToFriends, "His friends' server");
        Until(() => SocialManager.Instance is { Friends.Friends: [{ User: var user }] } && user.Id == friend.User.Id, "His friend");
    }

    /// <summary>The player has logged in at a second computer. A login here would end his game there.</summary>
    [Fact]
    public void Without_a_friends_server_the_player_stays_alone_while_he_is_elsewhere()
    {
        PlayWithoutServer();
        Backend.Failures.Clear();
        Frame(200, .1f);
        Assert.False(IsWithFriends, "Nobody sits in front of this game.");

        var elsewhere = Backend.Enter(DeviceKey.Read());
        for (var i = 0; i < 200; i++)
        {
            Input.Mouse += Vector2.One;
            Frame(1, .1f);
        }
        Assert.Equal((true, false), (elsewhere.IsConnected, IsWithFriends));
        elsewhere.Dispose();
        Until(ReturnsToFriends, "His friends' server");
    }

    /// <summary>The server can't save a new player's name. He gets one all the same, and reads nothing of the failure, since he can do nothing about
    /// it.</summary>
    [Fact]
    public void A_newcomer_whose_name_the_server_cant_keep_has_one_and_reads_nothing()
    {
        Backend.Failures["ChangeNames"] = new BackendException(500, "That didn't work.");
        StartAtHome();
        var social = SocialManager.Instance!;
        Assert.Equal((null, "PLAYER000001", "PLAYER000001"), (Dialog, social.Account.DisplayName, social.Squad.Members[0].DisplayName));
    }

    [Fact]
    public void Where_many_new_players_come_at_once_he_reads_it_and_gets_in_by_himself()
    {
        Backend.Failures["Login"] = new BackendException(429, "Many new players come from your network.");
        Scenes.Load(GameScenes.Start);
        Frame(10, 1);
        Assert.Contains(Scenes.FindAll<Engine.Text>(), text => text.Enabled && text.Value == "Many new players come from your network.");
        Assert.Null(Dialog);
        Backend.Failures.Clear();
        Until(() => IsAtHome, "The headquarters");
        Assert.Null(Dialog);
    }

    [Fact]
    public void Whoever_starts_again_is_the_same_player_and_damaged_preferences_cost_him_nothing()
    {
        Prefs.Set("account_name", "Nova 7");
        StartAtHome();
        Assert.Equal("Nova 7", SocialManager.Instance!.Account.DisplayName);
        var (id, key) = (SocialManager.Instance!.Account.Id, DeviceKey.Read());
        Assert.NotEqual(id, key);
        SessionRunner.ShutdownAll();
        Engine.Engine.Reset();
        Files.Replace("preferences.json", "{");
        Scenes.Load(GameScenes.Start);
        Until(() => SocialManager.Instance is { IsInitialized: true } social && social.Account.Id == id, "The same player");
        Assert.Equal(key, DeviceKey.Read());
    }

    /// <summary>An account from an older game moves to a new secret only if that was saved. Otherwise, the account would belong to a secret that is lost at the
    /// next start.</summary>
    [Fact]
    public void Accounts_from_older_games_only_move_to_a_secret_that_is_kept()
    {
        const string former = "0f8fad5b-d9cb-469f-a165-70867728950e";
        Files.Replace("device_id", former);
        Assert.Null(DeviceKey.ReadFormer());
        Assert.NotEqual(former, DeviceKey.Read());
        Assert.Equal(former, DeviceKey.ReadFormer());
    }

    /// <summary>A damaged secret must not be used: all players whose files have the same damage would share one account.</summary>
    [Theory]
    [InlineData("\0\0\0\0\0\0\0\0\0\0\0\0")]
    [InlineData("0f8fad5b-d9cb-469f")]
    [InlineData("00000000-0000-0000-0000-000000000000")]
    [InlineData("somebody's notes")]
    public void A_damaged_secret_is_set_aside(string damaged)
    {
        Files.Replace("player_key", damaged);
        Files.Replace("device_id", damaged);
        var fresh = DeviceKey.Read();
        Assert.NotEqual(damaged, fresh);
        Assert.Equal(fresh, DeviceKey.Read());
        Assert.Null(DeviceKey.ReadFormer());
        Assert.Equal([damaged, damaged], Files.List("unreadable_*").Select(Files.Read));
    }

    [Fact]
    public void A_name_goes_along_to_a_server_that_does_not_know_the_player()
    {
        StartAtHome();
        SocialManager.Instance!.TrySetUsername(" Nova  7 ");

        // The server's owner can rename the player, but only there.
        SocialManager.Instance.Client.ChangeNames("CHEATER", "Cheater");
        MoveTo(Backend);
        Assert.Equal("Cheater", SocialManager.Instance!.Account.DisplayName);
        MoveTo(new FakeBackend(MainThread.Post));
        Assert.Equal("Nova 7", SocialManager.Instance!.Account.DisplayName);
    }

    /// <summary><c>hasSameId</c>: the other server knows the player by the same id, as a hostile one could claim. The game must still know which rating change
    /// it has yet to send to the first server.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void What_one_server_has_not_heard_outlasts_a_raid_at_another(bool hasSameId)
    {
        StartAtHome();
        Backend.Failures["Call"] = new BackendUnreachableException("Nobody answers.");
        SocialManager.Instance!.Rating.AddOrRemoveELO(20);
        Backend.Failures.Clear();
        var other = new FakeBackend(MainThread.Post);
        if (!hasSameId) other.Enter("Lin");
        MoveTo(other);
        SocialManager.Instance!.Rating.AddOrRemoveELO(5);
        Frame(8);
        Assert.Equal(5, SocialManager.Instance.Rating.Elo);
        MoveTo(Backend);
        Assert.Equal(20, SocialManager.Instance!.Rating.Elo);
    }

    /// <summary>Older versions have saved the rating changes that the server hasn't got yet for all accounts together, or for each id.</summary>
    [Theory]
    [InlineData("owed_rating")]
    [InlineData("owed_rating user-1")]
    public void What_an_older_game_owes_is_paid(string kept)
    {
        Prefs.Set(kept, """{"UserId":"user-1","Changes":[20],"Raid":"","Id":"first"}""");
        StartAtHome();
        Assert.Equal(("user-1", 20), (SocialManager.Instance!.Account.Id, SocialManager.Instance.Rating.Elo));
        MoveTo(Backend);
        Assert.Equal(20, SocialManager.Instance.Rating.Elo);
    }

    [Theory]
    [InlineData(24, "at home", false)]
    [InlineData(26, "at home", true)]
    [InlineData(26, "in a raid", false)]    // the player would lose it
    [InlineData(26, "ready", false)]    // the leader would go without him
    [InlineData(26, "logged in elsewhere", false)]    // the player's game there would end
    public void Whoever_was_away_for_long_begins_anew(int seconds, string where, bool beginsAnew)
    {
        if (where == "in a raid") StartRaid();
        else StartAtHome();
        if (where == "ready")
        {
            Await(SocialManager.Instance!.Squad.JoinSquad(OpenSquad(Backend.Enter("Lin")).Id));
            Robot.Arm();
            Frame(8);
            SocialManager.Instance.Matchmaking.SetReadyStatus(true);
            Frame(8);
            Assert.True(SocialManager.Instance.Matchmaking.IsReady);
        }
        if (where == "logged in elsewhere") ((FakeClient)SocialManager.Instance!.Client).Lose(new BackendException(401, "You have logged in somewhere else."));
        var before = SocialManager.Instance;
        Input.Focused = false;
        Frame();
        Input.Focused = true;
        Frame(1, seconds);
        Frame(10);
        Assert.Equal(beginsAnew, before != SocialManager.Instance);
        if (where != "in a raid") Until(() => IsAtHome, "The headquarters");
    }

    /// <summary>A link has made the player and Lin friends, and he has ended this friendship. His next start must not follow the link again.</summary>
    [Fact]
    public void A_friend_who_was_removed_does_not_come_back_with_the_next_start()
    {
        StartAtHome();
        OpenLinkOfLin();
        Until(static () => SocialManager.Instance!.Friends.Friends.Count == 1, "The friend");
        Await(SocialManager.Instance!.Friends.RemoveFriend(SocialManager.Instance.Friends.Friends[0]));
        StartAgain();
        Assert.Empty(SocialManager.Instance!.Friends.Friends);
    }

    [Fact]
    public void A_friends_link_that_nobody_has_answered_makes_friends_at_the_next_start()
    {
        StartAtHome();
        Backend.Failures["Call"] = new BackendUnreachableException("No answer.");
        OpenLinkOfLin();
        Until(static () => Scenes.FindAll<Engine.Text>().Any(static text => text.Value == "No answer."), "The problem");
        Backend.Failures.Clear();
        StartAgain();
        Assert.Equal("Lin", Assert.Single(SocialManager.Instance!.Friends.Friends).User.DisplayName);
    }

    [Fact]
    public void Whoever_opens_the_game_with_a_link_for_another_server_reads_that_at_home()
    {
        Backend.Failures["Call"] = new BackendException(404, "Player not found.");
        SocialManager.FriendToAddOnBoot = "nobody.here";
        StartAtHome();
        Until(static () => Scenes.Find<NotificationPopup>() != null, "The banner");
        Assert.False(UIManager.Instance!.IsCovered);
        Assert.Contains(Scenes.FindAll<Engine.Text>(), static text => text.Value == "Your friend isn't on this server");
    }

    [Fact]
    public void The_rating_at_home_follows_every_change_and_leads_to_its_raid()
    {
        StartAtHome();
        Frame(3);
        SocialManager.Instance!.Rating.AddOrRemoveELO(120);
        var rating = Scenes.FindAll<EloDisplayer>().Single().Node;
        Assert.Equal(["Silver", "120 / 300 ELO"], rating.AllInChildren<Engine.Text>().Select(text => text.Value));
        rating.InChildren<Button>()!.Clicked.Raise();
        Assert.True(UIManager.Instance!.GetScreen<PlayScreen>()!.IsOpen);
    }

    [Fact]
    public void Friends_see_that_a_player_is_in_a_raid_with_others()
    {
        StartAtHome();
        var (me, relay) = (SocialManager.Instance!, (IRoomListener)SocialManager.Instance!);
        relay.OnConnectedToMaster("local");
        Assert.Equal((SocialManager.PlayerStatusCode.InRaid, SocialManager.PlayerStatusCode.InRaid), (me.Status, me.Squad.Members[0].Status));
        relay.OnDisconnected(DisconnectCause.Timeout);
        Assert.Equal(SocialManager.PlayerStatusCode.Online, me.Status);
    }

    [Fact]
    public void A_lost_line_is_shown_until_it_is_back_or_given_up()
    {
        StartAtHome();
        var connection = (FakeClient)SocialManager.Instance!.Client;
        connection.Lose(forGood: false);
        Frame();
        Assert.True(UIManager.Instance!.ReconnectText.Active);
        connection.Reconnect();
        Frame();
        Assert.False(UIManager.Instance.ReconnectText.Active);
        Assert.True(connection.IsPatient);

        connection.Lose(forGood: false);
        Frame(140, .1f);
        Assert.Contains("Connection to server lost!", Dialog);
        Assert.Single(Events("Disconnect"));
        connection.Reconnect();
        Frame(2);
        Assert.Null(Dialog);

        connection.Lose();
        Frame();
        Assert.Contains("Connection to server lost!", Dialog);
    }

    /// <summary>When a server ends, the connection and the raid are gone. The player must read of both.</summary>
    [Fact]
    public void A_lost_line_takes_no_other_news_from_the_player()
    {
        const string news = "Your raid is over. Its server has ended.";
        StartAtHome();
        var connection = (FakeClient)SocialManager.Instance!.Client;
        DialogScreen.Show(DialogScreen.DialogType.Error, "", news, static () => { }, null);
        connection.Lose(forGood: false);
        Frame(140, .1f);
        Assert.Contains(news, Dialog);
        Press("OK!");
        Assert.Contains("Connection to server lost!", Dialog);
        connection.Reconnect();
        Frame(2);
        Assert.Null(Dialog);
    }

    [Fact]
    public void A_line_that_is_given_up_ends_no_raid_and_is_asked_after_at_home()
    {
        const string problem = "You have logged in somewhere else.";
        StartRaid();
        ((FakeClient)SocialManager.Instance!.Client).Lose(new BackendException(401, problem));
        Frame(10);
        Assert.Contains(problem, Words());
        Assert.Equal((null, false), (Dialog, UIManager.Instance!.IsUIOpen()));

        GameManager.Instance!.ExtractLocalPlayer();
        Until(() => IsAtHome && Dialog != null, "The question");
        Assert.Contains(problem, Dialog);
        var before = SocialManager.Instance;
        Press("Try Again");
        Until(() => IsAtHome && SocialManager.Instance != before, "A new line");
    }

    /// <summary>The player has logged in somewhere else, and a question here says so. No event may close this question and begin a raid, since he isn't at this
    /// machine.</summary>
    [Theory]
    [InlineData("searches")]
    [InlineData("searches without a line")]
    [InlineData("sets out without opponents")]
    [InlineData("is ready")]
    [InlineData("follows his leader")]
    public void Who_has_logged_in_somewhere_else_begins_no_raid_here(string what)
    {
        const string problem = "You have logged in somewhere else.";
        StartAtHome();
        Backend.IsCrowded = true;
        var (social, lin) = (SocialManager.Instance!, Backend.Enter("Lin"));
        var connection = (FakeClient)social.Client;
        GameManager.Instance!.UnlockWorld("apo");
        var isGuest = what is "is ready" or "follows his leader";
        if (isGuest) Await(social.Squad.JoinSquad(OpenSquad(lin).Id));
        GameManager.Instance.PlayDataInfo.SoloPlay = what == "sets out without opponents";
        if (isGuest) Say(PartyMessage.OpcodeSetSelectedRaid, """{"raidID":"apo"}""");
        else social.Choice.SelectRaid("apo");
        Robot.Arm();
        Frame(8);
        social.Matchmaking.SetReadyStatus(true);
        Frame(8);
        if (what == "follows his leader") Say(PartyMessage.OpcodeSentMatchmakingSearch, """{"playID":"apo","region":"local"}""");
        Assert.Equal((true, what != "is ready"), (social.Matchmaking.IsReady, social.Matchmaking.CanStay));
        if (what == "searches without a line")
        {
            connection.Lose(forGood: false);
            Frame(60, .1f);
        }

        connection.Lose(new BackendException(401, problem));
        if (isGuest) Say(PartyMessage.OpcodeForceMatchmakingStart, $$"""{"MatchID":"{{social.Squad.LeaderId}}","playID":"apo"}""");
        if (what == "searches") FakeClient.Match("match", "apo", connection, lin);
        Frame(150, .1f);
        Assert.Equal((true, false, false), (IsAtHome, social.Matchmaking.IsInMatchOrFakeMatch, social.Matchmaking.IsReady));
        Assert.Contains(problem, Dialog);

        void Say(PartyMessage message, string text)
        {
            Await(lin.SendPartyData(social.Squad.Current!.Id, message, text));
            Frame(8);
        }
    }

    /// <summary>Two dialogs come together: the player can't get into his match, and he is asked to connect again. Neither may hide the other. Without the
    /// question, he would be at home with a dead connection.</summary>
    [Fact]
    public void Who_gets_into_no_raid_because_he_has_logged_in_somewhere_else_is_still_asked_to_try_again()
    {
        const string problem = "You have logged in somewhere else.";
        StartAtHome();
        var (social, lin) = (SocialManager.Instance!, Backend.Enter("Lin"));
        GameManager.Instance!.UnlockWorld("apo");
        social.Choice.SelectRaid("apo");
        Robot.Arm();
        Backend.IsCrowded = true;
        Frame(8);
        social.Matchmaking.SetReadyStatus(true);
        Frame(8);
        var silence = new TaskCompletionSource();
        Backend.Silence = silence.Task;
        Backend.Failures["FindRelay"] = new BackendUnreachableException("The connection to the server is lost.");
        FakeClient.Match("match", "apo", (FakeClient)social.Client, lin);
        ((FakeClient)social.Client).Lose(new BackendException(401, problem));
        Frame(8);
        silence.SetResult();
        Until(() => Dialog?.Contains("Room Join Failed") == true, "The failure");
        Faults();
        Press("OK!");
        Until(() => Dialog?.Contains(problem) == true, "The question");
    }

    /// <summary>When the connection is back, it belongs to another account. The player has to connect again: otherwise, he would be in his squad as another
    /// player, and never be ready.</summary>
    [Fact]
    public void Whoever_is_somebody_else_when_the_line_is_back_begins_anew()
    {
        StartAtHome();
        var connection = (FakeClient)SocialManager.Instance!.Client;
        connection.Lose(forGood: false);
        Await(connection.Login("another player's device"));
        connection.Reconnect();
        Frame(2);
        Assert.Contains("Connection to server lost!", Dialog);
    }

    private bool IsWithFriends => Backend.Players.Exists(static player => player == SocialManager.Instance?.Client && player.IsConnected);

    /// <summary>Moves the mouse, and returns whether the player is connected to the friend's server. The game goes back to this server only after the mouse was
    /// moved, since the player may be at another computer.</summary>
    private bool ReturnsToFriends()
    {
        Input.Mouse += Vector2.One;
        return IsWithFriends;
    }

    private void PlayWithoutServer()
    {
        Backend.Failures["Login"] = new BackendUnreachableException("No answer.");
        SocialManager.LeaveServer = () =>
        {
            SocialManager.Connect = new FakeBackend(MainThread.Post).Connect;
            return entered => SocialManager.Connect = () => entered;
        };
        Scenes.Load(GameScenes.Start);
        Until(() => Dialog != null, "The question");
        Faults();
        Press("Play without it");
        Until(() => IsAtHome, "The headquarters");
    }

    private void MoveTo(FakeBackend server)
    {
        var before = SocialManager.Instance;
        SocialManager.Connect = server.Connect;
        InitializationManager.Instance!.ReloadGame();
        Until(() => SocialManager.Instance is { IsInitialized: true } now && now != before, "The other server");
    }

    private void OpenLinkOfLin()
    {
        var account = Await(Backend.Enter("Lin").ReadAccount());
        QZAttribution.Attribution.AttributionService.HandOver($"draskel://FRIEND_INVITE?af_sub1={account.Id}.{account.InviteCode}");
    }

    private void StartAgain()
    {
        InitializationManager.Instance!.ReloadGame();
        while (SocialManager.Instance != null) Frame();
        Until(static () => IsAtHome, "The headquarters");
        Frame(60);
    }
}
