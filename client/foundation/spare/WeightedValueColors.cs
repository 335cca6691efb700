namespace Draskel.Client;

/// <summary>Colours for the rows of a designer's table.</summary>
public static class WeightedValueColors
{
    private static readonly Gradient RareToCommon = new(new(0, new(255, 128, 128)), new(.5f, new(255, 235, 4)), new(1, new(0, 255, 0)));

    public static Color GetQualityColor<T>(this Generation.WeightedValue<T> row) => Color.White;

    public static Color GetPercentColor<T>(this Generation.WeightedValue<T> row) =>
        row.Percent > 0 ? RareToCommon.At(row.Percent / 100) : Color.White;
}
