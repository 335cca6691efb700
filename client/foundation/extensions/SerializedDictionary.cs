namespace Draskel.Client;

/// <summary>A dictionary as a list of pairs, the way it is stored.</summary>
public sealed class SerializedDictionary<TKey, TValue> where TKey : notnull
{
    public List<KeyValuePair<TKey, TValue>> List { get; set; } = [];

    public Dictionary<TKey, TValue> ToDictionary() => new(List);
}
