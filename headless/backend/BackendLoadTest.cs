using System.Collections.Concurrent;
using System.Diagnostics;
using Draskel.Online;

namespace Draskel.Headless.Backend;

/// <summary>How long players wait for the server when many are online.</summary>
internal static class BackendLoadTest
{
    public readonly record struct Result(int Answers, int Failed, TimeSpan Half, TimeSpan Most);

    public static async Task<Result> Measure(Uri address, int players, int requests, int seconds)
    {
        var clients = Enumerable.Range(0, players).Select(_ => new BackendClient(new() { Address = address })).ToArray();
        var login = Stopwatch.StartNew();
        await Parallel.ForAsync(0, players, new ParallelOptions { MaxDegreeOfParallelism = 64 }, async (i, _) =>
        {
            var session = await clients[i].Login($"load player {i}");
            await clients[i].Socket.Open(session, true, TimeSpan.FromSeconds(30), "en");
        });
        Console.WriteLine($"{players} players are online after {login.Elapsed.TotalSeconds:n1} s");

        var times = new ConcurrentBag<TimeSpan>();
        var failed = 0;
        var pending = new List<Task>();
        var clock = Stopwatch.StartNew();
        for (var i = 0L; i < (long)requests * seconds; i++)
        {
            // Starts each request at its planned time, even if earlier ones are still unanswered.
            var due = TimeSpan.FromSeconds(i / (double)requests);
            while (clock.Elapsed < due) await Task.Delay(1);
            pending.Add(Ask(clients[i % players], due));
        }

        await Task.WhenAll(pending);
        var sorted = times.Order().ToArray();
        foreach (var client in clients) client.Dispose();
        return new(sorted.Length, failed, sorted[sorted.Length / 2], sorted[(int)(sorted.Length * 0.99)]);

        async Task Ask(BackendClient client, TimeSpan due)
        {
            try
            {
                var score = $$"""{"id":"leaderboard_elo","score":-1,"ownerId":"{{client.Session!.UserId}}"}""";
                await client.Call(Procedure.AddScoreToLeaderboard, score);
                times.Add(clock.Elapsed - due);
            }
            catch (Exception error) when (error is BackendException or BackendUnreachableException)
            {
                Interlocked.Increment(ref failed);
            }
        }
    }
}
