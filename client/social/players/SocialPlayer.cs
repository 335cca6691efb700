using Draskel.Online;
using static Draskel.Client.SocialManager;

namespace Draskel.Client;

/// <summary>One player among others: his account, friends, rating and squad, all over one connection to the backend.</summary>
public sealed class SocialPlayer
{
    private const double SecondsWithoutConnection = 10;

    private static readonly TimeSpan OpeningTime = TimeSpan.FromSeconds(30);

    private Task _lastEvent = Task.CompletedTask;

    public SocialPlayer(IBackendClient client, IPlayersGame game, SocialNotices notices)
    {
        (Client, Game, Notices) = (client, game, notices);
        Friends = new(this);
        Invitations = new(this);
        Rating = new(this);
        Squad = new(this);
        Choice = new(this);
        Matchmaking = new(this);
    }

    public IBackendClient Client { get; }
    public IBackendSocket Socket => Client.Socket;
    public IPlayersGame Game { get; }
    public SocialNotices Notices { get; }

    public FriendList Friends { get; }
    public Invitations Invitations { get; }
    public Rating Rating { get; }
    public Squad Squad { get; }
    public SquadRaidChoice Choice { get; }
    public Matchmaking Matchmaking { get; }

    /// <summary>The player's account. Before the login, it has neither an id nor a name.</summary>
    public Account Account { get; private set; } = new(new("", "", "", false));
    public string Id => Account.Id;
    public PlayerStatusCode Status { get; private set; }

    /// <summary>Called after the login. Returns when all that the player's screens show is known.</summary>
    public async Task Enter()
    {
        Socket.StatusPresence += change => InTurn(() => Friends.Follow(change), "Friends who come and go");
        Socket.Notification += notification => InTurn(() => Invitations.Receive(notification), "A notification");
        Squad.Listen();
        Matchmaking.Listen();
        Rating.Listen();

        // Both requests are sent at once, in this order: each answer takes a frame, and the player waits for all of them.
        var opening = Socket.Open(Client.Session!, appearOnline: true, OpeningTime, "en");
        var reading = Client.ReadAccount();
        await Task.WhenAll(opening, reading);
        Socket.Connected += () => InTurn(Friends.CatchUp, "What friends have done while the connection was lost");
        Account = await reading;
        if (string.IsNullOrEmpty(Account.DisplayName)) await NameNewcomer(Account.User.Username.ToUpperInvariant());
        Tracking.SetUserProperty("Player_ID", Id);
        await Task.WhenAll(TrySetStatus(PlayerStatusCode.Online), Friends.GetFriendList(), Friends.UpdateRequests(), Friends.UpdateAsked(),
            Squad.Enter(), Rating.Enter(), Friends.ReadMet());
        Squad.ShowLoadout();
        Invitations.BefriendInviter();
    }

    internal async Task ReadAccount() => Account = await Client.ReadAccount();

    public Task<IReadOnlyList<User>> GetUsers(params IReadOnlyList<string> ids) => Client.ReadUsers(ids);

    /// <summary>False: the server has refused. That is only logged, since the player hasn't asked for the change.</summary>
    public async Task<bool> TrySetStatus(PlayerStatusCode status)
    {
        Log.Info($"Setting status: {status}");
        try
        {
            await Socket.SetStatus($"{(int)status}");
        }
        catch (BackendException error)
        {
            Report("updating status", error);
            return false;
        }
        catch (BackendUnreachableException)
        {
            // The status counts all the same: the server gets it after reconnecting.
        }

        Squad.SetStatus(Id, status);
        Status = status;
        Notices.OnUserStatusChanged.Raise(Id, status);
        return true;
    }

    public async Task<bool> TrySetUsername(string username)
    {
        if (!IsValidUsername(username))
        {
            Tell("Username must be between 4 and 20 characters\nand only contain letters, numbers, underscores and spaces");
            return false;
        }
        return await TryForPlayer("updating username", () => SetUsername(username));
    }

    /// <summary>Gives a new player a name. He hasn't asked for it, so if the server refuses it, that is only logged. Then his own game shows the name until the
    /// next start, but other players don't see it.</summary>
    private async Task NameNewcomer(string name)
    {
        try
        {
            await SetUsername(name);
        }
        catch (BackendException error)
        {
            Report("updating username", error);
            Account = Account with { User = Account.User with { DisplayName = name } };
        }
    }

    private async Task SetUsername(string username)
    {
        await Client.ChangeNames(username.ToUpperInvariant(), username);
        await ReadAccount();
        Squad.GetSquadMember(Id)?.DisplayName = Account.DisplayName;
        Notices.OnAccountUpdated.Raise(Account);
        Tracking.SetUserProperty("Player_Name", Account.DisplayName);
    }

    /// <summary>Handles the server's messages in their order, each after the one before is done. For example, a squad member has to be recorded before he can
    /// be ready.</summary>
    public void InTurn(Func<Task> take, string what)
    {
        MainThread.Forget(_lastEvent = After(_lastEvent), what);

        async Task After(Task before)
        {
            await before.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
            try
            {
                await take();
            }
            catch (BackendUnreachableException) { }    // all of it is read again after reconnecting
        }
    }

    /// <summary>Waits until everything that the server has reported so far is handled. A handler that calls this itself would wait for ever.</summary>
    internal async Task AwaitNews() =>
        await _lastEvent.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);

    /// <summary>If the connection is lost, waits until it is back and the player's squad is known again. After ten seconds it returns all the same: the next
    /// message then fails.</summary>
    internal async Task AwaitConnection()
    {
        for (var end = Clock.SinceStart + SecondsWithoutConnection; !Socket.CanSpeak && Clock.SinceStart < end;) await MainThread.NextFrame();
        await AwaitNews();
    }

    /// <summary>False: the server has refused, and the player was shown why.</summary>
    internal async Task<bool> Try(string what, Func<Task> work)
    {
        try
        {
            await work();
            return true;
        }
        catch (BackendException error)
        {
            Tell(error.Message);
            Report(what, error);
            return false;
        }
    }

    /// <summary>As <c>Try</c>, for what the player has asked for himself: he is also shown that the server doesn't answer, and can try again.</summary>
    internal async Task<bool> TryForPlayer(string what, Func<Task> work)
    {
        try
        {
            return await Try(what, work);
        }
        catch (BackendUnreachableException error)
        {
            UIManager.Toast(error.Message);
            return false;
        }
    }

    /// <summary>Shows a problem in a dialog, or in a raid as a notification: a dialog would take the controls from the player.</summary>
    internal void Tell(string problem, string title = "", DialogScreen.DialogType type = DialogScreen.DialogType.Error)
    {
        if (Game.IsAtHome) DialogScreen.Show(type, title, problem, static () => { }, null);
        else UIManager.Notify(null, title == "" ? "Friends and squad" : title, problem, null);
    }

    internal static void Report(string what, BackendException error) =>
        LogTolvanhex.Social.LogError($"Error {what}: {error.Message}\n(Code:{error.StatusCode})");
}
