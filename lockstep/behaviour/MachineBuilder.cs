using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>Turns the texts of a state machine into a <c>MachinePlan</c>, in which states are known by numbers. This happens when the assets are checked and
/// loaded.</summary>
internal sealed class MachineBuilder(StateMachine machine, AssetDatabase assets)
{
    private readonly List<MachineFault> _faults = [], _oversights = [];
    private readonly List<(StateDefinition Source, State State)> _states = [];
    private readonly OrderedDictionary<string, int> _places = [];
    private readonly Dictionary<string, string> _words = [];

    /// <summary>The classes of each state's steps and questions.</summary>
    private readonly List<HashSet<Type>> _kinds = [];
    private List<StateMachine> _family = [];
    private readonly LeafValues _leaves = new(assets);

    public IReadOnlyList<MachineFault> Faults => _faults;

    /// <summary>Mistakes with which the state machine still runs, but not as its designer wants it.</summary>
    public IReadOnlyList<MachineFault> Oversights => _oversights;
    public IReadOnlyList<(string Key, LeafValue Value)> Keys => _leaves.Keys;
    public IReadOnlyList<Condition> Questions => _leaves.Questions;

    private string Initial => _family.Find(static member => member.Initial != "")?.Initial ?? "";

    /// <summary>The state machine that defines a word: this one, or one that it is <c>like</c>.</summary>
    public StateMachine HomeOf(string word) => _family.First(member => member.Words.ContainsKey(word));

    public MachinePlan Build()
    {
        var family = _family = Family();

        // Stops if another state machine, which this one is `like`, is missing. Otherwise, each of the missing words and states would be reported.
        if (_faults.Count > 0) return MachinePlan.Empty;
        foreach (var member in family)
        {
            foreach (var (word, meaning) in member.Words) _words.TryAdd(word, meaning);
            foreach (var state in member.States)
            {
                if (!_places.ContainsKey(state.Name)) Place(state, [], "");
                else if (member == machine) Fault(state.Name, "two states have this name.");
            }
        }

        foreach (var (source, state) in _states)
        {
            _leaves.BeginState();
            state.Enter = Actions(source.Enter);
            state.Tick = Actions(source.Tick);
            state.Exit = Actions(source.Exit);
            state.Next = Transitions(source.Next);
            _kinds.Add(_leaves.Kinds);
        }

        foreach (var (_, state) in _states) CheckNeeds(state);

        _leaves.BeginState();
        Transition[] any = [.. family.SelectMany(member => Transitions(member.Any))];
        foreach (var (_, state) in _states) state.Transitions = TransitionsOutOf(state, any);
        var initial = Target(Initial);
        return _faults.Count > 0 ? MachinePlan.Empty : new MachinePlan([.. _states.Select(pair => pair.State)], any, initial);
    }

    private void CheckNeeds(State state)
    {
        var needs = _kinds[state.Path[^1]]
            .SelectMany(kind => kind.GetCustomAttribute<NeedsAttribute>()?.Leaves ?? [], (kind, need) => (kind, need));
        foreach (var (kind, need) in needs.Where(pair => !state.Path.Any(place => _kinds[place].Contains(pair.need))))
            _oversights.Add(new(state.Name, $"{kind.Name} needs {need.Name} beside it. Add it, as other states with {kind.Name} have it."));
    }

    private Transition[] TransitionsOutOf(State state, Transition[] any)
    {
        // Transitions of groups and of the whole state machine are left out if they lead to the state itself or to a group around it: the agent is there
        // already. A state's own transitions may leave the state and enter it again.
        var around = any.Concat(state.Path[..^1].SelectMany(place => _states[place].State.Next));
        return [.. around.Where(transition => !state.Path.Contains(transition.Target)), .. state.Next];
    }

    /// <summary>This state machine, then the one that it is <c>like</c>, and so on.</summary>
    private List<StateMachine> Family()
    {
        var family = new List<StateMachine> { machine };
        while (family[^1].Like is { } name)
        {
            if (assets.Find<StateMachine>(name) is not { } other || family.Contains(other))
            {
                Fault(name, "like has to name another machine, which isn't like this one itself.");
                break;
            }

            family.Add(other);
        }

        return family;
    }

    private int Place(StateDefinition source, int[] path, string label)
    {
        var place = _states.Count;
        label = source.Label ?? label;
        var state = new State { Name = source.Name, Label = label, Path = [.. path, place] };
        _states.Add((source, state));
        if (!_places.TryAdd(source.Name, place)) Fault(source.Name, "two states have this name.");

        foreach (var child in source.States)
        {
            var first = Place(child, state.Path, label);
            if (state.FirstChild < 0) state.FirstChild = first;
        }

        return place;
    }

    private LeafAction[] Actions(string[] texts) =>
        [.. texts.Select(text => Reader(text, text).ReadAction()).OfType<LeafAction>()];

    private Transition[] Transitions(string[] texts)
    {
        var all = new List<Transition>();
        foreach (var text in texts)
        {
            var arrow = text.LastIndexOf("->", StringComparison.Ordinal);
            if (arrow < 0)
            {
                Fault(text, "a way is written as question -> state.");
                continue;
            }

            if (Reader(text[..arrow], text).ReadCondition() is not { } condition) continue;
            if (all.Count > 0 && all[^1].If is Always)
                _oversights.Add(new(text, "nothing after \"always\" is ever tried. Write that way last."));
            all.Add(new Transition(condition, Target(text[(arrow + 2)..].Trim(), text)));
        }

        return [.. all];
    }

    private int Target(string name, string? text = null)
    {
        if (name == "initial") name = Initial;
        if (_places.TryGetValue(name, out var place)) return place;
        Fault(text ?? name, $"there is no state \"{name}\".{NameSuggestions.Suggest(name, _places.Keys)}");
        return -1;
    }

    private MachineReader Reader(string text, string whole)
    {
        _leaves.Overlooked = advice => _oversights.Add(new(whole, advice, Word));
        return new(text, _words, _leaves, advice => Fault(whole, advice));
    }

    private string? Word => _leaves.Words.TryPeek(out var word) ? word : null;

    private void Fault(string words, string advice) => _faults.Add(new MachineFault(words, advice.TrimEnd(), Word));
}
