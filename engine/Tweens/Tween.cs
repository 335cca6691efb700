namespace Draskel.Engine;

public enum LoopKind { Restart, BackAndForth, Incremental }

public class Tween
{
    public bool Alive => false;
    public bool Playing => false;
    public bool Complete => false;

    public Tween Ease(Ease ease) => this;
    public Tween Ease(Curve curve) => this;
    public Tween Delay(float seconds) => this;

    /// Sets the start value at once.
    public Tween From<T>(T value) => this;

    /// The end is counted from the start.
    public Tween Relative() => this;

    /// -1 never ends.
    public Tween Loops(int count, LoopKind kind = LoopKind.Restart) => this;
    public Tween OnStart(Action action) => this;
    public Tween OnUpdate(Action action) => this;
    public Tween OnComplete(Action action) => this;

    /// Also when it was killed half-way: what cleans up belongs here as well.
    public Tween OnKill(Action action) => this;

    public void Kill(bool complete = false) { }
    public void Pause() { }
}

/// Tweens, pauses and calls after and beside each other.
public sealed class Sequence : Tween
{
    /// After everything so far.
    public Sequence Append(Tween tween) => this;

    /// Together with the one before.
    public Sequence Join(Tween tween) => this;
    public Sequence Insert(float at, Tween tween) => this;
    public Sequence Interval(float seconds) => this;
    public Sequence Callback(Action action) => this;
    public Sequence Callback(float at, Action action) => this;
}
