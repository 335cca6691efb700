using System.Data.Common;

namespace Draskel.Backend;

// The player's friends, and the players who see whether he is online.
public sealed partial class Player
{
    /// <summary>The players whose presence the client wants to know. Those who are offline are among them, since clients ask only once.</summary>
    private readonly HashSet<string> _followed = [];

    private readonly TokenBucket _renames = new(20, TimeSpan.FromMinutes(1));

    /// <summary>Limits how often the player answers friend requests and ends friendships. He can do so for all players on his lists at once.</summary>
    private readonly TokenBucket _answers = new(FriendLimits.MostFriends + FriendLimits.MostRequests, TimeSpan.FromMinutes(1));

    /// <summary>Limits friend requests, since each may show a banner on the other player's screen.</summary>
    private readonly TokenBucket _requests = new(10, TimeSpan.FromMinutes(1));

    /// <summary>Limits how often other players are notified that this one is online, or has a new name or status, since they may see a banner each time.
    /// Further notices wait, and then only the newest is sent.</summary>
    private readonly TokenBucket _announcements = new(10, TimeSpan.FromMinutes(1));

    private static readonly TimeSpan NewsPause = TimeSpan.FromSeconds(6);

    private IGrainTimer? _announcement;

    /// <summary>Limits notifications from all strangers together, so that their banners don't delay friends' invitations. Beyond this limit, the player's lists
    /// change without a banner.</summary>
    private readonly TokenBucket _strangers = new(10, TimeSpan.FromMinutes(1));

    /// <summary>Limits the notices without a banner that the player's lists have changed, since each makes his game read both lists again.</summary>
    private readonly TokenBucket _changes = new(1, NewsPause);

    private IGrainTimer? _change;

    public Task TellOf(string userId, byte[] news) => _followed.Contains(userId) ? Tell(news) : Task.CompletedTask;

    public Task TellOfStranger(string userId, NotificationCode code)
    {
        if (!_isOpen) return Task.CompletedTask;
        var allowance = code == NotificationCode.FriendshipsChanged ? _changes : _strangers;
        if (allowance.TryTake(1, clock.SinceStart())) return Tell(BackendProtocol.Event(new Notification(code, userId, "")));
        _change ??= this.RegisterGrainTimer(_ =>
        {
            _change?.Dispose();
            _change = null;
            return Tell(BackendProtocol.Event(new Notification(NotificationCode.FriendshipsChanged, userId, "")));
        }, new() { DueTime = NewsPause, Period = Timeout.InfiniteTimeSpan });
        return Task.CompletedTask;
    }

    internal async Task<Account> Run(ReadAccount request)
    {
        var user = (await accounts.Read([Id]))[0];
        return new(user with { Online = true }, await accounts.ReadInviteCode(Id));
    }

    internal async Task Run(ChangeNames request)
    {
        if (!_renames.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        await accounts.Rename(Id, request.Username, request.DisplayName);
        _username = request.Username;

        // While the player has no status yet, only his squad gets the new name. Otherwise, his friends would be notified again that he has just come online.
        await (_status == "" ? UpdateSquad() : Announce());
    }

    internal async Task<User[]> Run(ReadUsers request)
    {
        var known = await KnownPlayers();
        return await WithPresence(await accounts.Read(AtMost(100, request.Ids)), known.Contains);
    }

    internal async Task<FriendEntry[]> Run(ListFriends request)
    {
        if (request.State is < 0 or > 2 || request.Limit < 0) throw Refused.Malformed;
        var ids = await friendships.List(Id, request.State, Math.Min(request.Limit, 100), Ids.IsOne(request.Cursor) ? request.Cursor! : "");
        var users = await WithPresence(await accounts.Read(ids), _ => request.State == 0);
        return [.. users.Select(user => new FriendEntry(user, request.State))];
    }

    internal async Task Run(AddFriends request)
    {
        await AnswerEach(request.Ids, friendships.Accept);
        foreach (var name in AtMost(30, request.Usernames))
        {
            if (!_requests.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
            var id = await accounts.Find(name);
            await TellOutcome(id, await friendships.Ask(Id, id));
        }
    }

    internal Task Run(DeleteFriends request) => AnswerEach(request.Ids, friendships.End);

    internal Task Run(SetStatus request)
    {
        // An empty status is refused: other players would be notified that this player has just come online.
        if (request.Status.Length is 0 or > 100) throw Refused.Malformed;
        _status = request.Status;
        return Announce();
    }

    internal async Task<Presence[]> Run(Follow request)
    {
        var known = await KnownPlayers();
        var ids = AtMost(100, request.UserIds).Where(known.Contains).Distinct().ToArray();
        _followed.UnionWith(ids);
        return [.. (await Look(ids)).Select(member => member.ToPresence())];
    }

    /// <summary>Sends the player's name and status to his squad, and to those of his friends who follow him.</summary>
    private Task Announce()
    {
        if (_announcement != null) return UpdateSquad();
        if (_announcements.TryTake(1, clock.SinceStart())) return Task.WhenAll(UpdateSquad(), TellPresence());
        AnnounceLater();
        return UpdateSquad();
    }

    private void AnnounceLater() => _announcement ??= this.RegisterGrainTimer(_ =>
    {
        _announcement?.Dispose();
        _announcement = null;
        return TellPresence();
    }, new() { DueTime = NewsPause, Period = Timeout.InfiniteTimeSpan });

    /// <summary>Notifies others that the player is online, or has gone.</summary>
    private async Task TellPresence()
    {
        if (!_isVisible && !_isKnownHere) return;
        _isKnownHere = true;
        Presence[] self = [Self.ToPresence()];
        try
        {
            await TellFollowers(_isVisible ? new(null, self, null) : new(null, null, self));
            _isKnownHere = _isVisible;
        }
        catch (DbException)
        {
            // The database can't say now who his friends are, so they are notified later. Otherwise, he could stay online forever on their lists.
            AnnounceLater();
        }
    }

    private async Task AnswerEach(string[] ids, Func<string, string, Task<Friendships.FriendRequestOutcome>> answer)
    {
        foreach (var id in AtMost(30, ids).Distinct())
        {
            if (!_answers.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
            await TellOutcome(id, await answer(Id, id));
        }
    }

    /// <summary>Notifies the other player of what has become of a request. For a former friend, this player now looks offline.</summary>
    private Task TellOutcome(string other, Friendships.FriendRequestOutcome outcome) => outcome switch
    {
        Friendships.FriendRequestOutcome.Asked => Disturb(other, NotificationCode.FriendRequest),
        Friendships.FriendRequestOutcome.AskedQuietly or Friendships.FriendRequestOutcome.LinkedQuietly or Friendships.FriendRequestOutcome.Withdrawn =>
            Disturb(other, NotificationCode.FriendshipsChanged),
        Friendships.FriendRequestOutcome.Befriended => Notify(other, NotificationCode.RequestAccepted),
        Friendships.FriendRequestOutcome.Linked => Disturb(other, NotificationCode.RequestAccepted),
        Friendships.FriendRequestOutcome.Parted => TellFollowers(new(null, null, [Self.ToPresence()]), [other]),
        _ => Task.CompletedTask,
    };

    private Task Notify(string other, NotificationCode code) =>
        Broadcast.To([other], id => grains.GetGrain<IPlayer>(id).Tell(BackendProtocol.Event(new Notification(code, Id, ""))));

    private Task Disturb(string other, NotificationCode code) =>
        Broadcast.To([other], id => grains.GetGrain<IPlayer>(id).TellOfStranger(Id, code));

    /// <summary>The player himself, his friends and his squad.</summary>
    private async Task<HashSet<string>> KnownPlayers()
    {
        var friends = await friendships.Of(Id);
        var squad = _squad?.Members.Select(member => member.UserId) ?? [];
        return [Id, .. friends, .. squad];
    }

    /// <summary>Sends <c>change</c> to followers among the player's friends and squad. Followers who aren't among them any more get nothing.</summary>
    private async Task TellFollowers(PresenceChange change) => await TellFollowers(change, (await KnownPlayers()).Where(id => id != Id));

    private Task TellFollowers(PresenceChange change, IEnumerable<string> among)
    {
        var news = BackendProtocol.Event(change);
        return Broadcast.To(among, id => grains.GetGrain<IPlayer>(id).TellOf(Id, news));
    }

    private async Task<User[]> WithPresence(User[] users, Func<string, bool> isShown)
    {
        var online = (await Look(users.Select(user => user.Id).Where(isShown))).Select(member => member.UserId).ToHashSet();
        return [.. users.Select(user => user with { Online = online.Contains(user.Id) })];
    }

    /// <summary>The players among <c>ids</c> who are online and show it. This player himself always counts. He isn't asked through his grain, which may be in
    /// the middle of a request.</summary>
    private async Task<List<Member>> Look(IEnumerable<string> ids)
    {
        var found = new List<Member>();
        await Broadcast.To(ids, async id =>
        {
            var member = id == Id ? Self : await grains.GetGrain<IPlayer>(id).Look();
            if (member != null) found.Add(member);
        });
        return found;
    }

    private static string[] AtMost(int count, string[] texts) =>
        texts.Length <= count && !texts.Contains(null!) ? texts : throw Refused.Malformed;
}
