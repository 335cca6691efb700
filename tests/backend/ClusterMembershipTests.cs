using System.Net;

namespace Draskel.Backend.Tests;

/// <summary>What the hosts of a server know of each other.</summary>
public class ClusterMembershipTests(TwoHosts hosts)
{
    /// <summary>The clock of one host is an hour wrong. If the hosts compared their own clocks, one of them would look dead to the other.</summary>
    [Theory]
    [InlineData(-1)]
    [InlineData(1)]
    public async Task Hosts_whose_clocks_differ_agree_when_one_was_alive(int hoursAhead)
    {
        var (right, wrong) = (new HostClock(), new HostClock { SetBy = TimeSpan.FromHours(hoursAhead) });
        var (other, own) = (new ClusterMembership(hosts.Store, right, hosts.Faults), new ClusterMembership(hosts.Store, wrong, hosts.Faults));
        var address = await Start(own, wrong, hoursAhead + 2);
        foreach (var (table, clock) in new[] { (other, right), (own, wrong) })
        {
            var read = (await table.ReadRow(address)).Members.Single().Item1;
            foreach (var time in (DateTime[])[read.StartTime, read.IAmAliveTime, read.SuspectTimes!.Single().Item2])
                Assert.Equal(clock.GetUtcNow().UtcDateTime, time, TwoHosts.LongEnough);
        }
    }

    [Fact]
    public async Task A_host_that_has_died_while_it_started_is_forgotten()
    {
        var clock = new HostClock();
        var table = new ClusterMembership(hosts.Store, clock, hosts.Faults);
        var address = await Start(table, clock, 10);
        await table.CleanupDefunctSiloEntries(clock.GetUtcNow() - TwoHosts.LongEnough);
        Assert.Single((await table.ReadRow(address)).Members);
        await table.CleanupDefunctSiloEntries(clock.GetUtcNow() + TwoHosts.LongEnough);
        Assert.Empty((await table.ReadRow(address)).Members);
    }

    private static async Task<SiloAddress> Start(ClusterMembership table, HostClock clock, int number)
    {
        var (address, now) = (SiloAddress.New(IPAddress.Loopback, 1, number), clock.GetUtcNow().UtcDateTime);
        await table.InitializeMembershipTable(true);
        Assert.True(await table.InsertRow(new()
        {
            SiloAddress = address, SiloName = "", HostName = "", Status = SiloStatus.Joining, StartTime = now, IAmAliveTime = now, SuspectTimes = [Tuple.Create(address, now)],
        }, (await table.ReadAll()).Version.Next()));
        return address;
    }
}
