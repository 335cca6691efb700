namespace Draskel.Lockstep;

/// <summary>Files in this folder of the designers' data describe assets of this class.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class AssetFolderAttribute(string folder) : Attribute
{
    public string Folder { get; } = folder;

    /// <summary>True: decimals become the nearest fixed-point number. False: everything below 1/65536 is cut off, which would shift positions and sizes to one
    /// side.</summary>
    public bool Nearest { get; set; }
}

/// <summary>Assets of this class usually appear in the game only if another asset names them. The tool <c>check</c> lists those that no asset names, except for
/// those that are marked as <c>unlisted</c>.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ByNameAttribute : Attribute;

/// <summary>No rule of the game reads this value. The tool <c>check</c> reports designers' data that sets it, and skills that raise it: players would pay for
/// nothing.</summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class WithoutRuleAttribute : Attribute;

/// <summary>The limits of a number in designers' data: <c>[Allowed(0, 100)]</c>. <c>[Allowed(Above = "0")]</c> keeps an interval from being zero.
/// <para>It can mark fields of assets and components, and the values of a state machine's steps and questions. In a list, a vector or a pair, each number has
/// to be within the limits.</para></summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class AllowedAttribute : Attribute
{
    public AllowedAttribute() { }

    public AllowedAttribute(int from, int to) => (From, To) = ($"{from}", $"{to}");

    /// <summary>The lowest number that is allowed, as decimal text. <c>To</c> is the highest one. A number must be greater than <c>Above</c>.</summary>
    public string? From { get; set; }
    public string? To { get; set; }
    public string? Above { get; set; }

    /// <summary>The value is a pair of numbers: a minimum, then a maximum.</summary>
    public bool IsRange { get; set; }

    /// <summary>The value is in percent. Of the numbers from -1 to 1 only 0 is allowed: a designer who writes 0.5 probably means 50.</summary>
    public bool IsPercent { get; set; }

    /// <summary>Null: the value is allowed. Otherwise, the end of an error message, which says what the value has to be.</summary>
    internal string? Refuse(Fixed value)
    {
        if (Above != null && value <= Fixed.Parse(Above)) return $"has to be above {Above}";
        if (IsPercent && value != 0 && Fixed.Abs(value) <= 1) return "is in percent: write 100 for all and 50 for a half, not 1 and 0.5";
        if (From != null && value < Fixed.Parse(From)) return $"has to be {From} or more";
        return To != null && value > Fixed.Parse(To) ? $"has to be {To} or less" : null;
    }
}
