using System.Text.Json;

namespace Draskel.Lockstep;

/// Something in designers' data that has to be mended, and how. Line 0: the file as a whole.
public readonly record struct ContentProblem(string File, int Line, string Field, string Text)
{
    public override string ToString() => $"{File}{(Line > 0 ? $":{Line}" : "")}  {Field}{(Field == "" ? "" : " ")}{Text}";

    internal static ContentProblem NoJson(string file, int firstLine, JsonException error) =>
        new(file, firstLine + (int)(error.LineNumber ?? 0), "",
            $"The file isn't JSON from here on: {error.Message.Split(" LineNumber")[0]}");
}
