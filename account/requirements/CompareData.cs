namespace Draskel.Accounts;

/// <summary>Compares the chapter that the player is in with <c>Value</c>. <c>Less</c>: he has to be in an earlier chapter.</summary>
public struct CompareData
{
    public enum Comparison { Equal = 0, Greater = 1, Less = 2, GreaterOrEqual = 3, LessOrEqual = 4 }

    public Comparison CompareType;
    public Chapter Value;

    public readonly bool CompareValue(Chapter chapter) => Compare(Story.PlaceOf(chapter), Story.PlaceOf(Value));

    private readonly bool Compare(int value, int other) => CompareType switch
    {
        Comparison.Equal => value == other,
        Comparison.Greater => value > other,
        Comparison.Less => value < other,
        Comparison.GreaterOrEqual => value >= other,
        Comparison.LessOrEqual => value <= other,
        _ => false,
    };
}
