namespace Draskel.Lockstep;

/// <summary>The designer's form of a component that gives an entity a state machine.</summary>
public interface IAgentPrototype
{
    AssetGuid Machine { get; }
    AssetGuid Config { get; }
}

/// <summary>The values in which kinds of agents with the same state machine differ, such as how fast they turn.</summary>
[AssetFolder("agents"), ByName]
public sealed class AgentConfig : Asset, IChecked
{
    private readonly Dictionary<string, AgentValue> _values = [];

    /// <summary>Each value by its key, as the designer wrote it: <c>"WalkSpeed": "0.8"</c>, <c>"BiteArea": "bite_area"</c>.</summary>
    public OrderedDictionary<string, string> Values { get; init; } = [];

    /// <summary>False when there is no such key or its value is of another type.</summary>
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

    public void Check(CheckReport report)
    {
        foreach (var (key, text) in Values)
        {
            var field = $"{nameof(Values)}.{key}";
            var names = report.Assets.All.Select(asset => asset.Name);
            if (AgentValue.Parse(text) is not { } value)
                report.Problem(field, $"is \"{text}\". Write a number, true, false, (1, 2), (1, 2, 3) or the name of an asset.");
            else if (value.IsAsset && report.Assets.Find<Asset>(text) == null)
                report.Problem(field, $"names \"{text}\", which doesn't exist.{NameSuggestions.Suggest(text, names)}");
        }

        foreach (var machine in MachinesWith(report.Assets))
        {
            if (machine.Keys == null) machine.Loaded(report.Assets);
            foreach (var (key, value) in machine.Keys!.DistinctBy(key => key.Key)) CheckKey(key, value, machine, report);
        }
    }

    /// <summary>The state machines of all entities with this configuration.</summary>
    private IEnumerable<StateMachine> MachinesWith(AssetDatabase assets) => assets.All.OfType<EntityPrototype>()
        .SelectMany(prototype => prototype.Components.OfType<IAgentPrototype>())
        .Where(agent => agent.Config == Id).Select(agent => assets.Find<StateMachine>(agent.Machine)).OfType<StateMachine>().Distinct();

    private void CheckKey(string key, LeafValue value, StateMachine machine, CheckReport report)
    {
        if (!Values.TryGetValue(key, out var text))
            report.Problem(nameof(Values),
                $"has no \"{key}\", and {machine.Name} takes {value.Use} from it. Add {LeafCatalogue.Describe(value.Type)}.");
        else if (AgentValue.Parse(text) is { } known && !(known.IsAsset && report.Assets.Find<Asset>(text) == null)
            && value.Refuse(text, report.Assets) is { } refusal)
            report.Problem($"{nameof(Values)}.{key}", $"doesn't fit {machine.Name}: {refusal}");
    }
}
