using System.Net;

namespace Draskel.Online.Tests;

public sealed class RaidThreadsTests
{
    /// <summary>An attacker may fill the threads with his network's raids. The raids of other networks must not wait until all of his are done.</summary>
    [Fact]
    public async Task Networks_take_turns()
    {
        using var mayEnd = new SemaphoreSlim(0);
        var crowd = Enumerable.Range(0, 3 * Environment.ProcessorCount).Select(_ => RaidThreads.Run(IPAddress.Parse("10.0.0.1"), mayEnd.Wait)).ToArray();
        var other = RaidThreads.Run(IPAddress.Parse("10.0.0.2"), static () => { });
        mayEnd.Release(2);
        await other.WaitAsync(TimeSpan.FromMinutes(10));
        mayEnd.Release(crowd.Length);
        await Task.WhenAll(crowd);
    }
}
