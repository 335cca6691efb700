namespace Draskel.Engine;

/// <summary>Plays tweens, pauses and calls one after another or at the same time. Within a sequence, an endless tween takes as long as one of its
/// loops.</summary>
public sealed class Sequence() : Tween(null, 0, Draskel.Engine.Ease.Linear)
{
    private sealed class Part(double at, Tween? tween, Action? callback)
    {
        public readonly double At = at, End = at + (tween?.Length ?? 0);
        public readonly Tween? Tween = tween;
        public readonly Action? Callback = callback;
        public bool IsCalled;
    }

    // The parts, sorted by their times. Parts with the same time are in the order in which they were added.
    private readonly List<Part> _parts = [];
    private double _length, _lastAt, _shown;
    private int _shownLoop;

    internal override object? Subject => _parts.Find(static part => part.Tween != null)?.Tween!.Subject;

    /// <summary>Whether everything that the sequence moves is gone. It then ends without its callbacks, because these use the same objects.</summary>
    internal override bool HasLostTarget => Subject != null && _parts.TrueForAll(static part => part.Tween is not { HasLostTarget: false });

    private protected override double Once => Math.Max(_length, base.Once);

    /// <summary>Adds a tween after everything that the sequence has so far.</summary>
    public Sequence Append(Tween tween) => Put(_length, tween);

    /// <summary>Adds a tween that begins together with the last one that was added.</summary>
    public Sequence Join(Tween tween) => Put(_lastAt, tween);

    public Sequence Insert(float at, Tween tween) => Put(at, tween);

    public Sequence Interval(float seconds)
    {
        _length += seconds;
        return this;
    }

    public Sequence Callback(Action action) => Add(new(_length, null, action));
    public Sequence Callback(float at, Action action) => Add(new(at, null, action));

    internal void KillParts(object target, bool complete)
    {
        foreach (var part in _parts)
        {
            if (part.Tween is Sequence inner) inner.KillParts(target, complete);
            else if (part.Tween is { HasBegun: true, Complete: false } tween && Equals(tween.Target, target)) tween.Kill(complete);
        }
    }

    internal override void Rewind()
    {
        Complete = false;
        _shownLoop = 0;
        RewindParts();
    }

    internal override void End()
    {
        foreach (var part in _parts)
            if (part.Tween is { Alive: true } tween) tween.End();
        base.End();
    }

    private protected override void Show(float way) => PlayTo(way * Once);

    private protected override void Show(int loop, float share)
    {
        // First plays the loops that have ended since the last frame to their ends, so that their callbacks still run.
        var before = Kills;
        for (; _shownLoop < loop; _shownLoop++)
        {
            Show(Way(_shownLoop, 1));
            if (Kills != before) return;
            if (Way(_shownLoop + 1, 0) == 0) RewindParts();
        }
        Show(Way(loop, share));
    }

    private Sequence Put(double at, Tween tween)
    {
        tween.IsPart = true;
        _lastAt = at;
        return Add(new(at, tween, null));
    }

    private Sequence Add(Part part)
    {
        var place = _parts.Count;
        while (place > 0 && _parts[place - 1].At > part.At) place--;
        _parts.Insert(place, part);
        _length = Math.Max(_length, part.End);
        return this;
    }

    private void PlayTo(double now)
    {
        var before = Kills;
        var isForward = now >= _shown;
        _shown = now;
        for (var i = 0; i < _parts.Count && Kills == before; i++)
        {
            var part = _parts[isForward ? i : _parts.Count - 1 - i];
            // Once the part has ended, its tween gets exactly its own length. `now - part.At` might be a little less by rounding, and the tween wouldn't
            // complete.
            if (part.Tween != null) Play(part.Tween, now >= part.End ? part.Tween.Length : now - part.At);
            else if (part.IsCalled != now >= part.At) Call(part, now >= part.At);
        }
    }

    private static void Play(Tween tween, double at)
    {
        if (!tween.Alive || at < 0 && !tween.HasBegun) return;
        if (tween.HasLostTarget) tween.Drop();
        else tween.Seek(Math.Max(0, at));
    }

    /// <summary>Runs the part's callback. In a sequence that swings back and forth, callbacks also run on the way back.</summary>
    private void Call(Part part, bool isCalled)
    {
        part.IsCalled = isCalled;
        Run(part.Callback);
    }

    /// <summary>Takes all parts back to their starts, the last one first: if several move one value, it ends at the first one's start.</summary>
    private void RewindParts()
    {
        _shown = 0;
        for (var i = _parts.Count - 1; i >= 0; i--)
        {
            _parts[i].IsCalled = false;
            if (_parts[i].Tween is { Alive: true, HasBegun: true } tween) tween.Rewind();
        }
    }
}
