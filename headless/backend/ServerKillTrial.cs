using System.Diagnostics;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>Players change all they can while their server is killed again and again. Whatever was confirmed must still be there.</summary>
internal sealed class ServerKillTrial(ServerGroup servers, int clients, int seed)
{
    public readonly record struct Result(int Confirmed, int Missing, TimeSpan SlowestSquad);

    private static readonly TimeSpan LongEnough = TimeSpan.FromSeconds(30);

    private readonly Random _random = new(seed);
    private volatile bool _isKilling;

    public async Task<Result> Run(int kills, Func<CancellationToken> begin)
    {
        var players = Enumerable.Range(0, clients).Select(i => new TrialPlayer(servers.Address, $"trial {seed} player {i}", i)).ToArray();
        await Parallel.ForEachAsync(players, async (player, _) => await player.Enter());
        var pairs = players.Chunk(2).Where(pair => pair.Length == 2).Select(pair => new TrialPair(pair[0], pair[1])).ToArray();
        await Task.WhenAll(pairs.Select(pair => pair.CountMissing()));
        var missing = 0;
        var slowest = TimeSpan.Zero;
        var end = begin();
        for (var kill = 1; kill <= kills && (kill == 1 || !end.IsCancellationRequested); kill++)
        {
            using var stop = new CancellationTokenSource();
            var changes = Change(players, pairs, stop.Token);
            await Task.Delay(_random.Next(50, 500));

            var lost = players.Sum(player => player.TimesLost);
            _isKilling = true;
            await servers.KillOne(_random);
            var clock = Stopwatch.StartNew();
            await stop.CancelAsync();
            await changes;
            _isKilling = false;
            // Waits until players notice the kill, but not for ever: perhaps none was connected to that server.
            while (players.Sum(player => player.TimesLost) == lost && clock.Elapsed.TotalSeconds < 1) await Task.Delay(1);
            while (!pairs.All(pair => !pair.AreTogether || pair.SeeEachOther) && clock.Elapsed < LongEnough) await Task.Delay(5);
            var back = clock.Elapsed;
            if (back > slowest) slowest = back;

            int[] missingNow = await Task.WhenAll([.. players.Select(player => player.CountMissing()), .. pairs.Select(pair => pair.CountMissing())]);
            missing += missingNow.Sum();
            var confirmed = players.Sum(player => player.Confirmed) + pairs.Sum(pair => pair.Confirmed);
            Console.WriteLine($"kill {kill}: {confirmed} changes, {missing} missing, "
                + $"{pairs.Count(pair => pair.AreTogether)} squads back after {back.TotalSeconds:n1} s");
        }

        foreach (var player in players) player.Dispose();
        return new(players.Sum(player => player.Confirmed) + pairs.Sum(pair => pair.Confirmed), missing, slowest);
    }

    private Task Change(TrialPlayer[] players, TrialPair[] pairs, CancellationToken stop)
    {
        var loops = players.Select(player => Repeat(new Random(_random.Next()), random => player.AddScore(random.Next(-1, 21)), stop)).ToList();
        for (var i = 0; i < pairs.Length; i++)
        {
            var pair = pairs[i];
            var leader = players[2 * i];
            var guest = players[2 * i + 1];
            loops.Add(Repeat(new Random(_random.Next()), random => random.Next(4) switch
            {
                0 => leader.Rename(),
                1 => guest.Rename(),
                2 => pair.ChangeFriendship(),
                _ => pair.ChangeSquad(),
            }, stop));
        }
        return Task.WhenAll(loops);
    }

    /// <summary>Makes changes until <c>stop</c>, or until the connection breaks. While one host of a group is dead, the other hosts may refuse changes that
    /// concern it.</summary>
    private async Task Repeat(Random random, Func<Random, Task> change, CancellationToken stop)
    {
        await Task.Yield();
        try
        {
            while (!stop.IsCancellationRequested)
            {
                try { await change(random); }
                catch (BackendException error) when (error.StatusCode == 429) { await Task.Delay(100); }    // the player has reached a rate limit
            }
        }
        catch (Exception error) when (error is BackendUnreachableException || (error is BackendException && _isKilling)) { }
    }
}
