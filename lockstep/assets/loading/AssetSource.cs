using System.Reflection;
using System.Text;

namespace Draskel.Lockstep;

/// Where an asset is written: in a whole file, or in an entry of a table.
internal sealed record AssetSource(string Name, Type Type, string File, ReadOnlyMemory<byte> FileBytes, Range Part)
{
    /// The field that marks an asset which no other one names, on purpose.
    public const string Unlisted = "Unlisted";

    /// A pattern only lends its values to assets that are `Like` it. Some of its fields may be missing, and the game can't find it.
    public bool IsPattern { get; } = File.EndsWith(".like.json", StringComparison.Ordinal);

    public ReadOnlySpan<byte> Bytes => FileBytes.Span[Part];

    public bool TakesNearest { get; } = Type.GetCustomAttribute<AssetFolderAttribute>(false)?.Nearest ?? false;

    /// A problem at the line in which `atFault` stands, or in which the asset begins if it doesn't stand there.
    public ContentProblem ProblemAt(string atFault, string field, string text) =>
        new(File, LineAt(Math.Max(0, Bytes.IndexOf(Encoding.UTF8.GetBytes(atFault)))), field, text);

    /// The line of a place in `Bytes`, counted from 1.
    public int LineAt(long offset) => FileBytes.Span[..(Part.Start.Value + (int)offset)].Count((byte)'\n') + 1;
}
