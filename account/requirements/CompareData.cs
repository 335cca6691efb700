namespace Draskel.Accounts;

/// <summary>Compares the chapter that the player is in with <c>Value</c>. <c>LESS</c>: he has to be in an earlier chapter.</summary>
public struct CompareData
{
    public enum CompareType { EQUAL = 0, GREATER = 1, LESS = 2, GREATER_OR_EQUAL = 3, LESS_OR_EQUAL = 4 }

    public CompareType compareType;
    public Chapter Value;

    public readonly bool CompareValue(Chapter chapter) => Compare(Story.PlaceOf(chapter), Story.PlaceOf(Value));

    private readonly bool Compare(int value, int other) => compareType switch
    {
        CompareType.EQUAL => value == other,
        CompareType.GREATER => value > other,
        CompareType.LESS => value < other,
        CompareType.GREATER_OR_EQUAL => value >= other,
        CompareType.LESS_OR_EQUAL => value <= other,
        _ => false,
    };
}
