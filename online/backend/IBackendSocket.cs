namespace Draskel.Online;

/// What other players learn of a player, and he of them: status, squad and matches.
public interface IBackendSocket
{
    /// Raised after `Open`, and each time a lost connection is back.
    event Action? Connected;

    /// The connection is lost and is being restored, with status and squad. `Connected`, `Closed` or `Error` follows.
    event Action? Reconnecting;

    /// The connection is lost for good. Not raised for the player's own `Close`.
    event Action? Closed;

    /// As `Closed`, with the server's reason.
    event Action<Exception>? Error;

    /// A followed user came, changed his status, or left.
    event Action<PresenceChange>? StatusPresence;

    event Action<Notification>? Notification;

    /// The squad that the player has joined, with all its members. Raised again when a lost connection is back.
    event Action<Party>? Party;

    /// Others came into the squad or left it.
    event Action<PresenceChange>? PartyPresence;

    /// The leader has left, and this is the new one.
    event Action<PartyLeader>? PartyLeader;

    event Action<PartyData>? PartyData;

    event Action<Matched>? Matched;

    bool IsConnected { get; }

    /// True from `Connected` until the connection is lost. While it is false, messages to the squad and searches for opponents fail at once: they would go out
    /// when the connection is back, and may be wrong by then.
    bool CanSpeak { get; }

    /// True in a raid: a lost connection is tried again for as long as it takes. False: only for `BackendSettings.Patience`.
    bool IsPatient { get; set; }

    /// Brings the player online. No events come before that.
    Task Open(Session session, bool appearOnline, TimeSpan timeout, string language);

    Task SetStatus(string status);

    /// Returns those who are online. The others are followed too.
    Task<IReadOnlyList<Presence>> Follow(params IReadOnlyList<string> userIds);

    /// Leaves any earlier squad.
    Task<Party> CreateParty(bool open, int maxSize);

    /// The squad itself comes as `Party`. `again`: if the server has forgotten the squad, it is made again.
    Task JoinParty(string partyId, bool again = false);

    Task LeaveParty(string partyId);

    /// To the other members.
    Task SendPartyData(string partyId, PartyMessage opCode, string text);

    /// Looks for opponents. They come as `Matched`.
    Task<PartyTicket> Search(string partyId, string query, int minCount, int maxCount, IReadOnlyDictionary<string, string> properties);

    /// Refused when the search has ended already: `Matched` came before.
    Task CancelSearch(PartyTicket ticket);

    Task<Match> JoinMatch(Matched matched);

    Task Close();
}
