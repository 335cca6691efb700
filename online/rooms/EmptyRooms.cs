namespace Draskel.Online;

/// Rooms without anybody, which wait for those whose line broke. Each holds a frame of its raid, so there can't be any number of them.
internal static class EmptyRooms
{
    private const int Most = 500;

    private static readonly TimeSpan TimeToComeBack = TimeSpan.FromSeconds(60);

    /// Those that wait no longer. Whoever has left several loses his first, or a few accounts could push out everybody's place.
    public static Room[] FindForgotten(IReadOnlyList<Room> rooms, TimeSpan now, int most = Most)
    {
        if (!rooms.Any(room => now - room.EmptySince > TimeToComeBack) && rooms.Count(static room => room.EmptySince != null) <= most) return [];

        var waiting = rooms.Where(room => now - room.EmptySince <= TimeToComeBack).ToArray();
        var places = waiting.SelectMany(static room => room.Session.Awaited).CountBy(static user => user).ToDictionary();
        return
        [
            .. rooms.Where(room => now - room.EmptySince > TimeToComeBack),
            .. waiting.OrderByDescending(room => room.Session.Awaited.Select(user => places[user]).DefaultIfEmpty().Min())
                .ThenBy(static room => room.EmptySince).Take(Math.Max(waiting.Length - most, 0)),
        ];
    }
}
