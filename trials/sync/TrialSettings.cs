namespace Draskel.Trials.Sync;

/// <summary>The settings of a trial. <c>AreRivals</c>: the relay knows each player as a squad of his own. Otherwise, the relay knows of no squads.</summary>
public sealed record TrialSettings(ITrialRaid Raid, int Peers, ConnectionQuality Quality, TimeSpan Length, int Seed, bool AreRivals = false);
