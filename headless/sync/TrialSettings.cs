/*
 * Holds the settings of one trial, compared by value.
 */
namespace Draskel.Headless.Sync;

internal sealed record TrialSettings(ITrialRaid Raid, int Peers, LineQuality Line, TimeSpan Length, int Seed);
