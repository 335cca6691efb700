/*
 * Plays one player's account, friends, score and squad in memory, by reading and changing the
 * private fields of the other clients in the shared `FakeBackend.Players`. `Login` comes first,
 * since it puts the player into that list, where `Find` looks him up; `Open` then marks him as
 * connected and lets him speak. Requests other than `Close` do their work inside `Answer`, which
 * can delay them or make them fail. Events, whoever they are for, go through the receiver's `Hear`
 * to the posting function. Squad mates hold the same list object, and its first member is the
 * leader.
 */
using System.Runtime.CompilerServices;
using System.Text;
using System.Text.Json;

namespace Draskel.Online;

/// <summary>One player of a <c>FakeBackend</c>.</summary>
public sealed class FakeClient : IBackendClient, IBackendSocket
{
    private readonly FakeBackend _backend;
    private readonly Action<Action> _post;

    /// <summary>The states of <c>FriendEntry</c>, by the other player's id.</summary>
    private Dictionary<string, int> _friends = [];
    /// <summary>
    /// Ids whose presence this player hears. `TellFollowers` looks here, on the listener's side.
    /// `Replace` doesn't take the set over, so a new client of the same player has to call `Follow`
    /// again.
    /// </summary>
    private readonly HashSet<string> _followed = [];

    /// <summary>The ids of all changes of the score that were added. A change that is sent twice counts once.</summary>
    private HashSet<string> _counted = [];
    /// <summary>
    /// The same object in all members, because `JoinParty` takes over the reference and adds to it.
    /// The order is that of joining, and index 0 leads. Empty without a squad.
    /// </summary>
    private List<FakeClient> _squad = [];
    private string _partyId = "", _status = "", _secret = "";
    private bool _hasSearched;
    /// <summary>
    /// Goes up when this player ends a friendship, which changes his `InviteCode`, for example from
    /// "code_0_of_user-1" to "code_1_of_user-1". An older code then only makes a friend request.
    /// </summary>
    private int _partings;
    private User _user = new("", "", "", false);

    internal FakeClient(FakeBackend backend, Action<Action> post) => (_backend, _post) = (backend, post);

    public event Action? Connected;
    public event Action? Reconnecting;
    public event Action? Closed;
    public event Action<Exception>? Error;
    public event Action<PresenceChange>? StatusPresence;
    public event Action<Notification>? Notification;
    public event Action<Party>? Party;
    public event Action<PresenceChange>? PartyPresence;
    public event Action<PartyLeader>? PartyLeader;
    public event Action<PartyData>? PartyData;
    public event Action<Matched>? Matched;

    public IBackendSocket Socket => this;
    public bool IsConnected { get; private set; }
    public bool CanSpeak { get; private set; }
    public bool IsPatient { get; set; }
    public Session? Session { get; private set; }
    public string Server => _backend.Name;

    /// <summary>The player's score on the only leaderboard.</summary>
    public long Score { get; set; }

    /// <summary>All procedures that were called, as "name json".</summary>
    public List<string> Calls { get; } = [];

    private string InviteCode => $"code_{_partings}_of_{_user.Id}";

    /// <summary>This player as others see him.</summary>
    private User Seen => _user with { Online = IsConnected };

    private Presence Self => new(_user.Id, _user.Username, _status);

    public Task<Session> Login(string secret, bool isAutomatic = false) => Answer(() =>
    {
        var old = _backend.Players.Find(player => player._secret == secret);
        if (old == this) return Session!;
        if (isAutomatic && old is { IsConnected: true }) throw new BackendException(Refusal.Elsewhere.Code, Refusal.Elsewhere.Message);
        // Counted before `Replace` removes the old client. With two players in the list, a new one
        // becomes "user-3" with the name "PLAYER000003".
        var number = _backend.Players.Count + 1;
        _secret = secret;
        _user = new($"user-{number}", $"PLAYER{number:D6}", "", true);
        // Has to run before the session is made: it puts the old account into `_user`, and the
        // session must carry that account's id rather than the new number.
        if (old != null) Replace(old);
        _backend.Players.Add(this);
        return Session = new($"token of {_user.Id}", _user.Id);
    });

    public Task<Account> ReadAccount() => Answer(() => new Account(_user, InviteCode));

    public Task ChangeNames(string username, string displayName) => Answer(() =>
    {
        _user = _user with { Username = username, DisplayName = displayName };
        // A player without a status isn't announced. `FakeBackend.Enter` changes the names before
        // it opens the connection, so that change raises no event.
        if (_status != "") TellFollowers(new(null, [Self], null));
        return true;
    });

    /// <summary>
    /// Unknown ids become null in `Find`, and `OfType` drops them: "user-2", "nobody", "user-2"
    /// gives one user.
    /// </summary>
    public Task<IReadOnlyList<User>> ReadUsers(params IReadOnlyList<string> ids) =>
        Answer<IReadOnlyList<User>>(() => [.. ids.Distinct().Select(Find).OfType<FakeClient>().Select(player => player.Seen)]);

    public Task<IReadOnlyList<FriendEntry>> ListFriends(int state, int limit, string? cursor = null) => Answer<IReadOnlyList<FriendEntry>>(() =>
        [.. _friends.Where(friend => friend.Value == state).Select(friend => new FriendEntry(Find(friend.Key)!.Seen, state)).Take(limit)]);

    public Task AddFriends(IReadOnlyList<string> ids, IReadOnlyList<string> usernames) => Answer(() =>
    {
        // The ids are handled one by one, so an unknown id stops the request after the players
        // before it have become friends.
        foreach (var id in ids) Befriend(Find(id) ?? throw new BackendException(404, "Player not found."));
        foreach (var name in usernames)
        {
            var other = _backend.Players.Find(player => player._user.Username == name) ?? throw new BackendException(404, "Player not found.");
            AskFor(other);
        }
        return true;
    });

    public Task DeleteFriends(params IReadOnlyList<string> ids) => Answer(() =>
    {
        foreach (var id in ids)
        {
            // `state` is also 0 if there was no entry, so the result of `Remove` is needed to tell
            // a friend from a stranger.
            var wereFriends = _friends.Remove(id, out var state) && state == 0;
            if (wereFriends) _partings++;
            if (Find(id) is not { } other) continue;
            // State 1 means that this player had asked and the other hadn't answered. The other
            // one hears that the request is gone.
            if (state == 1) other.Hear(() => other.Notification?.Invoke(new(NotificationCode.FriendshipsChanged, _user.Id, "")));
            other._friends.Remove(_user.Id);
            // To the former friend it looks as if this player went offline, though his connection
            // stays as it is.
            if (wereFriends) other.Hear(() => other.StatusPresence?.Invoke(new(null, null, [Self])));
        }
        return true;
    });

    /// <summary>
    /// A score of 0 counts as no rank, and gives the same empty list as an unknown player.
    /// </summary>
    public Task<IReadOnlyList<Rank>> ReadRank(string board, string owner) =>
        Answer<IReadOnlyList<Rank>>(() => Find(owner) is { Score: not 0 } player ? [new(owner, player.Score.ToString())] : []);

    public Task<string> Call(Procedure procedure, string json) => Answer(() =>
    {
        Calls.Add($"{procedure} {json}");
        var body = JsonDocument.Parse(json).RootElement;
        // `Add` returns false for an id that is already known, so a repeated change leaves the
        // score alone. A body without "change" counts each time.
        var isNew = !body.TryGetProperty("change", out var change) || _counted.Add(change.GetString()!);
        // The score stops at 0: 10 points and a change of -25 give 0, not -15.
        if (procedure == Procedure.AddScoreToLeaderboard && isNew) Score = Math.Max(0, Score + body.GetProperty("score").GetInt64());
        if (procedure == Procedure.RpcForceFriendship && Find(body.GetProperty("invitedID").GetString()!) is { } friend)
        {
            if (body.GetProperty("code").GetString() != friend.InviteCode) AskFor(friend);
            else
            {
                // `Befriend` notifies only the other side, so it is called from both sides to let
                // both players hear of the friendship.
                Befriend(friend);
                friend.Befriend(this);
            }
        }
        var isInvitation = procedure is Procedure.RpcInvitePlayerToPlay or Procedure.RpcInvitePlayerToParty;
        if (isInvitation && Find(body.GetProperty("playerId").GetString()!) is { } guest) Invite(guest, body);
        return "{}";
    });

    public Task<IReadOnlyList<Region>> ListRegions() => Answer<IReadOnlyList<Region>>(() => [_backend.Relay]);

    public Task<RelayAccess> FindRelay(string room, string region, Guid key, string mode = "", bool isAlone = false) =>
        Answer(() => new RelayAccess(_backend.Relay, ""));

    public Task Logout() => Answer(() => Session = null);

    public Task Open(Session session, bool appearOnline, TimeSpan timeout, string language) => Answer(() =>
    {
        IsConnected = true;
        CanSpeak = true;
        _status = "";
        Hear(() => Connected?.Invoke());
        TellFollowers(new(null, [Self], null));
        return true;
    });

    public Task SetStatus(string status) => Answer(() =>
    {
        _status = status;
        TellFollowers(new(null, [Self], null));
        return true;
    });

    public Task<IReadOnlyList<Presence>> Follow(params IReadOnlyList<string> userIds) => Answer<IReadOnlyList<Presence>>(() =>
    {
        // Ids of players who are offline or unknown are kept too. They are missing from the
        // answer, but their presence is heard once they connect.
        _followed.UnionWith(userIds);
        return [.. userIds.Select(Find).OfType<FakeClient>().Where(player => player.IsConnected).Select(player => player.Self)];
    });

    public Task<Party> CreateParty(bool open, int maxSize) => Answer(() =>
    {
        LeaveSquad();
        _partyId = Guid.NewGuid().ToString("n");
        _squad = [this];
        return Squad();
    });

    public Task JoinParty(string partyId, bool again = false) => Answer(() =>
    {
        // Checked first, since a player who returns to a full squad is one of its two members and
        // must not be refused.
        if (partyId == _partyId) return ComeBack();
        var squad = _backend.Players.Find(player => player._partyId == partyId)?._squad;
        // With `again`, a squad that nobody knows any more, as after `FakeBackend.Restart`, is
        // made anew under its old id, with this player as its leader.
        if (squad == null && !again) throw new BackendException(404, "This squad no longer exists.");
        if (squad is { Count: 2 }) throw new BackendException(409, "Squad is full!");
        // Only after the checks above, so that a refused player keeps his old squad.
        LeaveSquad();
        _partyId = partyId;
        _squad = squad ?? [];
        // Sent before he is added, so only the others hear of his arrival. He gets the whole squad
        // through `Party` instead.
        TellSquad(new(partyId, [Self], null));
        _squad.Add(this);
        var joined = Squad();
        Hear(() => Party?.Invoke(joined));
        return true;
    });

    public Task LeaveParty(string partyId) => Answer(() =>
    {
        LeaveSquad();
        return true;
    });

    public Task SendPartyData(string partyId, PartyMessage opCode, string text) => Answer(() =>
    {
        if (!CanSpeak) throw BackendClient.Broken;
        if (partyId != _partyId) throw new BackendException(404, "This squad no longer exists.");
        // A refusal is thrown before anything is sent, so no member hears a message that breaks
        // the rules.
        if (PartyRules.Check(opCode, text, _squad[0] == this, _hasSearched, PartyRules.UserIn(text) == _user.Id) is { } refusal)
            throw new BackendException(refusal.Code, refusal.Message);
        var data = new PartyData(partyId, Self, opCode, Encoding.UTF8.GetBytes(text));
        foreach (var member in _squad.Where(member => member != this)) member.Hear(() => member.PartyData?.Invoke(data));
        return true;
    });

    public Task<PartyTicket> Search(string partyId, string query, int minCount, int maxCount, IReadOnlyDictionary<string, string> properties) =>
        Answer(() =>
        {
            if (!CanSpeak) throw BackendClient.Broken;
            if (minCount < 2 || maxCount < minCount) throw new BackendException(Refusal.Malformed.Code, Refusal.Malformed.Message);
            // Stays set until `ForgetSquad`, and `SendPartyData` passes it to the rules. The
            // search itself never raises `Matched`; that takes a call of `Match`.
            _hasSearched = true;
            return new PartyTicket(partyId, "ticket", _backend.IsCrowded);
        });

    public Task CancelSearch(PartyTicket ticket) => Answer(() => true);

    public Task<Match> JoinMatch(Matched matched) => Answer(() => new Match(matched.MatchId, matched.Users));

    public Task Close()
    {
        // Doesn't go through `Answer`, so neither `Silence` nor `Failures` affects it, and
        // `Closed` isn't raised.
        Dispose();
        return Task.CompletedTask;
    }

    /// <summary>Raises <c>Matched</c> for these players, as if a search had found them as opponents.</summary>
    public static void Match(string matchId, string raid, params FakeClient[] players)
    {
        foreach (var player in players)
            player.Hear(() => player.Matched?.Invoke(new(matchId, "ticket", "token", raid, [.. players.Select(other => other.Self)])));
    }

    /// <summary>The connection breaks: for good, or until <c>Reconnect</c>.</summary>
    public void Lose(Exception? error = null, bool forGood = true)
    {
        // Set at once, while the event waits for the posting function. The squad and the followers
        // hear nothing, and the player stays in his squad, which lets `JoinParty` bring him back
        // through `ComeBack`.
        IsConnected = CanSpeak = false;
        Hear(() =>
        {
            if (!forGood) Reconnecting?.Invoke();
            else if (error != null) Error?.Invoke(error);
            else Closed?.Invoke();
        });
    }

    public void Reconnect()
    {
        IsConnected = true;
        Hear(() =>
        {
            // Until this runs, `SendPartyData` and `Search` still fail. It copies `IsConnected`
            // because `Lose` may have been called since the event was posted.
            CanSpeak = IsConnected;
            Connected?.Invoke();
        });
    }

    public void Dispose()
    {
        // Makes a second call harmless. After `Lose` it also returns here, and the player remains
        // in his squad's list.
        if (!IsConnected) return;
        IsConnected = CanSpeak = false;
        TellFollowers(new(null, null, [Self]));
        LeaveSquad(isLost: true);
    }

    internal void ForgetSquad()
    {
        _partyId = "";
        // A new list rather than `Clear`, which would empty the squad for the mates who hold the
        // same list.
        _squad = [];
        _hasSearched = false;
    }

    private FakeClient? Find(string id) => _backend.Players.Find(player => player._user.Id == id);

    /// <summary>
    /// `name` is the calling method, such as "JoinParty", and is the key in `Failures`. A planned
    /// failure comes before the work, so nothing has changed by then. If `Silence` is already
    /// complete, the work is done before the caller gets the task; `FakeBackend.Enter` relies on
    /// this when it reads `Session` without awaiting the login.
    /// </summary>
    private async Task<T> Answer<T>(Func<T> work, [CallerMemberName] string name = "")
    {
        await _backend.Silence;
        return _backend.Failures.TryGetValue(name, out var failure) ? throw failure : work();
    }

    private void Hear(Action news) => _post(news);

    /// <summary>Takes over the account of the same player's old client, after he has logged in again.</summary>
    private void Replace(FakeClient old)
    {
        old.Dispose();
        _backend.Players.Remove(old);
        _user = old._user;
        _friends = old._friends;
        Score = old.Score;
        // Kept so that a change sent again after the new login still counts once.
        _counted = old._counted;
    }

    private void AskFor(FakeClient other)
    {
        // State 2 means that the other one has already asked, so two crossing requests make a
        // friendship. A asks B: A holds 1 for B, and B holds 2 for A. If B then asks A, both hold
        // 0. If `TryAdd` finds an entry, they are friends or the request is pending, and nobody is
        // notified again.
        if (_friends.GetValueOrDefault(other._user.Id) == 2) Befriend(other);
        else if (_friends.TryAdd(other._user.Id, 1)) other.HearRequest(this);
    }

    private void HearRequest(FakeClient other)
    {
        _friends[other._user.Id] = 2;
        Hear(() => Notification?.Invoke(new(NotificationCode.FriendRequest, other._user.Id, "")));
    }

    private void Befriend(FakeClient other)
    {
        _friends[other._user.Id] = 0;
        other._friends[_user.Id] = 0;
        other.Hear(() => other.Notification?.Invoke(new(NotificationCode.RequestAccepted, _user.Id, "")));
    }

    private void Invite(FakeClient guest, JsonElement body)
    {
        var content = new Dictionary<string, string>
        {
            ["version"] = body.GetProperty("version").GetString()!,
            ["partyId"] = body.GetProperty("partyId").GetString()!,
            ["username"] = _user.DisplayName,
            ["playID"] = body.TryGetProperty("playID", out var play) ? play.GetString()! : "",
        };
        guest.Hear(() => guest.Notification?.Invoke(new(NotificationCode.PlayInvitation, _user.Id, JsonSerializer.Serialize(content))));
    }

    private void TellFollowers(PresenceChange change)
    {
        foreach (var follower in _backend.Players.Where(player => player != this && player.IsConnected && player._followed.Contains(_user.Id)))
            follower.Hear(() => follower.StatusPresence?.Invoke(change));
    }

    /// <summary>Handles a player who joins the squad that he is still in: his connection was back before the server noticed that it had broken.</summary>
    private bool ComeBack()
    {
        foreach (var other in _squad.Where(other => other != this))
        {
            // The null status marks a lost connection, as in `LeaveSquad`. The mates hear him go
            // and come, but the list isn't touched, so the leader stays the same.
            other.Hear(() => other.PartyPresence?.Invoke(new(_partyId, null, [Self with { Status = null }])));
            other.Hear(() => other.PartyPresence?.Invoke(new(_partyId, [Self], null)));
        }
        var squad = Squad();
        Hear(() => Party?.Invoke(squad));
        return true;
    }

    /// <summary>
    /// Needs at least one member, since it reads the leader at index 0. The members are copied, so
    /// an event posted now shows the squad as it is now.
    /// </summary>
    private Party Squad() => new(_partyId, true, 2, Self, _squad[0].Self, [.. _squad.Select(member => member.Self)]);

    private void TellSquad(PresenceChange change)
    {
        foreach (var member in _squad) member.Hear(() => member.PartyPresence?.Invoke(change));
    }

    private void LeaveSquad(bool isLost = false)
    {
        var left = _squad;
        // Has to be read before the removal, after which the next member is first. Without a squad
        // it is false, and nobody is told anything.
        var wasLeader = _squad.FirstOrDefault() == this;
        left.Remove(this);
        TellSquad(new(_partyId, null, [isLost ? Self with { Status = null } : Self]));
        if (wasLeader && left is [var next, ..]) next.Hear(() => next.PartyLeader?.Invoke(new(next._partyId, next.Self)));
        // Comes last, because the event above needs `_partyId` and `TellSquad` needs `_squad`.
        ForgetSquad();
    }
}
