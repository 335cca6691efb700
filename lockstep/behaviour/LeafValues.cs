using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>The description of a value that a step or question takes. <c>Kind</c>: the class of the asset that the value names, if it names one. <c>Use</c>:
/// what error messages call the value.</summary>
internal sealed record LeafValue(Type Type, Type Kind, AllowedAttribute? Allowed, string Use)
{
    /// <summary>Null: the text is allowed as this value. Otherwise, an error message that says what to write.</summary>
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

/// <summary>Collects the values of a state machine's steps and questions, to check those that have to be the same within a state.</summary>
internal sealed class LeafValues(AssetDatabase assets)
{
    private readonly Dictionary<string, (string Text, string Leaf)> _shared = [];

    public AssetDatabase Assets => assets;

    /// <summary>Called for a mistake with which the state machine can still run.</summary>
    public Action<string> Overlooked { get; set; } = static _ => { };

    /// <summary>The keys that the state machine reads from its agents' configurations, each with the kind of value that it needs.</summary>
    public List<(string Key, LeafValue Value)> Keys { get; } = [];

    /// <summary>All questions that the state machine names, also those that are combined with "and", "or" and "not". <c>always</c> and <c>event</c> aren't
    /// among them.</summary>
    public List<Condition> Questions { get; } = [];

    /// <summary>The classes of all steps and questions in the state that is being read.</summary>
    public HashSet<Type> Kinds { get; private set; } = [];

    /// <summary>The entries of <c>StateMachine.Words</c> that are being read, the innermost first: an entry's meaning may use other entries.</summary>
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
            fault($"{name} is {text} here and {other} in {where} of the same state. Write it once, among the words, and give both that word.");
    }
}
