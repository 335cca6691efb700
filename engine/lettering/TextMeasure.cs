using System.Numerics;

namespace Draskel.Engine.Lettering;

/// <summary>How much room letters take, in canvas units.</summary>
public static class TextMeasure
{
    /// <summary>How far it is from one line to the next, as a share of the text's size.</summary>
    public const float LineStep = 1.25f;

    /// <summary>The width of one line without tags.</summary>
    public static float Width(TextStyle style, ReadOnlySpan<char> text)
    {
        float width = 0;
        var before = 0;
        foreach (var letter in text.EnumerateRunes())
        {
            width += Advance(style, before, letter.Value);
            before = letter.Value;
        }
        return width;
    }

    /// <summary>Cuts one line without tags where the room ends, and puts "…" there. <c>kept</c>: a text that follows the line and is never cut.</summary>
    public static string Cut(TextStyle style, string text, float room, string kept = "")
    {
        if (Width(style, text + kept) <= room) return text + kept;
        room -= Width(style, "…" + kept);
        var before = 0;
        var length = 0;
        foreach (var letter in text.EnumerateRunes())
        {
            room -= Advance(style, before, letter.Value);
            if (room < 0) break;
            before = letter.Value;
            length += letter.Utf16SequenceLength;
        }
        return $"{text.AsSpan(0, length)}…{kept}";
    }

    /// <summary>Cuts each word that is wider than a line, such as a long name: lines break between words only. For text without tags.</summary>
    public static string CutWords(TextStyle style, string text, float room) =>
        string.Join(' ', text.Split(' ').Select(word => Cut(style, word, room)));

    /// <summary>The size of all lines of a text together. The text may have tags.</summary>
    public static Vector2 Size(TextStyle style, ReadOnlySpan<char> text, float room = float.PositiveInfinity)
    {
        float width = 0, top = 0, height = style.Size;
        var reader = new RichText(text, style, default);
        while (reader.NextLine(room, out var line))
        {
            width = MathF.Max(width, line.Width);
            height = top + line.Height;
            top += LineStep * line.Height;
            reader.Skip(line.Count);
        }
        return new(width, height);
    }

    /// <summary>How far it is from one letter to the next, in canvas units.</summary>
    public static float Advance(TextStyle style, int before, int codepoint)
    {
        if (codepoint == '\n') return 0;
        return (Kern(style.Face, before, codepoint) + Fonts.Of(style.Face).Advance(codepoint)) * style.Size;
    }

    public static float Kern(FontFace face, int before, int codepoint) =>
        before == 0 || face == FontFace.Icons ? 0 : Fonts.Of(face).Kern(before, codepoint);
}

/// <summary>A measured line of text. <c>Count</c>: how many letters it has. <c>Height</c>: the height of its tallest letter.</summary>
public readonly record struct TextLine(int Count, float Width, float Height);
