namespace Draskel.Engine;

public enum LoopKind { Restart, BackAndForth, Incremental }

/// <summary>Changes something from a start to an end over time. It moves in frames only, so it never ends within the call that makes it.</summary>
public abstract class Tween
{
    // In seconds. A tween of no length would divide by zero.
    const double Shortest = 1e-5f;

    readonly float seconds;
    double time;
    float delay;
    int loops = 1;
    LoopKind loopKind;
    Ease ease;
    Curve? curve;
    bool isPaused;
    Action? started, updated, completed, killed;

    // Counts kills. Code that runs callbacks compares this number before and after: if it has changed, a callback has killed the tween, and the code must stop.
    private protected int kills;

    private protected Tween(object? target, float seconds, Ease ease = Draskel.Engine.Ease.OutQuad)
    {
        (Target, this.seconds, this.ease) = (target, seconds, ease);
        Tweens.Add(this);
    }

    /// <summary>False: the tween won't move any more, for example because it has ended or was killed.</summary>
    public bool Alive { get; private set; } = true;
    public bool Playing => Alive && !isPaused && !Complete;
    public bool Complete { get; private protected set; }

    internal object? Target { get; }

    /// <summary>The object that the tween moves. For a sequence, it is that of its first tween.</summary>
    internal virtual object? Subject => Target;

    /// <summary>Whether a sequence moves this tween. It then doesn't move by itself.</summary>
    internal bool IsPart { get; set; }
    internal bool HasBegun { get; private set; }
    internal virtual bool HasLostTarget => Target != null && !Target.Alive();

    /// <summary>How many seconds the tween takes with its delay and all loops. An endless tween counts as one loop.</summary>
    internal double Length => delay + Once * Math.Max(1, loops);

    bool IsEndless => loops < 0;

    private protected virtual double Once => Math.Max(seconds, Shortest);

    public Tween Ease(Ease ease)
    {
        this.ease = ease;
        curve = null;
        return this;
    }

    public Tween Ease(Curve curve)
    {
        this.curve = curve;
        return this;
    }

    public Tween Delay(float seconds)
    {
        delay = seconds;
        return this;
    }

    /// <summary>Sets the start value at once.</summary>
    public virtual Tween From<T>(T value) => throw new InvalidOperationException("Only the tween of a value has a start value.");

    /// <summary>Makes the end value relative to the start value.</summary>
    public virtual Tween Relative() => this;

    /// <summary><c>count</c>: -1 never ends.</summary>
    public Tween Loops(int count, LoopKind kind = LoopKind.Restart)
    {
        loops = count;
        loopKind = kind;
        return this;
    }

    public Tween OnStart(Action action)
    {
        started += action;
        return this;
    }

    public Tween OnUpdate(Action action)
    {
        updated += action;
        return this;
    }

    public Tween OnComplete(Action action)
    {
        completed += action;
        return this;
    }

    /// <summary>Runs <c>action</c> when the tween ends, and also when it is killed halfway: this is the place for cleaning up. It doesn't run if the tween's
    /// target was destroyed.</summary>
    public Tween OnKill(Action action)
    {
        killed += action;
        return this;
    }

    public void Pause() => isPaused = true;
    public void Play() => isPaused = false;

    /// <summary><c>complete</c>: jumps to the end, where all callbacks that remain run at once. An endless tween just stops.</summary>
    public void Kill(bool complete = false)
    {
        if (!Alive) return;

        // Must be set before the callbacks run, since one of them may kill the tween again.
        Alive = false;
        kills++;
        if (complete && !IsEndless) Seek(Length);
        End();
    }

    /// <summary>Ends the tween without callbacks, because its target has gone or because the tween has failed.</summary>
    internal void Drop() => Alive = false;

    internal void Advance(float delta)
    {
        if (isPaused) return;
        time += delta;
        Seek(time);
        if (Alive && Complete) End();
    }

    /// <summary>Shows the state at a time. Sequences that swing back or restart seek earlier times again.</summary>
    internal void Seek(double at)
    {
        var before = kills;
        var isLast = !IsEndless && at >= Length;
        at -= delay;
        if (!HasBegun)
        {
            if (at < 0) return;
            HasBegun = true;
            Begin();
            Run(started);
            if (kills != before) return;
        }
        if (isLast && Complete) return;
        Complete = false;

        var loop = isLast ? Math.Max(0, loops - 1) : (int)Math.Max(0, at / Once);
        Show(loop, isLast ? 1 : (float)(Math.Max(0, at) / Once - loop));
        Run(updated);
        if (!isLast || kills != before) return;
        Complete = true;
        Run(completed);
    }

    /// <summary>Goes back to the start, because the sequence that the tween belongs to restarts.</summary>
    internal virtual void Rewind()
    {
        Complete = false;
        Show(0, 0);
    }

    internal virtual void End()
    {
        Alive = false;
        Run(killed);
    }

    /// <summary>Called when the tween begins to move, to read the start value.</summary>
    private protected virtual void Begin() { }

    /// <summary><c>way</c>: 0 is the start, 1 the end; eases may overshoot, and incremental loops go on from there.</summary>
    private protected abstract void Show(float way);

    private protected virtual void Show(int loop, float share) => Show(Way(loop, share));

    private protected float Way(int loop, float share)
    {
        if (loopKind == LoopKind.BackAndForth && loop % 2 == 1) share = 1 - share;
        var eased = curve?.At(share * curve.Length) ?? ease.At(share);
        return loopKind == LoopKind.Incremental ? loop + eased : eased;
    }

    private protected void Run(Action? callback)
    {
        try { callback?.Invoke(); }
        catch (Exception e) { Log.Exception(e, Target as Node ?? (Target as Component)?.Node); }
    }
}
