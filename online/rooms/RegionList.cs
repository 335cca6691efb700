namespace Draskel.Online;

/// <summary>All regions with a relay.</summary>
public sealed class RegionList(IReadOnlyList<Region> regions)
{
    private static readonly List<(Task Pings, Action Done)> Waiting = [];

    public IReadOnlyList<Region> All { get; } = regions;

    internal TimeSpan TimeToAnswer { get; set; } = RelayPing.TimeToAnswer;

    /// <summary>The nearest region. Regions that weren't measured count as the farthest.</summary>
    public Region Best => All.MinBy(region => region.Ping ?? int.MaxValue)!;

    /// <summary>Measures how far away each region is, then calls <c>done</c> from <c>Service</c>. A single region isn't measured, since nothing could be
    /// chosen: <c>done</c> is called at once.</summary>
    public void PingAll(Action<RegionList> done)
    {
        if (All.Count == 1) done(this);
        else Waiting.Add((Task.WhenAll(All.Select(Ping)), () => done(this)));
    }

    /// <summary>Calls <c>done</c> for each list whose regions have all been pinged. Must be called in each drawn frame, so that <c>done</c> runs on the main
    /// thread.</summary>
    public static void Service()
    {
        if (Waiting.Count == 0) return;
        foreach (var waiting in Waiting.FindAll(waiting => waiting.Pings.IsCompleted))
        {
            Waiting.Remove(waiting);
            waiting.Done();
        }
    }

    private async Task Ping(Region region)
    {
        var answer = await RelayPing.Ping(region.Address, region.Port, TimeToAnswer).ConfigureAwait(false);
        region.Ping = (int?)answer?.Time.TotalMilliseconds;
    }
}
