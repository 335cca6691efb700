namespace Draskel.Headless.Sync;

internal sealed record TrialSettings(int Peers, LineQuality Line, int Minutes, int Seed);
