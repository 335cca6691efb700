using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>A value of a step or question. <c>Kind</c>: the class of the asset that it names, if it names one. <c>Use</c>: what messages call the value.</summary>
internal sealed record LeafValue(Type Type, Type Kind, AllowedAttribute? Allowed, string Use)
{
    /// <summary>Null: the value fits. Otherwise, what has to stand here.</summary>
    public string? Refuse(string text, AssetDatabase assets)
    {
        if (LeafCatalogue.Read(Type, text) is not { } value) return $"{Use} takes {LeafCatalogue.Describe(Type)}, not \"{text}\".";
        Fixed[] numbers = [.. ValueReader.NumbersOf(value)];
        var reason = numbers.Select(number => Allowed?.Refuse(number)).FirstOrDefault(static reason => reason != null);
        if (reason != null) return $"{Use} is {text}. It {reason}.";
        if (Allowed is { IsRange: true } && numbers is [var least, var most] && least > most)
            return $"{Use} is {text}. Write the smaller number first.";
        if (value is not AssetGuid id || Kind.IsInstanceOfType(assets.Find<Asset>(id))) return null;
        var fitting = assets.All.Where(Kind.IsInstanceOfType).Select(asset => asset.Name);
        return $"{Use} takes the name of {Kind.Name}, not \"{text}\".{NameSuggestions.Suggest(text, fitting)}";
    }
}

/// <summary>The values that a machine's steps and questions have got, to compare those that have to be the same.</summary>
internal sealed class LeafValues(AssetDatabase assets)
{
    private readonly Dictionary<string, (string Text, string Leaf)> _shared = [];

    public AssetDatabase Assets => assets;

    /// <summary>Takes mistakes in the present text with which the machine still runs.</summary>
    public Action<string> Overlooked { get; set; } = static _ => { };

    /// <summary>What the machine reads from its agents' configurations, and under which keys.</summary>
    public List<(string Key, LeafValue Value)> Keys { get; } = [];

    /// <summary>All questions of the machine, also those inside of others.</summary>
    public List<Condition> Questions { get; } = [];

    /// <summary>The kinds of steps and questions of the state that is being read.</summary>
    public HashSet<Type> Kinds { get; private set; } = [];

    /// <summary>The entries of <c>StateMachine.Words</c> whose meaning is being read, the innermost first.</summary>
    public Stack<string> Words { get; } = [];

    public void BeginState()
    {
        _shared.Clear();
        Kinds = [];
    }

    public void Note(FieldInfo field, string text, Action<string> fault)
    {
        var name = field.Name;
        var leaf = field.ReflectedType!.Name;
        if (!field.IsDefined(typeof(SameInStateAttribute)) || _shared.TryAdd(name, (text, leaf))) return;

        var (other, where) = _shared[name];
        if (text != other)
            fault($"{name} is {text} here and {other} in {where} of the same state. Write it once, among Words, and give both that word.");
    }
}
