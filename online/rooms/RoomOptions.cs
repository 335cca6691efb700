using Draskel.Lockstep;

namespace Draskel.Online;

/// A room as somebody asks for it, or as it is. How many get in isn't up to whoever comes first: it is the same for all.
public sealed record RoomOptions(string Name, int MaxPlayers)
{
    /// In every room.
    public const int Places = 9;

    public IReadOnlyDictionary<string, string> Properties { get; init; } = new Dictionary<string, string>();

    internal void Write(MessageWriter to)
    {
        to.Text(Name).Byte(MaxPlayers).Byte(Properties.Count);
        foreach (var (name, value) in Properties) to.Text(name).Text(value);
    }

    /// None for a room that can't be.
    internal static RoomOptions? Read(ref MessageReader from)
    {
        var (name, players) = (from.Text(), from.Byte());
        var properties = new Dictionary<string, string>();
        for (var left = from.Byte(); left > 0; left--) properties[from.Text()] = from.Text();
        return from.IsCorrupt || name == "" || !ForeignText.IsLine(name) || players is < 1 or > TickRecord.MaxSlots
            ? null
            : new RoomOptions(name, players) { Properties = properties };
    }
}
