using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>How one animator plays one layer: the state that it is in, and the fade into this state.</summary>
internal sealed class LayerPlayback(MotionLayer layer)
{
    private MotionLayer _layer = layer;
    private int _current = layer.States.Length - 1;
    private float _fadeLeft, _fadeLength;
    private StateProgress _course = new() { Way = Vector2.UnitY };

    // `_shown`: the newest pose, fades included. `_from`: what `_shown` was when the last fade began. So a fade can begin in the middle of another one without a
    // jump.
    private Pose _shown, _from;
    private bool _wasShown;

    private MotionState State => _layer.States[_current];

    public string Name => State.Name;

    /// <summary>Goes on with a layer of another controller. The figure stays in its state if the new layer has one of the same name. Otherwise, it goes to the
    /// last state of the new layer.</summary>
    public void Change(MotionLayer to)
    {
        var same = to.Find(State.Name);
        _layer = to;
        _current = same < 0 ? to.States.Length - 1 : same;
    }

    public bool Play(string state, float[] values)
    {
        var found = _layer.Find(state);
        if (found >= 0) Enter(found, values, 0);
        return found >= 0;
    }

    /// <summary><c>fraction</c>: how long the fade takes, as a part of the state's length.</summary>
    public bool CrossFade(string state, float fraction, float[] values)
    {
        var found = _layer.Find(state);
        if (found < 0) return false;
        var next = _layer.States[found];
        var length = next.Main(next.Wanted(values).Blend)?.Length ?? 0;
        Enter(found, values, fraction * length);
        return true;
    }

    public void Choose(float[] values)
    {
        var next = Next(values);
        if (next >= 0) Enter(next, values, null);
    }

    public void Advance(float[] values, float pace, Node node)
    {
        _fadeLeft = MathF.Max(0, _fadeLeft - Clock.Delta);
        _course.Follow(State.Wanted(values));
        var before = _course.Progress;
        _course.Progress += State.Rate(_course.Blend, pace) * State.SpeedFactor(values) * Clock.Delta;
        if (State.Main(_course.Blend) is { Events.Length: > 0 } clip) ClipEvents.Raise(clip, before, _course.Progress, node);
    }

    /// <summary>Adds this layer's movement to <c>pose</c>, which holds that of the layers below.</summary>
    public void Show(ref Pose pose)
    {
        var target = State.IsEmpty ? pose : Pose.Blend(pose, State.At(_course), 1, _layer.Parts);
        if (_fadeLeft > 0)
        {
            var left = _fadeLeft / _fadeLength;
            target = Pose.Blend(target, _from, left * left * (3 - 2 * left), _layer.Parts);
        }
        pose = target;
        _shown = target;
        _wasShown = true;
    }

    /// <summary>Ends the fade, because the figure is out of sight. When it is seen again, it shows its state at once.</summary>
    public void Hide()
    {
        _wasShown = false;
        _fadeLeft = 0;
    }

    /// <summary>The state that begins now. -1: the current one goes on.</summary>
    private int Next(float[] values)
    {
        var states = _layer.States;
        for (var i = 0; i < _current; i++)
            if (states[i].Begins(values)) return i;
        if (State.IsTriggered(values)) return _current;
        if (!State.IsOver(values, _course)) return -1;

        for (var next = State.Next; next >= 0; next = states[next].Next)
            if (states[next].MayStay(values)) return next;
        for (var i = _current + 1; i < states.Length; i++)
            if (states[i].Begins(values)) return i;
        return states.Length - 1;
    }

    private void Enter(int state, float[] values, float? fade)
    {
        _current = state;
        _from = _shown.WithoutWholeTurns;
        _course = State.Wanted(values);
        _fadeLength = _wasShown ? fade ?? State.Fade : 0;
        _fadeLeft = _fadeLength;
    }
}
