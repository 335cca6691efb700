using System.Reflection;
using System.Text;

namespace Draskel.Lockstep;

/// Where an asset stands: a whole file, or an entry of a table.
internal sealed record AssetSource(string Name, Type Type, string File, ReadOnlyMemory<byte> FileBytes, Range Part)
{
    /// What an asset says that nobody else names on purpose.
    public const string Unlisted = "Unlisted";

    /// Only there for others to be like it: some of its fields may be missing, and nobody finds it.
    public bool IsPattern { get; } = File.EndsWith(".like.json", StringComparison.Ordinal);

    public ReadOnlySpan<byte> Bytes => FileBytes.Span[Part];

    public bool TakesNearest { get; } = Type.GetCustomAttribute<AssetFolderAttribute>(false)?.Nearest ?? false;

    /// Where these words stand, or else where the asset begins.
    public ContentProblem ProblemAt(string atFault, string field, string text) =>
        new(File, LineAt(Math.Max(0, Bytes.IndexOf(Encoding.UTF8.GetBytes(atFault)))), field, text);

    /// The line of a place in `Bytes`, counted from 1.
    public int LineAt(long offset) => FileBytes.Span[..(Part.Start.Value + (int)offset)].Count((byte)'\n') + 1;
}
