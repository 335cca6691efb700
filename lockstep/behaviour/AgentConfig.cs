namespace Draskel.Lockstep;

/// The values by which agents of the same machine differ, one set for each kind of agent.
public sealed class AgentConfig : Asset
{
    private readonly Dictionary<string, AgentValue> _values = [];

    /// Each value by its key, as the designer wrote it: `"WalkSpeed": "0.8"`, `"BiteArea": "bite_area"`.
    public Dictionary<string, string> Values { get; init; } = [];

    /// False when there is no such key or its value is of another type.
    public bool TryGet<T>(string key, out T value) where T : unmanaged
    {
        value = default;
        return _values.TryGetValue(key, out var found) && found.TryRead(out value);
    }

    public override void Loaded(AssetDatabase assets)
    {
        foreach (var (key, text) in Values)
        {
            if (AgentValue.Parse(text) is { } value) _values[key] = value;
        }
    }
}
