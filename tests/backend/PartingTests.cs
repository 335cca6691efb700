namespace Draskel.Backend.Tests;

/// His line ends only once.
public class PartingTests(TwoHosts hosts)
{
    [Theory]
    [InlineData(null)]    // the database is away
    [InlineData(typeof(IParty))]
    [InlineData(typeof(IPlayer))]
    public async Task Who_goes_while_the_server_has_a_fault_is_gone_for_his_squad_and_his_friends(Type? busy)
    {
        await using var anna = await hosts.Enter();
        var ben = await hosts.Enter();
        await ben.Join(anna);
        await anna.Socket.Follow(ben.Id);
        if (busy == null) await hosts.Store.Write("ALTER TABLE friend RENAME TO away");
        else hosts.BeforeCall = LoseOnce;
        await ben.DisposeAsync();

        // Whoever asks him something after that waits until he has gone as far as he can.
        var player = hosts.Grains.GetGrain<IPlayer>(ben.Id);
        await TwoHosts.Until(async () => await player.Look() == null);
        await player.Leave(hosts.Grains.CreateObjectReference<ILine>(new ClientTests.DeafLine()));
        if (busy == null) await hosts.Store.Write("ALTER TABLE away RENAME TO friend");
        Assert.Null(hosts.BeforeCall);

        await anna.Socket.SendPartyData(anna.Squad.Id, OPCODE_REQUEST_LOADOUT, "");
        hosts.Clock.Advance(TimeSpan.FromSeconds(6));
        string[] heard = [await anna.Hear(), await anna.Hear()];
        Assert.Equal([$"{ben.Name} leaves", $"squad: {ben.Name} is lost"], heard.Order(StringComparer.Ordinal));

        Task LoseOnce(IOutgoingGrainCallContext call)
        {
            if (call.MethodName != nameof(IPlayer.Leave) || call.InterfaceMethod.DeclaringType != busy) return Task.CompletedTask;
            hosts.BeforeCall = null;
            throw new TimeoutException();
        }
    }
}
