namespace Draskel.Lockstep;

/// <summary>Access to a dictionary in a frame: a list of pairs, in the order in which their keys were added. Only for few keys, since they are searched one
/// after the other.</summary>
public readonly ref struct FrameDictionary<TKey, TValue> where TKey : unmanaged, IEquatable<TKey> where TValue : unmanaged
{
    internal FrameDictionary(FrameList<HeapPair<TKey, TValue>> pairs) => Pairs = pairs;

    /// <summary>Keys and values in the order in which the keys were added.</summary>
    public FrameList<HeapPair<TKey, TValue>> Pairs { get; }

    public int Count => Pairs.Count;

    public bool ContainsKey(TKey key) => IndexOf(key) >= 0;

    public bool TryGetValue(TKey key, out TValue value)
    {
        var index = IndexOf(key);
        value = index < 0 ? default : Pairs[index].Value;
        return index >= 0;
    }

    /// <summary>False when the key is there already; the old value stays.</summary>
    public bool TryAdd(TKey key, TValue value)
    {
        if (ContainsKey(key)) return false;
        Pairs.Add(new HeapPair<TKey, TValue> { Key = key, Value = value });
        return true;
    }

    public bool Remove(TKey key)
    {
        var index = IndexOf(key);
        if (index >= 0) Pairs.RemoveAt(index);
        return index >= 0;
    }

    private int IndexOf(TKey key)
    {
        for (var i = 0; i < Pairs.Count; i++)
        {
            if (Pairs[i].Key.Equals(key)) return i;
        }

        return -1;
    }
}
