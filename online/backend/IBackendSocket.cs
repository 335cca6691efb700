namespace Draskel.Online;

/// <summary>What other players see of a player, and what he sees of them: status, squad and matches.</summary>
public interface IBackendSocket
{
    /// <summary>Raised after <c>Open</c>, and each time a lost connection is back.</summary>
    event Action? Connected;

    /// <summary>The connection is lost and is being restored, with status and squad. <c>Connected</c>, <c>Closed</c> or <c>Error</c> follows.</summary>
    event Action? Reconnecting;

    /// <summary>The connection is lost for good. Not raised for the player's own <c>Close</c>.</summary>
    event Action? Closed;

    /// <summary>The connection is lost for good, as with <c>Closed</c>, but the server gave a reason.</summary>
    event Action<Exception>? Error;

    /// <summary>A followed user came, changed his status, or left.</summary>
    event Action<PresenceChange>? StatusPresence;

    event Action<Notification>? Notification;

    /// <summary>The squad that the player has joined, with all its members. Raised again when a lost connection is back.</summary>
    event Action<Party>? Party;

    /// <summary>Other players have joined the squad or left it.</summary>
    event Action<PresenceChange>? PartyPresence;

    /// <summary>The squad's leader has left, and another member leads it now.</summary>
    event Action<PartyLeader>? PartyLeader;

    event Action<PartyData>? PartyData;

    event Action<Matched>? Matched;

    bool IsConnected { get; }

    /// <summary>Whether messages to the squad and searches for opponents can be sent: true from <c>Connected</c> until the connection is lost. While it is
    /// false, they fail at once. If they waited for the connection to come back, they could be wrong by then.</summary>
    bool CanSpeak { get; }

    /// <summary>Whether the client tries without end to restore a lost connection, as in a raid. False: it gives up after
    /// <c>BackendSettings.Patience</c>.</summary>
    bool IsPatient { get; set; }

    /// <summary>Brings the player online. No events come before that.</summary>
    Task Open(Session session, bool appearOnline, TimeSpan timeout, string language);

    Task SetStatus(string status);

    /// <summary>Follows these users: <c>StatusPresence</c> reports them from now on. Returns those of them who are online.</summary>
    Task<IReadOnlyList<Presence>> Follow(params IReadOnlyList<string> userIds);

    /// <summary>Creates a squad and joins it. The player leaves the squad in which he was before.</summary>
    Task<Party> CreateParty(bool open, int maxSize);

    /// <summary>Joins a squad. The event <c>Party</c> then brings its members. <c>again</c>: if the server has forgotten the squad, the squad is created
    /// again.</summary>
    Task JoinParty(string partyId, bool again = false);

    Task LeaveParty(string partyId);

    /// <summary>Sends a message to the squad's other members.</summary>
    Task SendPartyData(string partyId, PartyMessage opCode, string text);

    /// <summary>Looks for opponents. They come as <c>Matched</c>.</summary>
    Task<PartyTicket> Search(string partyId, string query, int minCount, int maxCount, IReadOnlyDictionary<string, string> properties);

    /// <summary>Ends a search for opponents. Refused if opponents were found already: <c>Matched</c> was raised before.</summary>
    Task CancelSearch(PartyTicket ticket);

    Task<Match> JoinMatch(Matched matched);

    Task Close();
}
