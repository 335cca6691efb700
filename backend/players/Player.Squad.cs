using System.Text;

namespace Draskel.Backend;

// The player's squad. He is in one at most.
public sealed partial class Player
{
    private readonly TokenBucket _partyData = new(20, TimeSpan.FromSeconds(1));

    /// <summary>Limits how many bytes the player sends to his squad. With more, the other members could lose a slow connection, since nothing else would get
    /// through.</summary>
    private readonly TokenBucket _partyBytes = new(most: 32 * 1024, perSecond: 4 * 1024);

    /// <summary>Limits how often the player joins squads, since the other members' games ask each time who he is.</summary>
    private readonly TokenBucket _joins = new(10, TimeSpan.FromSeconds(10));

    private readonly TokenBucket _foundings = new(20, TimeSpan.FromSeconds(10));

    private string _squadId = "";
    private Squad? _squad;

    /// <summary>Whether the game has joined the squad over this connection. A restarted game hasn't, and no longer knows what it has sent to the others. So the
    /// others are told then that its player has gone and come again.</summary>
    private bool _hasJoined;

    /// <summary>News of the player's old squad, kept while a new one decides whether it lets him in. Null: he isn't joining any.</summary>
    private List<(Squad Squad, byte[] News)>? _missed;

    private IParty CurrentParty => grains.GetGrain<IParty>(_squadId);

    public Task TellSquad(Squad squad, byte[] news)
    {
        if (squad.Id != _squadId)
        {
            if (_missed != null) _missed.Add((squad, news));
            // Leaves a squad that still counts the player as a member though he isn't in it. After a fault, the squad doesn't know that he has left, or he
            // doesn't know that it has let him in. The squad waits until this method returns, so this call must not wait for the squad.
            else if (squad.Has(Id)) grains.GetGrain<IParty>(squad.Id).Leave(Id, Parting.Lost).Ignore();
            return Task.CompletedTask;
        }

        if (squad.Has(Id)) Take(squad);
        else ForgetSquad();
        return Tell(news);
    }

    internal async Task<Party> Run(CreateParty request)
    {
        if (request.MaxSize is < 1 or > 2) throw Refused.Malformed;
        if (!_foundings.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        await LeaveSquad();
        _squadId = Ids.New();
        Take(await CurrentParty.Found(Self, request.MaxSize));
        _hasJoined = true;
        return ToParty(_squad!);
    }

    internal async Task Run(JoinParty request)
    {
        if (!Ids.IsOne(request.PartyId)) throw Refused.UnknownSquad;
        if (!_joins.TryTake(1, clock.SinceStart())) throw Refused.TooFast;
        var oldId = _squadId;
        var old = _squad;
        List<(Squad Squad, byte[] News)> missed = [];
        _missed = missed;
        _squadId = request.PartyId;
        try
        {
            var joined = await CurrentParty.Join(Self, request.Again, isRepeated: _hasJoined && oldId == request.PartyId);
            Take(joined);
            _hasJoined = true;
            if (oldId != "" && oldId != joined.Id && !await LeaveFor(joined, oldId))
            {
                await LeaveSquad();
                throw new Refused(409, "Your friend has just joined you.");
            }

            // The state of the joined squad is sent first, then its news since that moment.
            _held.Insert(0, BackendProtocol.Event(ToParty(joined)));
        }
        catch (Exception error)
        {
            // A player who isn't let in stays in his old squad. If it was that squad that refused him, he leaves it.
            if (oldId != request.PartyId)
            {
                _squadId = oldId;
                _squad = old;
            }
            else if (error is Refused) await LeaveSquad();
            // Catches up on the old squad's news since the player tried to join the new one. The old squad may have sent him away.
            _missed = null;
            foreach (var (squad, news) in missed) await TellSquad(squad, news);
            throw;
        }
        finally
        {
            _missed = null;
        }
    }

    internal Task Run(LeaveParty request) => request.PartyId == _squadId ? LeaveSquad() : Task.CompletedTask;

    internal Task Run(SendPartyData request)
    {
        var now = clock.SinceStart();
        if (!_partyData.TryTake(1, now) || !_partyBytes.TryTake(Encoding.UTF8.GetByteCount(request.Text), now)) throw Refused.TooFast;
        return OwnParty(request.PartyId).Say(Self, request.OpCode, request.Text, PartyRules.UserIn(request.Text));
    }

    private IParty OwnParty(string id) => id != "" && id == _squadId ? CurrentParty : throw Refused.UnknownSquad;

    private async Task LeaveSquad(Parting how = Parting.Left)
    {
        if (_squadId == "") return;
        await Broadcast.To([CurrentParty], party => party.Leave(Id, how));
        ForgetSquad();
    }

    private void ForgetSquad()
    {
        _squadId = "";
        _squad = null;
    }

    private async Task<bool> LeaveFor(Squad joined, string oldId)
    {
        var hasLeft = true;
        await Broadcast.To([grains.GetGrain<IParty>(oldId)], async party => hasLeft = await party.LeaveFor(joined, Id));
        return hasLeft;
    }

    /// <summary>Sends the player's new name or status to his squad. If the squad's host has just died, <c>WatchSquad</c> restores the squad with the new name
    /// or status.</summary>
    private Task UpdateSquad() => _squadId == "" ? Task.CompletedTask : Broadcast.To([CurrentParty], party => party.Update(Self));

    /// <summary>Takes over the squad's state, unless it is older than the known one: news and answers from other hosts may overtake each other. A state of
    /// another squad is ignored, since the player may have been sent away since then.</summary>
    private void Take(Squad squad)
    {
        if (squad.Id != _squadId) return;
        if (_squad?.Id != squad.Id || _squad.Version < squad.Version) _squad = squad;
    }

    /// <summary>Restores the squad after its host has died. Each remaining member does so, and is notified of who is missing.</summary>
    private async Task WatchSquad()
    {
        if (_squad is not { } last) return;
        try
        {
            if ((await CurrentParty.Read())?.Has(Id) == true || _squadId != last.Id) return;
            var squad = await CurrentParty.Restore(Self, last);
            Take(squad);
            var missing = last.Members.Where(member => !squad.Has(member.UserId)).Select(member => member.ToLost()).ToArray();
            if (missing.Length > 0) await Tell(BackendProtocol.Event(new PresenceChange(squad.Id, null, missing)));
            if (last.Members.Length > 1) await Tell(BackendProtocol.Event(new PartyLeader(squad.Id, squad.Members[0].ToPresence())));
        }
        catch (Exception error) when (error is Refused || Broadcast.IsLost(error)) { }    // the next round tries again
    }

    private Party ToParty(Squad squad)
    {
        Presence[] members = [.. squad.Members.Select(member => member.ToPresence())];
        return new(squad.Id, true, squad.MaxSize, Self.ToPresence(), members[0], members);
    }
}
