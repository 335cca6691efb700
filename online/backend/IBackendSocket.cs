namespace Draskel.Online;

/// <summary>What other players learn of a player, and he of them: status, squad and matches.</summary>
public interface IBackendSocket
{
    /// <summary>Raised after <c>Open</c>, and each time a lost connection is back.</summary>
    event Action? Connected;

    /// <summary>The connection is lost and is being restored, with status and squad. <c>Connected</c>, <c>Closed</c> or <c>Error</c> follows.</summary>
    event Action? Reconnecting;

    /// <summary>The connection is lost for good. Not raised for the player's own <c>Close</c>.</summary>
    event Action? Closed;

    /// <summary>As <c>Closed</c>, with the server's reason.</summary>
    event Action<Exception>? Error;

    /// <summary>A followed user came, changed his status, or left.</summary>
    event Action<PresenceChange>? StatusPresence;

    event Action<Notification>? Notification;

    /// <summary>The squad that the player has joined, with all its members. Raised again when a lost connection is back.</summary>
    event Action<Party>? Party;

    /// <summary>Others came into the squad or left it.</summary>
    event Action<PresenceChange>? PartyPresence;

    /// <summary>The leader has left, and this is the new one.</summary>
    event Action<PartyLeader>? PartyLeader;

    event Action<PartyData>? PartyData;

    event Action<Matched>? Matched;

    bool IsConnected { get; }

    /// <summary>True from <c>Connected</c> until the connection is lost. While it is false, messages to the squad and searches for opponents fail at once: they would go out
    /// when the connection is back, and may be wrong by then.</summary>
    bool CanSpeak { get; }

    /// <summary>True in a raid: a lost connection is tried again for as long as it takes. False: only for <c>BackendSettings.Patience</c>.</summary>
    bool IsPatient { get; set; }

    /// <summary>Brings the player online. No events come before that.</summary>
    Task Open(Session session, bool appearOnline, TimeSpan timeout, string language);

    Task SetStatus(string status);

    /// <summary>Returns those who are online. The others are followed too.</summary>
    Task<IReadOnlyList<Presence>> Follow(params IReadOnlyList<string> userIds);

    /// <summary>Leaves any earlier squad.</summary>
    Task<Party> CreateParty(bool open, int maxSize);

    /// <summary>The squad itself comes as <c>Party</c>. <c>again</c>: if the server has forgotten the squad, it is made again.</summary>
    Task JoinParty(string partyId, bool again = false);

    Task LeaveParty(string partyId);

    /// <summary>To the other members.</summary>
    Task SendPartyData(string partyId, PartyMessage opCode, string text);

    /// <summary>Looks for opponents. They come as <c>Matched</c>.</summary>
    Task<PartyTicket> Search(string partyId, string query, int minCount, int maxCount, IReadOnlyDictionary<string, string> properties);

    /// <summary>Refused when the search has ended already: <c>Matched</c> came before.</summary>
    Task CancelSearch(PartyTicket ticket);

    Task<Match> JoinMatch(Matched matched);

    Task Close();
}
