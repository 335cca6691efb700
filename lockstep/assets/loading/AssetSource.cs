using System.Reflection;
using System.Text;

namespace Draskel.Lockstep;

/// <summary>Where an asset is written: in a whole file, or in an entry of a table.</summary>
internal sealed record AssetSource(string Name, Type Type, string File, ReadOnlyMemory<byte> FileBytes, Range Part)
{
    /// <summary>The field that marks an asset which no other one names, on purpose.</summary>
    public const string Unlisted = "Unlisted";

    /// <summary>A pattern only lends its values to assets that are <c>Like</c> it. Some of its fields may be missing, and the game can't find it.</summary>
    public bool IsPattern { get; } = File.EndsWith(".like.json", StringComparison.Ordinal);

    public ReadOnlySpan<byte> Bytes => FileBytes.Span[Part];

    public bool TakesNearest { get; } = Type.GetCustomAttribute<AssetFolderAttribute>(false)?.Nearest ?? false;

    /// <summary>A problem at the line in which <c>atFault</c> stands, or in which the asset begins if it doesn't stand there.</summary>
    public ContentProblem ProblemAt(string atFault, string field, string text) =>
        new(File, LineAt(Math.Max(0, Bytes.IndexOf(Encoding.UTF8.GetBytes(atFault)))), field, text);

    /// <summary>The line of a place in <c>Bytes</c>, counted from 1.</summary>
    public int LineAt(long offset) => FileBytes.Span[..(Part.Start.Value + (int)offset)].Count((byte)'\n') + 1;
}
