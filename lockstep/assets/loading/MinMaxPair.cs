namespace Draskel.Lockstep;

/// <summary>Two numbers that belong together by their names, such as <c>SpawnAmountMin</c> and <c>SpawnAmountMax</c>.</summary>
internal static class MinMaxPair
{
    /// <summary>The name of the maximum that belongs to this minimum. There may be no field of that name.</summary>
    public static string MostOf(string least) => least.Replace("Min", "Max", StringComparison.Ordinal);

    /// <summary>Null: the minimum isn't greater than the maximum. Otherwise, the end of an error message.</summary>
    public static string? Refuse(Fixed least, string mostName, Fixed most) =>
        least > most ? $"is {least}, and {mostName} only {most}. Write the smaller number here." : null;
}
