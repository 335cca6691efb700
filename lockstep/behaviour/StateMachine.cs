namespace Draskel.Lockstep;

/// <summary>What a kind of agent does, as designers write it: states with their steps, and the transitions between them.</summary>
[AssetFolder("machines"), ByName]
public sealed class StateMachine : Asset, IChecked
{
    /// <summary>Another state machine, whose words, transitions and states this one has, too. A state of this one replaces the other's state of the same
    /// name.</summary>
    public string? Like { get; init; }

    /// <summary>Names for steps, questions and lists of values that come up often: <c>"Face":
    /// "RotateTowardMoveDirection(RotationSpeed=$TurnSpeed)"</c>.</summary>
    public OrderedDictionary<string, string> Words { get; init; } = [];

    /// <summary>The state in which agents start. Transitions can lead to it by the name <c>initial</c>. Empty: the initial state of the state machine that this
    /// one is <c>like</c>.</summary>
    public string Initial { get; init; } = "";

    /// <summary>Transitions out of all states except the one to which they lead: <c>"IsDead -&gt; Dead"</c>. They are tried first.</summary>
    public string[] Any { get; init; } = [];

    public StateDefinition[] States { get; init; } = [];

    /// <summary>The form in which agents run the state machine. Empty: it has faults, or isn't loaded yet.</summary>
    internal MachinePlan Plan { get; private set; } = MachinePlan.Empty;

    /// <summary>The mistakes with which the state machine can't run, each with the text that contains it.</summary>
    public IReadOnlyList<MachineFault> Faults { get; private set; } = [];

    /// <summary>The keys and kinds of the values that agents' configurations need for this state machine. Null: it isn't loaded yet.</summary>
    internal IReadOnlyList<(string Key, LeafValue Value)>? Keys { get; private set; }

    /// <summary>All questions that the transitions name, except <c>always</c> and <c>event</c>. Includes those taken over from the state machine that this one
    /// is <c>like</c>.</summary>
    public IReadOnlyList<Condition> Questions { get; private set; } = [];

    /// <summary>The first step of this kind in any state, with the values that the designer gave it. Null: there is none.</summary>
    public T? Find<T>() where T : LeafAction =>
        Plan.States.SelectMany(state => state.Steps).OfType<T>().FirstOrDefault();

    /// <summary>The names of this state machine's own states that no agent ever enters, because no transition leads there.</summary>
    internal IEnumerable<string> FindUnreached()
    {
        int[] targets = [Plan.Initial, .. Plan.Any.Concat(Plan.States.SelectMany(state => state.Next)).Select(transition => transition.Target)];
        var reached = new HashSet<int>();
        foreach (var target in targets.Where(target => target >= 0))
        {
            // An agent that enters a state also enters the groups around it, and an agent that enters a group also enters the group's first state.
            reached.UnionWith(Plan.States[target].Path);
            for (var first = Plan.States[target].FirstChild; first >= 0; first = Plan.States[first].FirstChild) reached.Add(first);
        }

        return NamesOf(States).Except(reached.Select(place => Plan.States[place].Name));

        static IEnumerable<string> NamesOf(StateDefinition[] states) => states.SelectMany(state => NamesOf(state.States).Prepend(state.Name));
    }

    public override void Loaded(AssetDatabase assets) => Build(assets);

    public void Check(CheckReport report)
    {
        var builder = Build(report.Assets);
        (string Field, string Text)[] own = [(nameof(Initial), Initial), .. Texts(nameof(Any), Any), .. Texts(nameof(States), States)];

        var faults = builder.Faults.Concat(builder.Oversights).Distinct().ToArray();
        if (faults.Length == 0) return;

        // Leaves out the faults of the state machine that this one is `like`: they are reported for that one. A fault in an entry of `Words` is reported once,
        // where the entry is defined.
        var other = Like == null || Like == Name ? null : report.Assets.Find<StateMachine>(Like)?.Build(report.Assets);
        foreach (var fault in faults.Except(other?.Faults.Concat(other.Oversights) ?? []))
        {
            if (fault.Word is { } word) report.ProblemIn(builder.HomeOf(word), $"\"{word}\"", $"{nameof(Words)}.{word}", fault.Advice);
            else report.Problem(own.FirstOrDefault(text => text.Text == fault.Words).Field ?? "", fault.ToString());
        }
    }

    private MachineBuilder Build(AssetDatabase assets)
    {
        var builder = new MachineBuilder(this, assets);
        Plan = builder.Build();
        Faults = builder.Faults;
        Keys = builder.Keys;
        Questions = builder.Questions;
        return builder;
    }

    private static IEnumerable<(string, string)> Texts(string field, string[] texts) => texts.Select((text, i) => ($"{field}[{i}]", text));

    private static IEnumerable<(string, string)> Texts(string field, StateDefinition[] states) =>
        states.SelectMany((state, i) => Texts($"{field}[{i}]", state));

    private static IEnumerable<(string, string)> Texts(string field, StateDefinition state) =>
    [
        ($"{field}.{nameof(state.Name)}", state.Name),
        .. Texts($"{field}.{nameof(state.Enter)}", state.Enter), .. Texts($"{field}.{nameof(state.Tick)}", state.Tick),
        .. Texts($"{field}.{nameof(state.Exit)}", state.Exit), .. Texts($"{field}.{nameof(state.Next)}", state.Next),
        .. Texts($"{field}.{nameof(state.States)}", state.States),
    ];
}

/// <summary>A state, or a group of states that share steps and transitions.</summary>
public sealed class StateDefinition
{
    public required string Name { get; init; }

    /// <summary>What other code sees of the state, such as "ATTACKING". States without a label have that of the group around them.</summary>
    public string? Label { get; init; }

    public string[] Enter { get; init; } = [];
    public string[] Tick { get; init; } = [];
    public string[] Exit { get; init; } = [];

    /// <summary>The transitions out of the state, in the order in which they are tried: <c>"event Warned -&gt; Chase"</c>.</summary>
    public string[] Next { get; init; } = [];

    /// <summary>The states inside of this one, which makes it a group. The group starts in the first of them.</summary>
    public StateDefinition[] States { get; init; } = [];
}

/// <summary>A faulty text of a state machine, and how to correct it. <c>Word</c>: the entry of <c>StateMachine.Words</c> that contains the fault. Null: it
/// isn't in an entry.</summary>
public sealed record MachineFault(string Words, string Advice, string? Word = null)
{
    public override string ToString() => $"\"{Words}\": {Advice}";
}

/// <summary>A state machine in the form in which agents run it.</summary>
internal sealed record MachinePlan(State[] States, Transition[] Any, int Initial)
{
    public static readonly MachinePlan Empty = new([], [], -1);
}
