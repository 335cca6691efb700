namespace Draskel.Client.Tests;

/// <summary>Random mishaps befall a player. Two environment variables choose the evenings.
/// <para><c>MISHAPS="1000 200"</c> plays 200 evenings, whose random numbers have the seeds from 1000 on. <c>MISHAPS=1000 ORDER="0/4 6/5"</c> repeats the
/// evening that a failure has printed. Each of its steps is the place of a mishap in <c>Evening.Mishaps</c>, and the number with which it happens.</para></summary>
[Collection("client")]
public sealed class EveningTests
{
    private const int MostDraws = 100;

    [Fact]
    public void Whatever_befalls_a_player_he_has_his_things_once_and_can_play_on()
    {
        int[] which = [.. (Environment.GetEnvironmentVariable("MISHAPS") ?? "1 3").Split(' ').Select(int.Parse)];
        if (Environment.GetEnvironmentVariable("ORDER") is { } order)
        {
            var steps = order.Split(' ').Select(static step => step.Split('/')).Select(static step => (int.Parse(step[0]), int.Parse(step[1])));
            Assert.Null(Play(which[0], steps, out _));
            return;
        }

        var failures = new List<string>();
        for (var seed = which[0]; seed < which[0] + which[1]; seed++)
        {
            var random = new Random(seed);
            var draws = Enumerable.Range(0, MostDraws).Select(_ => (random.Next(Evening.Mishaps.Length), random.Next(100)));
            if (Play(seed, [(0, 4), .. draws], out var steps) is not { } failure) continue;
            failures.Add($"Evening {seed}: {Shorten(seed, steps, ref failure)}\n  {failure.Rule}: {failure.Fault}");
            Console.WriteLine(failures[^1]);
        }
        Assert.True(failures.Count == 0, string.Join('\n', failures));
    }

    /// <summary>Leaves out all steps that the failure doesn't need, and describes the others.</summary>
    private static string Shorten(int seed, IReadOnlyList<(int Mishap, int Number)> steps, ref (string Rule, string Fault) failure)
    {
        for (var i = steps.Count - 1; i >= 0; i--)
        {
            if (i >= steps.Count) continue;
            List<(int, int)> fewer = [.. steps];
            fewer.RemoveAt(i);
            if (Play(seed, fewer, out var happened) is not { } same || same.Rule != failure.Rule) continue;
            (steps, failure) = (happened, same);
        }
        return $"{string.Join(", ", steps.Select(Evening.Describe))} [MISHAPS={seed} ORDER=\"{string.Join(' ', steps.Select(static step => $"{step.Mishap}/{step.Number}"))}\"]";
    }

    private static (string Rule, string Fault)? Play(int seed, IEnumerable<(int, int)> steps, out IReadOnlyList<(int, int)> happened)
    {
        using var evening = new Evening(seed);
        happened = evening.Happened;
        return evening.Play(steps);
    }
}
