using Orleans.Placement;

namespace Draskel.Backend;

/// <summary>A squad. It lives in the memory of one host, usually its founder's, and is forgotten soon after its last member has left.</summary>
[PreferLocalPlacement, CollectionAgeLimit(Days = 7)]
public sealed class PartyGrain(
    IGrainFactory grains, Friendships friendships, LastSquads squads, ConnectedPlayers connectedPlayers, TimeProvider clock) : Grain, IParty
{
    /// <summary>How long the game of a guest who was sent away has to leave by itself. Then it is notified that he is out.</summary>
    private static readonly TimeSpan TimeToGo = TimeSpan.FromSeconds(10);

    /// <summary>How long an empty squad is kept: its members may still come back.</summary>
    private static readonly TimeSpan Remembered = TimeSpan.FromMinutes(5);

    /// <summary>How long a player who has lost his connection can come back, even without a friend in the squad. If he was the leader, the new leader can't
    /// send him away during that time.</summary>
    private static readonly TimeSpan TimeToComeBack = TimeSpan.FromMinutes(5);

    /// <summary>How often the squad checks that its members are connected: a player whose host has died can't say that he has gone.</summary>
    private static readonly TimeSpan CheckPause = TimeSpan.FromSeconds(30);

    /// <summary>In <c>_welcome</c>: the player may join, but hasn't joined yet.</summary>
    private const long NotYet = long.MaxValue;

    private readonly List<Member> _members = [];
    private int _maxSize = Pass.SquadSize;

    /// <summary>The number of the squad's newest state. It also keeps rising when the squad moves to another host, where its remaining members restore
    /// it.</summary>
    private long _version;

    private (string Id, string Matchmaker)? _ticket;

    /// <summary>The member who started the last search. He may say that he has stopped it, even if another member leads by now.</summary>
    private string _seeker = "";

    /// <summary>The players who may join the squad or come back to it: its founder and the invited players. A player who leaves, or is sent away, needs a new
    /// invitation. The squad's id alone lets nobody in, since it can be passed on.
    /// <para>The value is the squad's <c>_version</c> when the player joined, which is kept while his connection is lost, or <c>NotYet</c>.</para></summary>
    private readonly Dictionary<string, long> _welcome = [];

    /// <summary>When a leader last lost his connection, or the squad was last read from the database because its memory was gone.</summary>
    private TimeSpan? _leaderLost;

    /// <summary>The players whose connection was lost and who aren't back yet, and when that was.</summary>
    private readonly Dictionary<string, TimeSpan> _lost = [];

    private IGrainTimer? _expiry;

    private string Id => this.GetPrimaryKeyString();
    private Squad Squad => new(Id, _maxSize, _version, [.. _members]);

    public override Task OnActivateAsync(CancellationToken cancelled)
    {
        if (!connectedPlayers.IsEverybody) this.RegisterGrainTimer(RemoveDisconnected, CheckPause, CheckPause);
        return Task.CompletedTask;
    }

    public Task<Squad> Found(Member founder, int maxSize)
    {
        _maxSize = maxSize;
        _welcome.Add(founder.UserId, NotYet);
        return Join(founder, again: true, isRepeated: false);
    }

    public async Task<Squad> Restore(Member member, Squad last)
    {
        if (_welcome.Count == 0) await Remember();
        foreach (var mate in last.Members) _welcome.TryAdd(mate.UserId, NotYet);
        // Versions come from the host's clock, and this host's clock may be behind that of the last host.
        _version = Math.Max(_version, last.Version);
        return await Join(member, again: true, isRepeated: false);
    }

    public async Task<Squad> Join(Member member, bool again, bool isRepeated)
    {
        if (_members.Count == 0 && !again)
        {
            ForgetIfEmpty();
            throw Refused.UnknownSquad;
        }

        var others = _members.Where(other => other.UserId != member.UserId).ToArray();
        if (others.Length >= _maxSize) throw new Refused(409, "Squad is full!");
        if (!await IsWelcome(member.UserId, others))
        {
            if (_members.Count == 0) ForgetSoon();
            throw new Refused(403, "You can only join this squad when you are invited.");
        }

        var isBack = others.Length < _members.Count;
        // Joining once more changes nothing: otherwise, a guest could end each search of his leader with it.
        if (isBack && isRepeated) return Squad;
        if (isBack)
        {
            // The member has connected again. His game may have restarted, and then no longer knows what it has sent to the others. So the others are told that
            // he has gone and come again.
            Change(() => _members[_members.FindIndex(old => old.UserId == member.UserId)] = member);
            await Tell(others, new PresenceChange(Id, null, [member.ToLost()]));
        }
        else Change(() => _members.Add(member));

        _lost.Remove(member.UserId);
        if (_welcome[member.UserId] == NotYet) _welcome[member.UserId] = _version;
        if (IsShared && !isBack) await Keep(member);
        await Tell(others, new PresenceChange(Id, [member.ToPresence()], null));
        await WithdrawTicket();
        return Squad;
    }

    public async Task Leave(string userId, Parting how)
    {
        if (_members.Find(member => member.UserId == userId) is not { } gone) return;
        if (how == Parting.Left) await Part(userId);
        if (how == Parting.Lost) _lost[userId] = clock.SinceStart();
        var wasLeader = gone == _members[0];
        if (wasLeader && how == Parting.Lost) _leaderLost = clock.SinceStart();
        Change(() => _members.Remove(gone));
        await Tell(_members, new PresenceChange(Id, null, [how == Parting.Left ? gone.ToPresence() : gone.ToLost()]));
        // The next leader is the member who has been there longest.
        if (wasLeader && _members is [var next, ..]) await Tell(_members, new PartyLeader(Id, next.ToPresence()));
        await WithdrawTicket();
        if (_members.Count == 0) ForgetSoon();
    }

    public async Task<bool> LeaveFor(Squad other, string userId)
    {
        // When two players join each other at the same moment, each one's old squad is asked to let him go. The squad with the lower id keeps its player, so
        // that the two meet there.
        var isMeetingPlace = string.CompareOrdinal(Id, other.Id) < 0;
        if (isMeetingPlace && _members.Exists(member => member.UserId != userId && other.Has(member.UserId))) return false;
        await Leave(userId, Parting.Left);
        return true;
    }

    public Task<Squad?> Read()
    {
        ForgetIfEmpty();
        return Task.FromResult(_members.Count > 0 ? Squad : null);
    }

    public Task Update(Member member)
    {
        var i = _members.FindIndex(old => old.UserId == member.UserId);
        if (i >= 0) Change(() => _members[i] = member);
        return Task.CompletedTask;
    }

    public async Task Say(Member sender, PartyMessage opCode, string text, string? about)
    {
        if (!_members.Exists(member => member.UserId == sender.UserId)) throw Refused.UnknownSquad;
        var (isLeader, isSeeker, isAboutSender) = (Squad.IsLedBy(sender.UserId), _seeker == sender.UserId, about == sender.UserId);
        if (PartyRules.Check(opCode, text, isLeader, isSeeker, isAboutSender) is { } refusal) throw Refused.Of(refusal);
        var sendsAway = opCode == PartyMessage.OpcodeForceLeave;
        if (sendsAway && BelongsSince(about) < BelongsSince(sender.UserId) && clock.SinceStart() - _leaderLost < TimeToComeBack)
            throw new Refused(403, "This player led the squad until the connection broke.\nYou can leave it, or try again in a few minutes.");
        Member[] others = [.. _members.Where(member => member.UserId != sender.UserId)];
        var guest = sendsAway ? Array.Find(others, member => member.UserId == about) : null;

        // The leader has sent this guest away. He is out before he is notified: no search includes him any more, and no room lets him in.
        if (guest != null) Change(() => _members.Remove(guest));
        await Tell(others, new PartyData(Id, sender.ToPresence(), opCode, System.Text.Encoding.UTF8.GetBytes(text)));
        // A player who was sent away can't come back without an invitation. This also holds if his connection was lost just before.
        if (sendsAway && !isAboutSender) await Part(about ?? "");
        if (guest == null) return;
        await Tell(_members, new PresenceChange(Id, null, [guest.ToPresence()]));
        await WithdrawTicket();
        this.RegisterGrainTimer(_ => TellThatHeIsOut(guest), new() { DueTime = TimeToGo, Period = Timeout.InfiniteTimeSpan });
    }

    public async Task Invite(string userId)
    {
        // An empty squad invites nobody. If its host has died, it is empty until a remaining member restores it.
        if (_members.Count > 0 && _welcome.TryAdd(userId, NotYet)) await Task.WhenAll(_members.Select(Keep));
        ForgetIfEmpty();
    }

    public async Task<string> Search(string userId, Wish wish, bool isDoubtful)
    {
        if (_members.Count == 0) throw Refused.UnknownSquad;
        if (!Squad.IsLedBy(userId)) throw Refused.NotLeader;
        await WithdrawTicket();
        var ticket = Ids.New();
        await grains.GetGrain<IMatchmaker>(wish.Matchmaker).Add(new(ticket, wish, [.. _members], isDoubtful));
        _ticket = (ticket, wish.Matchmaker);
        _seeker = userId;
        return ticket;
    }

    public async Task<FoundMatch?> CancelSearch(string userId, string ticket)
    {
        if (_ticket is not { } running || running.Id != ticket) return null;
        if (_seeker != userId && !Squad.IsLedBy(userId)) throw Refused.NotLeader;
        return await WithdrawTicket();
    }

    private async Task RemoveDisconnected(CancellationToken cancelled)
    {
        var lost = new List<string>();
        await Broadcast.To(_members.Select(member => member.UserId), async id =>
        {
            if (!await grains.GetGrain<IPlayer>(id).HasLine()) lost.Add(id);
        });
        foreach (var id in lost) await Leave(id, Parting.Lost);
    }

    /// <summary>The player no longer belongs to the squad, and can't come back without an invitation.</summary>
    private async Task Part(string userId)
    {
        if (!_welcome.ContainsKey(userId)) return;
        if (IsShared) await squads.Forget(Id, userId);
        _welcome.Remove(userId);
        _lost.Remove(userId);
    }

    /// <summary>Notifies a guest who was sent away, in case his game hasn't left by itself.</summary>
    private Task TellThatHeIsOut(Member guest)
    {
        if (_welcome.ContainsKey(guest.UserId)) return Task.CompletedTask;    // the guest has been invited again
        var news = BackendProtocol.Event(new PresenceChange(Id, null, [guest.ToPresence()]));
        return Broadcast.To([guest.UserId], id => grains.GetGrain<IPlayer>(id).Tell(news));
    }

    private async Task<bool> IsWelcome(string userId, Member[] others)
    {
        if (_welcome.Count == 0)
        {
            await Remember();
            // The database knows no other player of this squad, so this one may found it.
            if (_welcome.Count == 0) _welcome.Add(userId, NotYet);
        }

        // An invited player also needs a friend among the members. A member whose connection broke can come back without a friend there.
        if (!_welcome.ContainsKey(userId)) return false;
        if (others.Length == 0 || IsOnlyAway(userId)) return true;
        var friends = await friendships.Of(userId);
        return Array.Exists(others, other => friends.Contains(other.UserId));
    }

    /// <summary>Whether the player is a member, or was one until his connection broke a short time ago. The server may not have noticed a broken connection
    /// yet.</summary>
    private bool IsOnlyAway(string userId) => _members.Exists(member => member.UserId == userId)
        || (_lost.TryGetValue(userId, out var since) && clock.SinceStart() - since < TimeToComeBack);

    /// <summary>Reads who belongs to the squad. Its memory is gone: the server was restarted, one of its hosts has died, or all members were away for long.</summary>
    private async Task Remember()
    {
        _leaderLost = clock.SinceStart();
        foreach (var (userId, since) in await squads.Read(Id)) _welcome.Add(userId, since);
    }

    private Task Keep(Member member) => squads.Keep(Id, member.UserId, _welcome[member.UserId]);

    private long BelongsSince(string? userId) => _welcome.GetValueOrDefault(userId ?? "", NotYet);

    /// <summary>Whether more than one player may be in the squad: members, invited players, and members whose connection is lost.</summary>
    private bool IsShared => _welcome.Count > 1;

    private void ForgetSoon()
    {
        _expiry?.Dispose();
        _expiry = this.RegisterGrainTimer(_ =>
        {
            if (_members.Count == 0) DeactivateOnIdle();
            return Task.CompletedTask;
        }, new() { DueTime = Remembered, Period = Timeout.InfiniteTimeSpan });
        ForgetIfEmpty();
    }

    private void ForgetIfEmpty()
    {
        if (_members.Count == 0 && !IsShared) DeactivateOnIdle();
    }

    /// <summary>Ends the squad's search: the old members must not be matched any more.</summary>
    private async Task<FoundMatch?> WithdrawTicket()
    {
        if (_ticket is not { } ticket) return null;
        _ticket = null;
        return await Retry.Do(() => grains.GetGrain<IMatchmaker>(ticket.Matchmaker).Withdraw(ticket.Id));
    }

    private void Change(Action change)
    {
        change();
        _version = Math.Max(_version + 1, clock.GetUtcNow().UtcTicks);
    }

    private Task Tell<T>(IEnumerable<Member> members, T news)
    {
        var squad = Squad;
        var message = BackendProtocol.Event(news);
        return Broadcast.To([.. members.Select(member => member.UserId)], id => grains.GetGrain<IPlayer>(id).TellSquad(squad, message));
    }
}
