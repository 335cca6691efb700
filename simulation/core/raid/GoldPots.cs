namespace Draskel.Simulation;

internal static class GoldPots
{
    private static readonly Fixed Nearest = Fixed.Half;

    /// So many pots around a place, each of a kind and turn drawn for it.
    public static void Spawn(Frame frame, EntityHandle map, FixedVector3 around, int amount)
    {
        if (frame.GameplaySettings is not { GoldPots.Length: > 0 } settings || frame.MapConfigOf(map) is not { } config) return;
        for (var i = 0; i < amount; i++)
        {
            var place = FPVector2Helper.RandomInsideCircle(frame, around.XZ, 1, Nearest);
            var pot = settings.GoldPots[frame.RNG.Next(0, settings.GoldPots.Length)];
            var yaw = frame.RNG.Next(0, 360);
            config.Spawn(frame, pot, new FixedVector3(place.X, around.Y, place.Y), yaw);
        }
    }
}
