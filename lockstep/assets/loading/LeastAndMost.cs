namespace Draskel.Lockstep;

/// <summary>Two numbers that belong together by their names, such as <c>spawnAmountMin</c> and <c>spawnAmountMax</c>.</summary>
internal static class LeastAndMost
{
    /// <summary>What the larger number would be called. There needn't be one.</summary>
    public static string MostOf(string least) => least.Replace("Min", "Max", StringComparison.Ordinal);

    /// <summary>Null: they are in order.</summary>
    public static string? Refuse(string leastName, Fixed least, Fixed most) =>
        least > most ? $"is {least}, and {MostOf(leastName)} only {most}. Write the smaller number here." : null;
}
