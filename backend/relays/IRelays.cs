namespace Draskel.Backend;

[GenerateSerializer, Immutable]
public sealed record Place(
    [property: Id(0)] string Region, [property: Id(1)] string Address, [property: Id(2)] int Port, [property: Id(3)] bool IsBeside = false)
{
    public static Place Of(Region region) => new(region.Code, region.Address, region.Port);
    public Region ToRegion() => new(Region, Address, Port, IsBeside);
}

/// <summary>The directory of relays and the rooms that they hold. Each relay announces its rooms every second, so nothing is stored.</summary>
public interface IRelays : IGrainWithIntegerKey
{
    /// <summary>Says which rooms a relay holds. Returns whether another living host also has a relay at this address and port.
    /// <c>host</c>: empty for a relay that runs on its own.</summary>
    Task<bool> Announce(Place relay, string[] rooms, Guid host = default);

    /// <summary>Whether a player is in a raid, on his way into one, or may come back to one.</summary>
    Task<bool> HasRooms();

    /// <summary>One relay of each region.</summary>
    Task<Place[]> List();

    /// <summary>The relay that holds the room, or will hold it. Null: there is no relay, or the room is new and <c>mayPlace</c> is false.
    /// <c>isAgreed</c>: all players of the room have asked for this region. A player who has opened the room at a relay elsewhere stays alone there.</summary>
    Task<Place?> Find(string room, string region, bool mayPlace, bool isAgreed = false);
}
