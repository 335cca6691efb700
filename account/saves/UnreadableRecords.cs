using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// Records that this version can't read: they are damaged, of an item that the game no longer knows, or a newer version wrote them.
/// They go back into the save as they stand, among those that can be read.
public sealed class UnreadableRecords
{
    private readonly List<JsonNode> records = [];

    public int Count => records.Count;

    /// Call it before the same part of the save is read again.
    public void Clear() => records.Clear();

    /// Adds the records of another part of the save, to be saved with this one.
    public void Add(UnreadableRecords others) => records.AddRange(others.records);

    /// Reads a record. If `read` fails on it, the record is kept here. Without a result, returns `default`.
    public T? Read<T>(JsonNode? record, Func<JsonNode, T> read)
    {
        if (record == null) return default;
        try
        {
            return read(record);
        }
        catch (Exception)
        {
            records.Add(record.DeepClone());
            return default;
        }
    }

    /// Reads the records of a list one by one. Fails only on something other than a list.
    public List<T> ReadAll<T>(JsonNode? list, Func<JsonNode, T> read)
    {
        var all = new List<T>();
        foreach (var record in list?.AsArray() ?? [])
        {
            var before = Count;
            var one = Read(record, read);
            if (record != null && Count == before) all.Add(one!);
        }
        return all;
    }

    public JsonArray WriteAll(IEnumerable<JsonNode?> others) => new([.. others, .. records.Select(record => record.DeepClone())]);
}
