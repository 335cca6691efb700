namespace Draskel.Headless.Sync;

internal sealed record TrialSettings(int Peers, LineQuality Line, TimeSpan Length, int Seed);
