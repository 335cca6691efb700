namespace Draskel.Online;

/// <summary>Rooms without players, which wait for those whose connection broke. Each holds a frame of its raid, so their number is limited.</summary>
internal static class EmptyRooms
{
    private const int Most = 500;

    /// <summary>Returns the empty rooms that have waited long enough. If there are more than <c>most</c> empty rooms, it also returns those whose time ends
    /// first, so that <c>most</c> are left.</summary>
    public static Room[] FindForgotten(IReadOnlyList<Room> rooms, TimeSpan now, int most = Most)
    {
        var empty = rooms.Where(static room => room.Session.Members.Count == 0).OrderBy(End).ToArray();
        return [.. empty.Where((room, i) => End(room) < now || i < empty.Length - most)];
    }

    private static TimeSpan End(Room room) => room.Session.Away.Max(static slot => slot.GoneAt) ?? default;
}
