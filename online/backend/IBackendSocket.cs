namespace Draskel.Online;

/// What others hear of a player, and he of them: status, squad and matches.
public interface IBackendSocket
{
    /// After each opening, also when a lost line was taken up again.
    event Action? Connected;

    /// The line is lost and is being taken up again, with status and squad. `Connected`, `Closed` or `Error` follows.
    event Action? Reconnecting;

    /// The line is lost for good. Not raised for the player's own `Close`.
    event Action? Closed;

    /// As `Closed`, with the server's reason.
    event Action<Exception>? Error;

    /// A followed user came, changed his status, or left.
    event Action<PresenceChange>? StatusPresence;

    event Action<Notification>? Notification;

    /// The squad that the player has joined, with all its members. It comes again after the line was taken up again.
    event Action<Party>? Party;

    /// Others came into the squad or left it.
    event Action<PresenceChange>? PartyPresence;

    /// The leader has left, and this is the new one.
    event Action<PartyLeader>? PartyLeader;

    event Action<PartyData>? PartyData;

    event Action<Matched>? Matched;

    bool IsConnected { get; }

    /// From `Connected` until the line is lost. Meanwhile nothing is said to his squad, and no opponents are looked for: it would go out when the line
    /// is back, and may be wrong by then.
    bool CanSpeak { get; }

    /// A lost line is taken up again for ten seconds; while this is set, in a raid, for as long as it takes.
    bool IsPatient { get; set; }

    /// Brings the player online. He hears no events before.
    Task Open(Session session, bool appearOnline, TimeSpan timeout, string language);

    Task SetStatus(string status);

    /// Answers with those who are online. The others are followed too.
    Task<IReadOnlyList<Presence>> Follow(params IReadOnlyList<string> userIds);

    /// Leaves any earlier squad.
    Task<Party> CreateParty(bool open, int maxSize);

    /// The squad itself comes as `Party`. With `again` it is founded anew if the server has forgotten it.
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
