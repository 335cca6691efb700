namespace Draskel.Lockstep;

/// Two numbers that belong together by their names, such as `spawnAmountMin` and `spawnAmountMax`.
internal static class LeastAndMost
{
    /// What the larger number would be called. There needn't be one.
    public static string MostOf(string least) => least.Replace("Min", "Max", StringComparison.Ordinal);

    /// Null: they are in order.
    public static string? Refuse(string leastName, Fixed least, Fixed most) =>
        least > most ? $"is {least}, and {MostOf(leastName)} only {most}. Write the smaller number here." : null;
}
