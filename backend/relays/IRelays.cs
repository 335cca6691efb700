namespace Draskel.Backend;

[GenerateSerializer, Immutable]
public sealed record Place(
    [property: Id(0)] string Region, [property: Id(1)] string Address, [property: Id(2)] int Port, [property: Id(3)] bool IsBeside = false)
{
    public static Place Of(Region region) => new(region.Code, region.Address, region.Port);
    public Region ToRegion() => new(Region, Address, Port, IsBeside);
}

/// Which relay holds which room. The relays know best, so they say it every second, and nothing is stored.
public interface IRelays : IGrainWithIntegerKey
{
    /// Gives back whether another living host, too, says that this is its own. `host`: none for a relay that runs on its own.
    Task<bool> Announce(Place relay, string[] rooms, Guid host = default);

    /// Somebody is in a raid, on his way there, or may come back to one.
    Task<bool> HasRooms();

    /// One of each region.
    Task<Place[]> List();

    /// Where the room is, or will be. None: no relay is there, or it is up to somebody else to choose one. Agreed: all who may come have asked
    /// for this region, and whoever has opened the room elsewhere stays alone there.
    Task<Place?> Find(string room, string region, bool mayPlace, bool isAgreed = false);
}
