namespace Draskel.Simulation;

/// Something that is drawn as often as its weight says.
public record struct FPWeightedValue<T>(T Value, int Weight);

public static class WeightedValueExtensions
{
    /// One value by weight; the last one when all weigh nothing. There must be at least one.
    public static T WeightedRandom<T>(this IReadOnlyList<FPWeightedValue<T>> values, Frame frame)
    {
        var total = 0;
        for (var i = 0; i < values.Count; i++) total += values[i].Weight;

        var (drawn, sum) = (frame.RNG.Next(0, total), 0);
        for (var i = 0; i < values.Count; i++)
        {
            sum += values[i].Weight;
            if (sum > drawn) return values[i].Value;
        }

        return values[^1].Value;
    }
}
