using Draskel.Lockstep;

namespace Draskel.Online;

/// <summary>A room for which a player asks, or one that exists. The relay sets <c>MaxPlayers</c> itself: it is the same for all rooms.</summary>
public sealed record RoomOptions(string Name, int MaxPlayers)
{
    /// <summary>How many places every room has.</summary>
    public const int Places = 9;

    public IReadOnlyDictionary<string, string> Properties { get; init; } = new Dictionary<string, string>();

    internal void Write(MessageWriter to)
    {
        to.Text(Name).Byte(MaxPlayers).Byte(Properties.Count);
        foreach (var (name, value) in Properties) to.Text(name).Text(value);
    }

    /// <summary>Null: there can't be such a room.</summary>
    internal static RoomOptions? Read(ref MessageReader from)
    {
        var name = from.Text();
        var players = from.Byte();
        var properties = new Dictionary<string, string>();
        for (var left = from.Byte(); left > 0; left--) properties[from.Text()] = from.Text();
        if (from.IsCorrupt || name == "" || !UntrustedText.IsLine(name)) return null;
        return players is < 1 or > TickRecord.MaxSlots ? null : new RoomOptions(name, players) { Properties = properties };
    }
}
