using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>Records that this version can't read: they are damaged, of an item that the game no longer knows, or a newer version wrote them.
/// They go back into the save as they stand, among those that can be read.</summary>
public sealed class UnreadableRecords
{
    private readonly List<JsonNode> _records = [];

    public int Count => _records.Count;

    /// <summary>Call it before the same part of the save is read again.</summary>
    public void Clear() => _records.Clear();

    /// <summary>Adds the records of another part of the save, to be saved with this one.</summary>
    public void Add(UnreadableRecords others) => _records.AddRange(others._records);

    /// <summary>Reads a record with <c>read</c>. If that fails, the record is kept here, and the result is <c>default</c>. It is also <c>default</c> if there
    /// is no record.</summary>
    public T? Read<T>(JsonNode? record, Func<JsonNode, T> read)
    {
        if (record == null) return default;
        try
        {
            return read(record);
        }
        catch (Exception)
        {
            _records.Add(record.DeepClone());
            return default;
        }
    }

    /// <summary>Reads the records of a list one by one. Fails only on something other than a list.</summary>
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

    public JsonArray WriteAll(IEnumerable<JsonNode?> others) => new([.. others, .. _records.Select(record => record.DeepClone())]);
}
