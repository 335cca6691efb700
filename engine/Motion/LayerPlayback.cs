using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>How one animator plays one layer: the state that it is in, and the fade into this state.</summary>
sealed class LayerPlayback(MotionLayer layer)
{
    MotionLayer layer = layer;
    int current = layer.States.Length - 1;
    float fadeLeft, fadeLength;
    StateProgress course = new() { Way = Vector2.UnitY };

    // `shown`: the newest pose, fades included. `from`: what `shown` was when the last fade began. So a fade can begin in the middle of another one without a
    // jump.
    Pose shown, from;
    bool wasShown;

    MotionState State => layer.States[current];

    public string Name => State.Name;

    /// <summary>Goes on with a layer of another controller. The figure stays in its state if the new layer has one of the same name. Otherwise, it goes to the
    /// last state of the new layer.</summary>
    public void Change(MotionLayer to)
    {
        var same = to.Find(State.Name);
        layer = to;
        current = same < 0 ? to.States.Length - 1 : same;
    }

    public bool Play(string state, float[] values)
    {
        var found = layer.Find(state);
        if (found >= 0) Enter(found, values, 0);
        return found >= 0;
    }

    /// <summary><c>fraction</c>: how long the fade takes, as a part of the state's length.</summary>
    public bool CrossFade(string state, float fraction, float[] values)
    {
        var found = layer.Find(state);
        if (found < 0) return false;
        var next = layer.States[found];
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
        fadeLeft = MathF.Max(0, fadeLeft - Clock.Delta);
        course.Follow(State.Wanted(values));
        var before = course.Progress;
        course.Progress += State.Rate(course.Blend, pace) * State.SpeedFactor(values) * Clock.Delta;
        if (State.Main(course.Blend) is { Events.Length: > 0 } clip) ClipEvents.Raise(clip, before, course.Progress, node);
    }

    /// <summary>Adds this layer's movement to <c>pose</c>, which holds that of the layers below.</summary>
    public void Show(ref Pose pose)
    {
        var target = State.IsEmpty ? pose : Pose.Blend(pose, State.At(course), 1, layer.Parts);
        if (fadeLeft > 0)
        {
            var left = fadeLeft / fadeLength;
            target = Pose.Blend(target, from, left * left * (3 - 2 * left), layer.Parts);
        }
        pose = target;
        shown = target;
        wasShown = true;
    }

    /// <summary>Ends the fade, because the figure is out of sight. When it is seen again, it shows its state at once.</summary>
    public void Hide()
    {
        wasShown = false;
        fadeLeft = 0;
    }

    /// <summary>The state that begins now. -1: the current one goes on.</summary>
    int Next(float[] values)
    {
        var states = layer.States;
        for (var i = 0; i < current; i++)
            if (states[i].Begins(values)) return i;
        if (State.IsTriggered(values)) return current;
        if (!State.IsOver(values, course)) return -1;

        for (var next = State.Next; next >= 0; next = states[next].Next)
            if (states[next].MayStay(values)) return next;
        for (var i = current + 1; i < states.Length; i++)
            if (states[i].Begins(values)) return i;
        return states.Length - 1;
    }

    void Enter(int state, float[] values, float? fade)
    {
        current = state;
        from = shown.WithoutWholeTurns;
        course = State.Wanted(values);
        fadeLength = wasShown ? fade ?? State.Fade : 0;
        fadeLeft = fadeLength;
    }
}
