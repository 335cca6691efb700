using System.Collections;

namespace Draskel.Engine;

/// <summary>A notice to which templates and scenes can add handlers in an initialiser: <c>OnEnter = { () =&gt; story.Show(2), door.Open }</c>. These handlers
/// are called before the ones that code subscribes later.</summary>
public sealed class SceneEvent : Notice, IEnumerable
{
    public void Add(Action listener) => Subscribe(null, listener);

    IEnumerator IEnumerable.GetEnumerator() => throw new NotSupportedException("It is enumerable only for the sake of initialisers.");
}
