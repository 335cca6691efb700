namespace Draskel.Lockstep;

/// <summary>Files in this folder of the designers' data describe assets of this class.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AssetFolderAttribute(string folder) : Attribute
{
    public string Folder { get; } = folder;

    /// <summary>Decimals become the nearest fixed numbers instead of those below: right for places and sizes, which a cut would shift to one side.</summary>
    public bool Nearest { get; set; }
}

/// <summary>Assets of this class only come into the game where another one names them. <c>check</c> lists those that are named nowhere.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ByNameAttribute : Attribute;

/// <summary>No rule reads this value. <c>check</c> refuses it in designers' data, and a skill that raises it: players would pay for nothing.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class WithoutRuleAttribute : Attribute;

/// <summary>What a number in designers' data may be: <c>[Allowed(0, 100)]</c>. <c>[Allowed(Above = "0")]</c> keeps an interval from being zero.
/// It stands beside fields of assets, of components, and of machines' steps and questions. In a list, a vector or a pair it holds for each number.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AllowedAttribute : Attribute
{
    public AllowedAttribute() { }

    public AllowedAttribute(int from, int to) => (From, To) = ($"{from}", $"{to}");

    /// <summary>These limits are decimal text.</summary>
    public string? From { get; set; }
    public string? To { get; set; }
    public string? Above { get; set; }

    /// <summary>The value is a pair: the least, then the most.</summary>
    public bool IsRange { get; set; }

    /// <summary>The value is in percent. From -1 to 1 only 0 is allowed: with 0.5 the designer probably means a half.</summary>
    public bool IsPercent { get; set; }

    /// <summary>Null: the value is fine. Otherwise, what it has to be.</summary>
    internal string? Refuse(Fixed value)
    {
        if (Above != null && value <= Fixed.Parse(Above)) return $"has to be above {Above}";
        if (IsPercent && value != 0 && Fixed.Abs(value) <= 1) return "is in percent: write 100 for all and 50 for a half, not 1 and 0.5";
        if (From != null && value < Fixed.Parse(From)) return $"has to be {From} or more";
        return To != null && value > Fixed.Parse(To) ? $"has to be {To} or less" : null;
    }
}
