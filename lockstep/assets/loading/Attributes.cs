namespace Draskel.Lockstep;

/// Files in this folder of the designers' data describe assets of this class.
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AssetFolderAttribute(string folder) : Attribute
{
    public string Folder { get; } = folder;

    /// Decimals become the nearest fixed numbers instead of those below: right for places and sizes, which a cut would shift to one side.
    public bool Nearest { get; set; }
}

/// Assets of this class only come into the game where another one names them. `check` lists those that are named nowhere.
[AttributeUsage(AttributeTargets.Class)]
public sealed class ByNameAttribute : Attribute;

/// No rule reads this value. `check` refuses it in designers' data, and a skill that raises it: players would pay for nothing.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class WithoutRuleAttribute : Attribute;

/// What a number in designers' data may be: `[Allowed(0, 100)]`. `[Allowed(Above = "0")]` keeps an interval from being zero.
/// It stands beside fields of assets, of components, and of machines' steps and questions. In a list, a vector or a pair it holds for each number.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AllowedAttribute : Attribute
{
    public AllowedAttribute() { }

    public AllowedAttribute(int from, int to) => (From, To) = ($"{from}", $"{to}");

    /// These limits are decimal text.
    public string? From { get; set; }
    public string? To { get; set; }
    public string? Above { get; set; }

    /// The value is a pair: the least, then the most.
    public bool IsRange { get; set; }

    /// The value is in percent. From -1 to 1 only 0 is allowed: with 0.5 the designer probably means a half.
    public bool IsPercent { get; set; }

    /// Null: the value is fine. Otherwise, what it has to be.
    internal string? Refuse(Fixed value)
    {
        if (Above != null && value <= Fixed.Parse(Above)) return $"has to be above {Above}";
        if (IsPercent && value != 0 && Fixed.Abs(value) <= 1) return "is in percent: write 100 for all and 50 for a half, not 1 and 0.5";
        if (From != null && value < Fixed.Parse(From)) return $"has to be {From} or more";
        return To != null && value > Fixed.Parse(To) ? $"has to be {To} or less" : null;
    }
}
