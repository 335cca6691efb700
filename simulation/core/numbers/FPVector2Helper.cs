namespace Draskel.Simulation;

public static class FPVector2Helper
{
    /// <summary>A random point between two distances from the origin. Draws until one fits.</summary>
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
