using System.Text.Json;

namespace Draskel.Client;

/// <summary>What players can call out to each other, in place of a chat: how it looks, and how a man and a woman say it.</summary>
public sealed record BarkData(BarkType Type, SquadCall Look, Clip[] MaleAudioClips, Clip[] FemaleAudioClips)
{
    /// <summary>All calls, in the order of <c>BarkType</c>.</summary>
    public static IReadOnlyList<BarkData> All { get; } = [.. Enum.GetValues<BarkType>().Select(Of)];

    private static BarkData Of(BarkType type)
    {
        var voice = $"bark.{JsonNamingPolicy.SnakeCaseLower.ConvertName($"{type}")}";
        return new(type, SquadCallPanel.Barks[(int)type], [new($"{voice}.male")], [new($"{voice}.female")]);
    }
}
