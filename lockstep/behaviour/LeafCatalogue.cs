/*
 * Makes the objects behind the names that designers write, by reflection. Create finds the class
 * in a table filled on first use, makes one instance and lets Write set its public fields, for
 * which LeafValue.Refuse checks plain values first. On the way, classes, configuration keys and
 * questions are left in the shared LeafValues for MachineBuilder. Mistakes are reported through
 * callbacks instead of exceptions, so one pass can report several.
 */
using System.Reflection;

namespace Draskel.Lockstep;

/// <summary>All steps (<c>LeafAction</c>) and questions (<c>Condition</c>) that a state machine can name. The code calls both leaves. Every public class of the
/// program that derives from one of the two is a leaf, unless it is abstract.</summary>
internal static class LeafCatalogue
{
    /// <summary>
    /// The search runs once, at the first lookup, so leaves in an assembly that is loaded later
    /// aren't found.
    /// </summary>
    private static readonly Lazy<Dictionary<string, Type>> Types = new(Find);

    /// <summary>Creates a step or question with its values. Null: there is none of this name, which has been reported.</summary>
    public static T? Create<T>(
        string name, IReadOnlyList<(string Name, string Value)> written, LeafValues all, Action<string> fault) where T : class
    {
        // The name must match exactly, case included. A question's name where a step is expected
        // counts as unknown too.
        if (!Types.Value.TryGetValue(name, out var type) || !typeof(T).IsAssignableFrom(type))
        {
            var kind = typeof(T) == typeof(LeafAction) ? "step" : "question";
            var known = Types.Value.Where(other => typeof(T).IsAssignableFrom(other.Value)).Select(other => other.Key);
            fault($"there is no {kind} \"{name}\".{NameSuggestions.Suggest(name, known)}");
            return null;
        }

        all.Kinds.Add(type);
        var leaf = Activator.CreateInstance(type)!;
        // A refused value doesn't end the loop. The leaf is still returned, and it is the reported
        // fault that makes MachineBuilder drop the whole plan.
        foreach (var (field, text) in written) Write(leaf, field, text, all, fault);
        CheckPairs(name, written, fault);
        CheckWhole(type, written, all.Overlooked);
        if (leaf is Condition question) all.Questions.Add(question);
        return (T)leaf;
    }

    /// <summary>Reads a value of this type from the text. Null: the text is no such value.</summary>
    public static object? Read(Type type, string text) =>
        typeof(LeafCatalogue).GetMethod(nameof(ReadAs), BindingFlags.NonPublic | BindingFlags.Static)!.MakeGenericMethod(type)
            .Invoke(null, [text]);

    public static string Describe(Type type) => type.Name switch
    {
        nameof(Fixed) => "a number",
        nameof(Int32) => "a whole number",
        nameof(Bool32) => "true or false",
        nameof(FixedVector2) => "two numbers such as (1, 2)",
        nameof(FixedVector3) => "three numbers such as (0, 1, 0)",
        _ => "the name of an asset",
    };

    private static Dictionary<string, Type> Find()
    {
        var all = new Dictionary<string, Type>();
        var framework = typeof(LeafAction).Assembly;
        foreach (var assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            // Skips assemblies that don't reference the framework before their types are loaded.
            // Names are compared because the references are AssemblyName objects, not loaded
            // assemblies.
            if (assembly != framework && assembly.GetReferencedAssemblies().All(name => name.Name != framework.GetName().Name)) continue;
            foreach (var type in assembly.GetTypes())
            {
                var isLeaf = typeof(LeafAction).IsAssignableFrom(type) || typeof(Condition).IsAssignableFrom(type);
                // IsPublic is false for nested classes, even public ones, and for internal ones
                // such as AllOf, so neither can be named. The key has no namespace: of two classes
                // with the same name, the one found last stays.
                if (isLeaf && !type.IsAbstract && type.IsPublic) all[type.Name] = type;
            }
        }

        return all;
    }

    private static void Write(object leaf, string name, string text, LeafValues all, Action<string> fault)
    {
        var type = leaf.GetType();
        if (type.GetField(name) is not { } field)
        {
            fault($"{type.Name} has no value \"{name}\".{NameSuggestions.Suggest(name, type.GetFields().Select(f => f.Name))}");
            return;
        }

        // Comes before keys and plain values part ways, so that SameInState covers both. Note
        // compares the raw texts: 1 and 1.0 would differ.
        all.Note(field, text, fault);
        var isParam = field.FieldType.IsGenericType && field.FieldType.GetGenericTypeDefinition() == typeof(Param<>);
        var valueType = isParam ? field.FieldType.GetGenericArguments()[0] : field.FieldType;
        var kind = field.GetCustomAttribute<NamesAttribute>()?.Kind ?? typeof(Asset);
        var about = new LeafValue(valueType, kind, field.GetCustomAttribute<AllowedAttribute>(), $"{name} of {type.Name}");
        if (text.StartsWith('$'))
        {
            if (!isParam || field.GetCustomAttribute<WithoutConfigAttribute>() != null)
            {
                fault($"{name} of {type.Name} is never read from a configuration. Write the value itself.");
                return;
            }

            all.Keys.Add((text[1..], about));
            // Param is a struct. Held as an object it stays in one box, so SetValue changes the
            // same copy that is then stored in the field.
            object param = Activator.CreateInstance(field.FieldType)!;
            field.FieldType.GetField("Key")!.SetValue(param, text[1..]);
            field.SetValue(leaf, param);
            return;
        }

        if (about.Refuse(text, all.Assets) is { } refusal) fault(refusal);
        else field.SetValue(leaf, isParam ? Activator.CreateInstance(field.FieldType, Read(valueType, text)) : Read(valueType, text));
    }

    /// <summary>Reports values that are missing or written twice. A missing number would be 0, and a question that compares with it would always have the same
    /// answer.</summary>
    private static void CheckWhole(Type leaf, IReadOnlyList<(string Name, string Value)> written, Action<string> oversight)
    {
        foreach (var twice in written.GroupBy(value => value.Name).Where(same => same.Count() > 1))
            oversight($"{leaf.Name} has {twice.Key} twice. Remove one.");
        // Only fields marked with Allowed or Names have to be written. Others may be left out and
        // keep what the class gives them.
        var needed = leaf.GetFields().Where(field => field.IsDefined(typeof(AllowedAttribute)) || field.IsDefined(typeof(NamesAttribute)));
        foreach (var field in needed.ExceptBy(written.Select(value => value.Name), field => field.Name))
            oversight($"{leaf.Name} needs {field.Name}. Write {leaf.Name}({field.Name}=...).");
    }

    private static void CheckPairs(string leaf, IReadOnlyList<(string Name, string Value)> written, Action<string> fault)
    {
        foreach (var (name, text) in written)
        {
            // Without a partner, FirstOrDefault gives a tuple whose Value is null, and nothing is
            // compared.
            var other = written.FirstOrDefault(value => value.Name != name && value.Name == MinMaxPair.MostOf(name)).Value;
            if (Fixed.TryParse(text, out var least) && other != null && Fixed.TryParse(other, out var most)
                && MinMaxPair.Refuse(least, MinMaxPair.MostOf(name), most) is { } reason) fault($"{name} of {leaf} {reason}");
        }
    }

    /// <summary>
    /// The constraint also holds for the type that Read passes at run time: MakeGenericMethod
    /// throws if it isn't unmanaged.
    /// </summary>
    private static object? ReadAs<T>(string text) where T : unmanaged =>
        AgentValue.Parse(text) is { } value && value.TryRead<T>(out var result) ? result : null;
}
