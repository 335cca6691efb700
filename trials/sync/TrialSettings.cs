namespace Draskel.Trials.Sync;

/// <summary>The settings of a trial. <c>AreRivals</c>: each player is in a squad of his own. Otherwise, all are in one squad.</summary>
public sealed record TrialSettings(ITrialRaid Raid, int Peers, ConnectionQuality Quality, TimeSpan Length, int Seed, bool AreRivals = false);
