using System.Reflection;
using System.Text;

namespace Draskel.Lockstep;

/// <summary>Where an asset is written: in a whole file, or in an entry of a table.</summary>
internal sealed record AssetSource(string Name, Type Type, string File, ReadOnlyMemory<byte> FileBytes, Range Part)
{
    /// <summary>The field that marks an asset as left out on purpose: it isn't reported, although no other asset names it.</summary>
    public const string Unlisted = "unlisted";

    /// <summary>The field that names the asset whose values this one begins with.</summary>
    public const string Like = "like";

    /// <summary>True: the file is a pattern, which only lends its values to assets that are <c>like</c> it. Some of its fields may be missing, and the game
    /// can't find it.</summary>
    public bool IsPattern { get; } = File.EndsWith(".like.json", StringComparison.Ordinal);

    public ReadOnlySpan<byte> Bytes => FileBytes.Span[Part];

    public bool TakesNearest { get; } = Type.GetCustomAttribute<AssetFolderAttribute>(false)?.Nearest ?? false;

    /// <summary>Makes a problem that names the line in which the text <c>atFault</c> stands. If the asset doesn't contain that text, the problem names the
    /// asset's first line.</summary>
    public ContentProblem ProblemAt(string atFault, string field, string text)
    {
        var place = PlaceOf(atFault);

        // A field in quotes, by its name in the code.
        if (place < 0 && atFault is ['"', .. var name, '"']) place = PlaceOf($"\"{FieldNames.KeyOf(name)}\"");
        return new(File, LineAt(Math.Max(0, place)), FieldNames.PathOf(Type, field), FieldNames.InText(Type, text));

        int PlaceOf(string words) => Bytes.IndexOf(Encoding.UTF8.GetBytes(words));
    }

    /// <summary>The number of the file's line, from 1 on, that holds the byte <c>offset</c> of <c>Bytes</c>.</summary>
    public int LineAt(long offset) => FileBytes.Span[..(Part.Start.Value + (int)offset)].Count((byte)'\n') + 1;
}
