using System.Text.Json;

namespace Draskel.Lockstep;

/// <summary>Something in designers' data that has to be mended, and how. Line 0: the file as a whole.</summary>
public readonly record struct ContentProblem(string File, int Line, string Field, string Text)
{
    /// <summary>True: an asset or a file can't be read at all. Other assets that name it may be reported as well, although nothing is wrong with
    /// them.</summary>
    public bool HidesOthers { get; init; }

    public override string ToString() => $"{File}{(Line > 0 ? $":{Line}" : "")}  {Field}{(Field == "" ? "" : " ")}{Text}";

    /// <summary>The text for an exception that a value has caused. The exception is reported like any other mistake, so that the designer learns in which file
    /// and line the value is.</summary>
    public static string Unforeseen(Exception error) =>
        $"can't be used: {error.GetBaseException().Message} Compare it with others of its kind.";

    /// <summary>The problem of a file that isn't JSON. <c>firstLine</c>: the line at which the text that was read begins.</summary>
    public static ContentProblem NoJson(string file, int firstLine, JsonException error) =>
        new(file, firstLine + (int)(error.LineNumber ?? 0), "",
            error.Message.Contains("trailing comma", StringComparison.Ordinal)
                ? "Nothing follows the last comma before this bracket. Take the comma out."
                : $"The file isn't JSON from here on: a comma, quote or bracket is missing, wrong or too many. ({error.Message.Split(" LineNumber")[0]})")
        {
            HidesOthers = true,
        };
}
