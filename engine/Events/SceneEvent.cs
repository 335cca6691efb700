using System.Collections;
using System.Reflection;

namespace Draskel.Engine;

/// A notice that templates and scenes wire: OnEnter = { () => story.Show(2), SceneEvent.After(1, door.Open) }.
/// What they wire hears before what code subscribes.
public sealed class SceneEvent : Notice, IEnumerable
{
    public readonly record struct Delayed(float Seconds, Action Action);

    static readonly Dictionary<Type, FieldInfo[]> fields = [];

    Component? owner;

    /// Runs so many seconds after the event, as an Invoke of the component that raises it.
    public static Delayed After(float seconds, Action action) => new(seconds, action);

    public void Add(Action listener) => Subscribe(null, listener);
    public void Add(Delayed listener) => Subscribe(null, () => owner?.Invoke(listener.Action, listener.Seconds));

    IEnumerator IEnumerable.GetEnumerator() => throw new NotSupportedException("It is enumerable only for the sake of initialisers.");

    /// Tells a new component's events whose they are.
    internal static void Adopt(Component component)
    {
        foreach (var field in Fields(component.GetType())) ((SceneEvent?)field.GetValue(component))?.owner = component;
    }

    static FieldInfo[] Fields(Type type)
    {
        if (fields.TryGetValue(type, out var known)) return known;
        var found = new List<FieldInfo>();
        for (var level = type; level != typeof(object); level = level.BaseType!)
            found.AddRange(level.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)
                .Where(field => field.FieldType == typeof(SceneEvent)));
        return fields[type] = [.. found];
    }
}
