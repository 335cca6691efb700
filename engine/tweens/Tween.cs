namespace Draskel.Engine;

public enum LoopKind { Restart, BackAndForth, Incremental }

/// <summary>Changes something from a start to an end over time. It moves in frames only, so it never ends within the call that makes it.</summary>
public abstract class Tween
{
    // In seconds. A tween of no length would divide by zero.
    private const double Shortest = 1e-5f;

    private readonly float _seconds;
    private double _time;
    private float _delay;
    private int _loops = 1;
    private LoopKind _loopKind;
    private Ease _ease;
    private Curve? _curve;
    private bool _isPaused;
    private Action? _started, _updated, _completed, _killed;

    // Counts kills. Code that runs callbacks compares this number before and after: if it has changed, a callback has killed the tween, and the code must stop.
    private protected int Kills;

    private protected Tween(object? target, float seconds, Ease ease = Draskel.Engine.Ease.OutQuad)
    {
        (Target, _seconds, _ease) = (target, seconds, ease);
        Tweens.Add(this);
    }

    /// <summary>False: the tween won't move any more, for example because it has ended or was killed.</summary>
    public bool Alive { get; private set; } = true;
    public bool Playing => Alive && !_isPaused && !Complete;
    public bool Complete { get; private protected set; }

    internal object? Target { get; }

    /// <summary>The object that the tween moves. For a sequence, it is that of its first tween.</summary>
    internal virtual object? Subject => Target;

    /// <summary>Whether a sequence moves this tween. It then doesn't move by itself.</summary>
    internal bool IsPart { get; set; }
    internal bool HasBegun { get; private set; }
    internal virtual bool HasLostTarget => Target != null && !Target.Alive();

    /// <summary>How many seconds the tween takes with its delay and all loops. An endless tween counts as one loop.</summary>
    internal double Length => _delay + Once * Math.Max(1, _loops);

    private bool IsEndless => _loops < 0;

    private protected virtual double Once => Math.Max(_seconds, Shortest);

    public Tween Ease(Ease ease)
    {
        _ease = ease;
        _curve = null;
        return this;
    }

    public Tween Ease(Curve curve)
    {
        _curve = curve;
        return this;
    }

    public Tween Delay(float seconds)
    {
        _delay = seconds;
        return this;
    }

    /// <summary>Sets the start value at once.</summary>
    public virtual Tween From<T>(T value) => throw new InvalidOperationException("Only the tween of a value has a start value.");

    /// <summary>Makes the end value relative to the start value.</summary>
    public virtual Tween Relative() => this;

    /// <summary><c>count</c>: -1 never ends.</summary>
    public Tween Loops(int count, LoopKind kind = LoopKind.Restart)
    {
        _loops = count;
        _loopKind = kind;
        return this;
    }

    public Tween OnStart(Action action)
    {
        _started += action;
        return this;
    }

    public Tween OnUpdate(Action action)
    {
        _updated += action;
        return this;
    }

    public Tween OnComplete(Action action)
    {
        _completed += action;
        return this;
    }

    /// <summary>Runs <c>action</c> when the tween ends, and also when it is killed halfway: this is the place for cleaning up. It doesn't run if the tween's
    /// target was destroyed.</summary>
    public Tween OnKill(Action action)
    {
        _killed += action;
        return this;
    }

    public void Pause() => _isPaused = true;
    public void Play() => _isPaused = false;

    /// <summary><c>complete</c>: jumps to the end, where all callbacks that remain run at once. An endless tween just stops.</summary>
    public void Kill(bool complete = false)
    {
        if (!Alive) return;

        // Must be set before the callbacks run, since one of them may kill the tween again.
        Alive = false;
        Kills++;
        if (complete && !IsEndless) Seek(Length);
        End();
    }

    /// <summary>Ends the tween without callbacks, because its target has gone or because the tween has failed.</summary>
    internal void Drop() => Alive = false;

    internal void Advance(float delta)
    {
        if (_isPaused) return;
        _time += delta;
        Seek(_time);
        if (Alive && Complete) End();
    }

    /// <summary>Shows the state at a time. Sequences that swing back or restart seek earlier times again.</summary>
    internal void Seek(double at)
    {
        var before = Kills;
        var isLast = !IsEndless && at >= Length;
        at -= _delay;
        if (!HasBegun)
        {
            if (at < 0) return;
            HasBegun = true;
            Begin();
            Run(_started);
            if (Kills != before) return;
        }
        if (isLast && Complete) return;
        Complete = false;

        var loop = isLast ? Math.Max(0, _loops - 1) : (int)Math.Max(0, at / Once);
        Show(loop, isLast ? 1 : (float)(Math.Max(0, at) / Once - loop));
        Run(_updated);
        if (!isLast || Kills != before) return;
        Complete = true;
        Run(_completed);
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
        Run(_killed);
    }

    /// <summary>Called when the tween begins to move, to read the start value.</summary>
    private protected virtual void Begin() { }

    /// <summary><c>way</c>: 0 is the start, 1 the end; eases may overshoot, and incremental loops go on from there.</summary>
    private protected abstract void Show(float way);

    private protected virtual void Show(int loop, float share) => Show(Way(loop, share));

    private protected float Way(int loop, float share)
    {
        if (_loopKind == LoopKind.BackAndForth && loop % 2 == 1) share = 1 - share;
        var eased = _curve?.At(share * _curve.Length) ?? _ease.At(share);
        return _loopKind == LoopKind.Incremental ? loop + eased : eased;
    }

    private protected void Run(Action? callback)
    {
        try { callback?.Invoke(); }
        catch (Exception e) { Log.Exception(e, Target as Node ?? (Target as Component)?.Node); }
    }
}
