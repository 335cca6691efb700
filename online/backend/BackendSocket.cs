using System.Text.Json;

namespace Draskel.Online;

/// <summary>The events of a <c>BackendClient</c>, and what other players see of its player. After a lost connection it sends the server the player's status,
/// squad and followed users again.</summary>
internal sealed class BackendSocket(BackendClient client) : IBackendSocket
{
    private readonly HashSet<string> _followed = [];
    private Open? _opening;
    private string _status = "", _partyId = "";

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

    public bool IsConnected { get; private set; }
    public bool CanSpeak { get; internal set; }
    public bool IsPatient { get; set; }

    public async Task Open(Session session, bool appearOnline, TimeSpan timeout, string language)
    {
        var opening = new Open(session.Token, appearOnline, language);
        await client.Do(opening, patience: timeout);
        _opening = opening;
        IsConnected = CanSpeak = true;
        Connected?.Invoke();
    }

    public Task SetStatus(string status)
    {
        // `_status` is set before the request: if the connection breaks now, the status is sent again once the connection is back.
        _status = status;
        return client.Do(new SetStatus(status));
    }

    public async Task<IReadOnlyList<Presence>> Follow(params IReadOnlyList<string> userIds)
    {
        var present = await client.Ask(new Follow([.. userIds]));
        lock (_followed) _followed.UnionWith(userIds);
        return present;
    }

    public async Task<Party> CreateParty(bool open, int maxSize)
    {
        Party? party = null;
        await Insist(async _ => party = await client.Ask(new CreateParty(open, maxSize)));
        _partyId = party!.Id;
        return party;
    }

    public async Task JoinParty(string partyId, bool again = false)
    {
        // `_partyId` changes only after the answer. If the connection breaks before, the player
        // comes back to his old squad first: nobody knows whether the new one lets him in.
        await Insist(isRepeated => client.Do(new JoinParty(partyId, again || isRepeated)));
        _partyId = partyId;
    }

    public async Task LeaveParty(string partyId)
    {
        if (partyId == _partyId) _partyId = "";
        await Insist(_ => client.Do(new LeaveParty(partyId)));
    }

    public Task SendPartyData(string partyId, PartyMessage opCode, string text) =>
        CanSpeak ? client.Do(new SendPartyData(partyId, opCode, text)) : Task.FromException(BackendClient.Broken);

    public Task<PartyTicket> Search(string partyId, string query, int minCount, int maxCount, IReadOnlyDictionary<string, string> properties) =>
        CanSpeak ? client.Ask(new Search(partyId, query, minCount, maxCount, new(properties))) : Task.FromException<PartyTicket>(BackendClient.Broken);

    public Task CancelSearch(PartyTicket ticket) => client.Do(new CancelSearch(ticket.PartyId, ticket.Ticket));

    public Task<Match> JoinMatch(Matched matched) => client.Ask(new JoinMatch(matched.MatchId, matched.Token));

    public async Task Close()
    {
        if (_opening == null) return;
        _opening = null;
        IsConnected = false;
        CanSpeak = false;
        await client.End(new Close());
    }

    internal void Hear(JsonElement message)
    {
        var data = message.GetProperty("d");
        switch (message.GetProperty("ev").GetString())
        {
            case nameof(PresenceChange): Raise<PresenceChange>(data, change => (change.PartyId == null ? StatusPresence : PartyPresence)?.Invoke(change)); break;
            case nameof(Notification): Raise<Notification>(data, notice => Notification?.Invoke(notice)); break;
            case nameof(Party): Raise<Party>(data, party => Party?.Invoke(party)); break;
            case nameof(PartyLeader): Raise<PartyLeader>(data, leader => PartyLeader?.Invoke(leader)); break;
            case nameof(PartyData): Raise<PartyData>(data, words => PartyData?.Invoke(words)); break;
            case nameof(Matched): Raise<Matched>(data, matched => Matched?.Invoke(matched)); break;
        }
    }

    /// <summary>The connection is lost, perhaps not for long.</summary>
    internal void Lose()
    {
        if (_opening == null) return;
        IsConnected = CanSpeak = false;
        client.Post(() => Reconnecting?.Invoke());
    }

    /// <summary>Restores the player's state on the server, which has forgotten it: his status, his squad and the users that he follows.</summary>
    internal async Task Resume(Session session, ServerConnection connection)
    {
        if (_opening == null) return;
        await client.Do(_opening = _opening with { Token = session.Token }, connection).ConfigureAwait(false);
        // Set before the requests below: events arrive from now on, and listeners ignore a squad's events while `IsConnected` is false.
        IsConnected = true;
        try
        {
            if (_status != "") await client.Do(new SetStatus(_status), connection).ConfigureAwait(false);
            if (_partyId != "") await ResumeParty(connection).ConfigureAwait(false);
            // Sent after the squad was joined: the player may follow its members only because he is in it.
            string[] followed;
            lock (_followed) followed = [.. _followed];
            foreach (var ids in followed.Chunk(100)) await client.Ask(new Follow(ids), connection).ConfigureAwait(false);
        }
        catch
        {
            IsConnected = false;
            throw;
        }
        client.Post(() =>
        {
            // `CanSpeak` is set here, in the caller's frame, since the squad's events have reached the caller by now. It isn't simply true: the connection may
            // have broken again.
            CanSpeak = IsConnected;
            Connected?.Invoke();
        });
    }

    internal void End(Exception? reason)
    {
        if (_opening == null) return;
        IsConnected = CanSpeak = false;
        client.Post(() =>
        {
            if (reason == null) Closed?.Invoke();
            else Error?.Invoke(reason);
        });
    }

    /// <summary>Repeats a request whose answer was lost with the connection. Otherwise, the player could have left his old squad without joining the new
    /// one.</summary>
    private async Task Insist(Func<bool, Task> ask)
    {
        for (var isRepeated = false; ; isRepeated = true)
        {
            try
            {
                await ask(isRepeated);
                return;
            }
            catch (BackendUnreachableException) when (!client.IsLost) { }
        }
    }

    private async Task ResumeParty(ServerConnection connection)
    {
        try
        {
            await client.Do(new JoinParty(_partyId, Again: true), connection).ConfigureAwait(false);
        }
        catch (BackendException error) when (!error.IsPassing)
        {
            // The squad no longer takes the player, for example because another player has his place. He gets a squad of his own. If the server is only busy,
            // it is asked again instead: otherwise, he would be parted from his squad mates.
            var own = await client.Ask(new CreateParty(true, 2), connection).ConfigureAwait(false);
            _partyId = own.Id;
            client.Post(() => Party?.Invoke(own));
        }
    }

    /// <summary>Reads an event at once, and raises it in the caller's frame.</summary>
    private void Raise<T>(JsonElement data, Action<T> raise)
    {
        var news = BackendProtocol.Read<T>(data);
        client.Post(() => raise(news));
    }
}
