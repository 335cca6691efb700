namespace Draskel.Online;

/// Rooms without anybody, which wait for those whose line broke. Each holds a frame of its raid, so there can't be any number of them.
internal static class EmptyRooms
{
    private const int Most = 500;

    /// Those that wait no longer. Whoever has left several loses his first, or a few accounts could push out everybody's place.
    public static Room[] FindForgotten(IReadOnlyList<Room> rooms, TimeSpan now, int most = Most)
    {
        var empty = rooms.Where(static room => room.Session.Members.Count == 0).ToArray();
        var kept = empty.Where(room => room.Session.Away.Any(slot => slot.GoneAt >= now)).ToArray();
        if (kept.Length == empty.Length && kept.Length <= most) return [];

        var places = kept.SelectMany(static room => room.Session.Away).CountBy(static slot => slot.UserId).ToDictionary();
        return
        [
            .. empty.Except(kept),
            .. kept.OrderByDescending(room => room.Session.Away.Min(slot => places[slot.UserId]))
                .ThenBy(static room => room.Session.Away.Max(static slot => slot.GoneAt)).Take(Math.Max(kept.Length - most, 0)),
        ];
    }
}
