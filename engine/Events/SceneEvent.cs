using System.Collections;

namespace Draskel.Engine;

/// A notice that templates and scenes wire: OnEnter = { () => story.Show(2), door.Open }.
/// What they wire hears before what code subscribes.
public sealed class SceneEvent : Notice, IEnumerable
{
    public void Add(Action listener) => Subscribe(null, listener);

    IEnumerator IEnumerable.GetEnumerator() => throw new NotSupportedException("It is enumerable only for the sake of initialisers.");
}
