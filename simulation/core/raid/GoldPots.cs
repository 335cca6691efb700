namespace Draskel.Simulation;

internal static class GoldPots
{
    /// <summary>How many pots can be created around one place. No raid has more, and a billion would keep a computer busy for ever.</summary>
    private const int Most = 100;

    private static readonly Fixed Nearest = Fixed.Half;

    /// <summary>Creates pots around a place, each of a random kind and turn.</summary>
    public static void Spawn(Frame frame, EntityHandle map, FixedVector3 around, int amount)
    {
        if (frame.GameplaySettings is not { GoldPots.Length: > 0 } settings || frame.MapConfigOf(map) is not { } config) return;
        for (var i = 0; i < Math.Min(amount, Most); i++)
        {
            var place = FPVector2Helper.RandomInsideCircle(frame, around.XZ, 1, Nearest);
            var pot = settings.GoldPots[frame.RNG.Next(0, settings.GoldPots.Length)];
            var yaw = frame.RNG.Next(0, 360);
            config.Spawn(frame, pot, new FixedVector3(place.X, around.Y, place.Y), yaw);
        }
    }
}
