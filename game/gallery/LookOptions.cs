using System.Globalization;
using Draskel.Engine.Rendering;

namespace Draskel.Client.Gallery;

internal enum Mode { List, Play, Picture, Measure, Contrast, Album, Sounds }

/// <summary>The options of <c>look</c>: what it shows, and how.</summary>
internal sealed record LookOptions
{
    public Mode Mode { get; private init; }

    /// <summary>The name of a scene or a sound. With <c>Mode.Album</c>: how the names of its pictures begin.</summary>
    public string Name { get; private init; } = "";

    /// <summary>The file or folder to write.</summary>
    public string Target { get; private init; } = "";
    public Quality Quality { get; private init; } = Quality.Full;

    /// <summary>How large the picture of a scene made of nodes becomes, in pixels.</summary>
    public (int Width, int Height) Size { get; private init; } = (1600, 900);

    /// <summary>True: a map's picture also marks spawn points, exits, loot and other things that its designer has placed there.</summary>
    public bool HasMarks { get; private init; }

    /// <summary>How many seconds after the scene's start its picture is taken. Null: after a second, or once the scene has loaded and its script is
    /// over.</summary>
    public float? Time { get; private init; }

    public static LookOptions Read(ReadOnlySpan<string> words)
    {
        var request = new LookOptions();
        while (words.Length > 0) request = request.With(ref words);
        return request;
    }

    private LookOptions With(ref ReadOnlySpan<string> words)
    {
        var option = Next(ref words);
        return option switch
        {
            "--picture" => this with { Mode = Mode.Picture, Target = Next(ref words, after: option) },
            "--album" => this with { Mode = Mode.Album, Target = Next(ref words, after: option) },
            "--sounds" => this with { Mode = Mode.Sounds, Target = Next(ref words, after: option) },
            "--time" => this with { Time = ReadSeconds(Next(ref words, after: option)) },
            "--size" => this with { Size = ReadSize(Next(ref words, after: option)) },
            "--marks" => this with { HasMarks = true },
            "--measure" => this with { Mode = Mode.Measure },
            "--contrast" => this with { Mode = Mode.Contrast },
            "--cheap" => this with { Quality = Quality.Cheap },
            ['-', ..] => throw new ArgumentException($"There is no option \"{option}\". \"look\" alone lists them all."),
            _ => this with { Name = option, Mode = Mode == Mode.List ? Mode.Play : Mode },
        };
    }

    private static (int Width, int Height) ReadSize(string text)
    {
        const int largest = 8192;
        var sides = text.Split('x');
        return sides.Length == 2 && int.TryParse(sides[0], out var width) && int.TryParse(sides[1], out var height)
            && width is > 0 and <= largest && height is > 0 and <= largest ? (width, height)
            : throw new ArgumentException($"\"{text}\" is no size. Write it like 1280x720, up to {largest} each way.");
    }

    private static float ReadSeconds(string text) =>
        float.TryParse(text, CultureInfo.InvariantCulture, out var seconds) && seconds >= 0 ? seconds
            : throw new ArgumentException($"\"{text}\" is no time. Write the seconds, like 2.5.");

    private static string Next(ref ReadOnlySpan<string> words, string after = "")
    {
        if (words.Length == 0) throw new ArgumentException($"Something is missing after {after}.");
        var word = words[0];
        words = words[1..];
        return word;
    }
}
