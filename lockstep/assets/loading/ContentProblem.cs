using System.Text.Json;

namespace Draskel.Lockstep;

/// Something in designers' data that has to be mended, and how. Line 0: the file as a whole.
public readonly record struct ContentProblem(string File, int Line, string Field, string Text)
{
    /// Something here can't be read at all. Whatever names it is told too, though nothing is wrong there.
    public bool HidesOthers { get; init; }

    public override string ToString() => $"{File}{(Line > 0 ? $":{Line}" : "")}  {Field}{(Field == "" ? "" : " ")}{Text}";

    /// What to say where a rule itself failed over the data. It never ends the program: whoever wrote the data has to hear where.
    public static string Unforeseen(Exception error) =>
        $"can't be used: {error.GetBaseException().Message} Compare it with others of its kind.";

    internal static ContentProblem NoJson(string file, int firstLine, JsonException error) =>
        new(file, firstLine + (int)(error.LineNumber ?? 0), "",
            error.Message.Contains("trailing comma", StringComparison.Ordinal)
                ? "Nothing follows the last comma before this bracket. Take the comma out."
                : $"The file isn't JSON from here on: a comma, quote or bracket is missing, wrong or too many. ({error.Message.Split(" LineNumber")[0]})")
        {
            HidesOthers = true,
        };
}
