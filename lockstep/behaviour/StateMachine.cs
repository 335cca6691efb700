namespace Draskel.Lockstep;

/// What a kind of agent does, as designers write it: states with their steps, and the transitions between them.
[AssetFolder("machines"), ByName]
public sealed class StateMachine : Asset, IChecked
{
    /// A machine whose words, transitions and states this one has too. A state of the same name replaces the other's.
    public string? Like { get; init; }

    /// Names for steps and questions that come up often: `"Face": "RotateTowardMoveDirection(RotationSpeed=$TurnSpeed)"`.
    public OrderedDictionary<string, string> Words { get; init; } = [];

    /// The state in which agents start, and which `initial` means in a transition. Empty: that of the machine that this one is like.
    public string Initial { get; init; } = "";

    /// Transitions out of every state: `"IsDead -> Dead"`. They are tried first.
    public string[] Any { get; init; } = [];

    public MachineState[] States { get; init; } = [];

    /// What agents run. Empty when the machine has faults.
    internal MachinePlan Plan { get; private set; } = MachinePlan.Empty;

    /// What is wrong with the machine, each with the words at fault.
    public IReadOnlyList<MachineFault> Faults { get; private set; } = [];

    /// The values that its agents' configurations have to hold. Null before the machine is loaded.
    internal IReadOnlyList<(string Key, LeafValue Value)>? Keys { get; private set; }

    /// The questions of its transitions, also of those that it has from another machine.
    public IReadOnlyList<Condition> Questions { get; private set; } = [];

    /// The first step of this kind, with the values that the designer gave it.
    public T? Find<T>() where T : LeafAction =>
        Plan.States.SelectMany(state => state.Steps).OfType<T>().FirstOrDefault();

    /// Own states that no agent ever comes to.
    internal IEnumerable<string> FindUnreached()
    {
        int[] targets = [Plan.Initial, .. Plan.Any.Concat(Plan.States.SelectMany(state => state.Next)).Select(transition => transition.Target)];
        var reached = new HashSet<int>();
        foreach (var target in targets.Where(target => target >= 0))
        {
            // Also the groups around it, and where a group starts.
            reached.UnionWith(Plan.States[target].Path);
            for (var first = Plan.States[target].FirstChild; first >= 0; first = Plan.States[first].FirstChild) reached.Add(first);
        }

        return NamesOf(States).Except(reached.Select(place => Plan.States[place].Name));

        static IEnumerable<string> NamesOf(MachineState[] states) => states.SelectMany(state => NamesOf(state.States).Prepend(state.Name));
    }

    public override void Loaded(AssetDatabase assets) => Build(assets);

    public void Check(CheckReport report)
    {
        var builder = Build(report.Assets);
        (string Field, string Text)[] own = [(nameof(Initial), Initial), .. Texts(nameof(Any), Any), .. Texts(nameof(States), States)];

        var faults = builder.Faults.Concat(builder.Oversights).Distinct().ToArray();
        if (faults.Length == 0) return;

        // Faults of the machine that this one is like are reported there. Those in a word are reported once, where it is defined.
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

    private static IEnumerable<(string, string)> Texts(string field, MachineState[] states) =>
        states.SelectMany((state, i) => Texts($"{field}[{i}]", state));

    private static IEnumerable<(string, string)> Texts(string field, MachineState state) =>
    [
        ($"{field}.{nameof(state.Name)}", state.Name),
        .. Texts($"{field}.{nameof(state.Enter)}", state.Enter), .. Texts($"{field}.{nameof(state.Tick)}", state.Tick),
        .. Texts($"{field}.{nameof(state.Exit)}", state.Exit), .. Texts($"{field}.{nameof(state.Next)}", state.Next),
        .. Texts($"{field}.{nameof(state.States)}", state.States),
    ];
}

/// A state, or a group of states that share steps and transitions.
public sealed class MachineState
{
    public required string Name { get; init; }

    /// What others see of it; a group's holds for its states without an own one.
    public string? Label { get; init; }

    public string[] Enter { get; init; } = [];
    public string[] Tick { get; init; } = [];
    public string[] Exit { get; init; } = [];

    /// The transitions out of it, in the order in which they are tried: `"event Warned -> Chase"`.
    public string[] Next { get; init; } = [];

    /// States inside make this one a group, which starts in the first of them.
    public MachineState[] States { get; init; } = [];
}

/// A faulty text of a machine, and what to do about it. `Word`: the entry of `StateMachine.Words` in which the fault lies, if it does.
public sealed record MachineFault(string Words, string Advice, string? Word = null)
{
    public override string ToString() => $"\"{Words}\": {Advice}";
}

/// A machine ready to run.
internal sealed record MachinePlan(State[] States, Transition[] Any, int Initial)
{
    public static readonly MachinePlan Empty = new([], [], -1);
}
