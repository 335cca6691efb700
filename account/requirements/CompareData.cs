namespace Draskel.Accounts;

/// A comparison with a fixed number on its right side.
public struct CompareData
{
    public enum CompareType { EQUAL = 0, GREATER = 1, LESS = 2, GREATER_OR_EQUAL = 3, LESS_OR_EQUAL = 4 }

    public CompareType compareType;
    public int Value;

    public readonly bool CompareValue(int value) => compareType switch
    {
        CompareType.EQUAL => value == Value,
        CompareType.GREATER => value > Value,
        CompareType.LESS => value < Value,
        CompareType.GREATER_OR_EQUAL => value >= Value,
        CompareType.LESS_OR_EQUAL => value <= Value,
        _ => false,
    };
}
