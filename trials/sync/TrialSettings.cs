namespace Draskel.Trials.Sync;

/// With `AreRivals` each player is a squad of his own, as a server would tell the relay.
public sealed record TrialSettings(ITrialRaid Raid, int Peers, ConnectionQuality Quality, TimeSpan Length, int Seed, bool AreRivals = false);
