using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Cheating;

/// <summary>Lets a player send whatever a client can send, and steps each tick twice: with his command and without it. He is alone, far away and poor, so both
/// frames must be equal. Only his looks, the time of his last call and whether he is ready may differ.</summary>
public sealed class CheatTrial(AssetDatabase content, int seed)
{
    private static readonly string[] Own = ["Gender", "HideHelmet", "SkinToneIndex", "HairColorIndex", "HairStyleIndex", "LastCall"];
    private static readonly int[] Commands = [.. GameSchema.Commands.Numbers.Order()];

    private readonly Random _random = new(seed);

    public int Sent { get; private set; }

    /// <summary>What the first harmful command of each kind has changed, by phase and command.</summary>
    public SortedDictionary<string, string> Harm { get; } = new(StringComparer.Ordinal);
    public int Harmful { get; private set; }

    /// <summary>Sends this many commands, in as many raids as they take.</summary>
    public void Run(int orders, CancellationToken end = default)
    {
        for (var raid = 0; Sent < orders && (Sent == 0 || !end.IsCancellationRequested); raid++)
        {
            using var cheated = new CheatedRaid(content, unchecked(seed + raid));
            Play(cheated, orders, end);
        }
    }

    private void Play(CheatedRaid raid, int orders, CancellationToken end)
    {
        var malice = new HostileCommands(raid.Frame, _random.Next());
        var frame = raid.Frame;
        while (Sent < orders && (Sent == 0 || !end.IsCancellationRequested) && raid.Prepare())
        {
            byte[] before = [.. frame.Bytes];
            var isThere = !raid.Character(CheatedRaid.Mal).IsNone;
            raid.Step();
            if (!isThere) continue;

            byte[] honest = [.. frame.Bytes];
            frame.CopyFrom(before);
            var command = _random.Next(8) == 0 ? null : malice.Command(Commands[_random.Next(Commands.Length)]);
            raid.Step(command, command == null ? malice.Player() : null);
            Sent++;
            Judge(raid, honest, command?.GetType().Name ?? "player's data");
            frame.CopyFrom(honest);
        }
    }

    private void Judge(CheatedRaid raid, byte[] honest, string order)
    {
        if (raid.Frame.Bytes.SequenceEqual(honest)) return;
        var mal = raid.Character(CheatedRaid.Mal);
        string[] changes = [.. FrameDump.Differences(raid.Frame, honest).Where(line => !IsHisOwn(line, mal))];
        if (changes.Length == 0) return;
        Harmful++;
        Harm.TryAdd($"{raid.Phase}: {order}", string.Join("\n    ", changes.Take(5)));
    }

    private static bool IsHisOwn(string line, EntityHandle mal) =>
        (line.Contains($"PlayerCharacter #{mal.Index} ", StringComparison.Ordinal) && Own.Any(line.Contains))
        || line.Contains("Globals   PlayersReady", StringComparison.Ordinal)
        || line.Contains("Globals   PlayersAsked", StringComparison.Ordinal);
}
