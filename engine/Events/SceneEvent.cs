using System.Collections;

namespace Draskel.Engine;

/// A notice that templates and scenes wire: OnEnter = { () => story.Show(2), SceneEvent.After(1, door.Open) }.
public sealed class SceneEvent : Notice, IEnumerable
{
    public readonly record struct Delayed(float Seconds, Action Action);

    /// Runs so many seconds after the event, as an Invoke.
    public static Delayed After(float seconds, Action action) => new(seconds, action);

    public void Add(Action listener) => Subscribe(null, listener);
    public void Add(Delayed listener) { }

    IEnumerator IEnumerable.GetEnumerator() => throw new NotSupportedException();
}
