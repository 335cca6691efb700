using System.Collections;

namespace Draskel.Engine;

/// A notice to which templates and scenes add handlers where they are written: `OnEnter = { () => story.Show(2), door.Open }`.
/// These are called before the ones that code subscribes later.
public sealed class SceneEvent : Notice, IEnumerable
{
    public void Add(Action listener) => Subscribe(null, listener);

    IEnumerator IEnumerable.GetEnumerator() => throw new NotSupportedException("It is enumerable only for the sake of initialisers.");
}
