namespace Draskel.Trials.Sync;

/// <summary>With <c>AreRivals</c> each player is a squad of his own, as a server would tell the relay.</summary>
public sealed record TrialSettings(ITrialRaid Raid, int Peers, ConnectionQuality Quality, TimeSpan Length, int Seed, bool AreRivals = false);
