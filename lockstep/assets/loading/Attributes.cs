namespace Draskel.Lockstep;

/// Files in this folder of the designers' data describe assets of this class.
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AssetFolderAttribute(string folder) : Attribute
{
    public string Folder { get; } = folder;

    /// Decimals become the nearest fixed numbers instead of those below: right for places and sizes, which a cut would shift to one side.
    public bool Nearest { get; set; }
}

/// Such assets only count where another one names them, and `check` tells which are forgotten.
[AttributeUsage(AttributeTargets.Class)]
public sealed class ByNameAttribute : Attribute;

/// No rule reads it. `check` refuses it in designers' data, and a skill that raises it: somebody would wait for what never comes.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class WithoutRuleAttribute : Attribute;

/// What a number in designers' data may be: `[Allowed(0, 100)]`. `[Allowed(Above = "0")]` keeps an interval from being zero.
/// A component has them beside its fields, and a machine's step or question beside its values. In a list, a place or a pair they hold for each number.
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AllowedAttribute : Attribute
{
    public AllowedAttribute() { }

    public AllowedAttribute(int from, int to) => (From, To) = ($"{from}", $"{to}");

    /// Decimal text.
    public string? From { get; set; }
    public string? To { get; set; }
    public string? Above { get; set; }

    /// A pair from the least to the most.
    public bool IsRange { get; set; }

    /// Who writes one or less means a share, also below zero.
    public bool IsPercent { get; set; }

    /// None when the value is fine, else what it has to be.
    internal string? Refuse(Fixed value)
    {
        if (Above != null && value <= Fixed.Parse(Above)) return $"has to be above {Above}";
        if (IsPercent && value != 0 && Fixed.Abs(value) <= 1) return "is in percent: write 100 for all and 50 for a half, not 1 and 0.5";
        if (From != null && value < Fixed.Parse(From)) return $"has to be {From} or more";
        return To != null && value > Fixed.Parse(To) ? $"has to be {To} or less" : null;
    }
}
