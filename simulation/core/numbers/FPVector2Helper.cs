namespace Draskel.Simulation;

public static class FPVector2Helper
{
    /// <summary>A random point around <c>origin</c>, at least <c>minRadius</c> and at most <c>radius</c> away from it. Draws points until one is neither too
    /// near nor too far.</summary>
    public static FixedVector2 RandomInsideCircle(Frame frame, FixedVector2 origin, Fixed radius, Fixed minRadius)
    {
        while (true)
        {
            var x = frame.RNG.Next(-radius, radius);
            var y = frame.RNG.Next(-radius, radius);
            var distance = new FixedVector2(x, y).Length;
            if (distance <= radius && distance >= minRadius) return origin + new FixedVector2(x, y);
        }
    }
}
