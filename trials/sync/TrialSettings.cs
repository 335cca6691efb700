namespace Draskel.Trials.Sync;

public sealed record TrialSettings(ITrialRaid Raid, int Peers, LineQuality Line, TimeSpan Length, int Seed);
