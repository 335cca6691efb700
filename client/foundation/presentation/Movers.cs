/*
 * Moves, turns, scales and fades things for show, without any game logic. Some components work out
 * their pose from the clock in each frame, so they keep no state and equal settings swing in step.
 * Others turn a little further from the present rotation in each frame. The tween components work
 * out their goal once, when they start or are switched on, and leave the rest to the tween. The
 * two random ones at the end choose once, on creation.
 */
namespace Draskel.Client;

/// One axis of something that swings.
public readonly record struct AxisSetting(float amplitude, float frequency, float delta = 0, float offset = 0)
{
    /// <summary>
    /// Swings between offset - amplitude and offset + amplitude. Frequency is in radians a second,
    /// so 2 gives a cycle of about 3.14 s. Delta counts half cycles: with amplitude 3, offset 1 and
    /// delta .5, the value at time 0 is 1 + 3 * sin(π/2) = 4.
    /// </summary>
    public float Now => offset + amplitude * MathF.Sin(delta * MathF.PI + frequency * Clock.Time);
}

/// Bobs.
public sealed class SinMove : Component
{
    /// None: the axis is left to others.
    public AxisSetting? xAxis { get; init; }
    public AxisSetting? yAxis { get; init; }
    public AxisSetting? zAxis { get; init; }

    protected override void OnFrame()
    {
        var place = Node.LocalPosition;
        // A set axis gets the value itself, not an addition to where the node was placed: the
        // centre of the swing is the setting's offset.
        Node.LocalPosition = new(xAxis?.Now ?? place.X, yAxis?.Now ?? place.Y, zAxis?.Now ?? place.Z);
    }
}

/// Sways, by degrees.
public sealed class SinRotate : Component
{
    /// <summary>
    /// An axis that isn't set is held at 0 degrees, since a default setting has no amplitude and no
    /// offset.
    /// </summary>
    public AxisSetting xAxisSetting { get; init; }
    public AxisSetting yAxisSetting { get; init; }
    public AxisSetting zAxisSetting { get; init; }

    protected override void OnFrame() => Node.LocalEuler = new(xAxisSetting.Now, yAxisSetting.Now, zAxisSetting.Now);
}

/// Tilts round and round.
public sealed class EffectLevitation : Component
{
    public float _amplitude { get; init; }

    /// <summary>
    /// Sine and cosine are a quarter of a cycle apart, so the tilt keeps its size while its
    /// direction goes round, once in about 6.28 s.
    /// </summary>
    protected override void OnFrame() => Node.Euler = new(MathF.Sin(Clock.Time) * _amplitude, MathF.Cos(Clock.Time) * _amplitude, 0);
}

/// Swells along a curve.
public sealed class Pulse : Component
{
    public float timeScale { get; init; } = 1;
    public required Curve scaleCurve { get; init; }

    /// <summary>
    /// The remainder starts the curve again at its end: with a length of 2 and a time scale of 1,
    /// second 5 reads the curve at 1. The length must be above zero.
    /// </summary>
    protected override void OnFrame() => Node.LocalScale = new(scaleCurve.At(timeScale * Clock.Time % scaleCurve.Length));
    /// <summary>
    /// Goes back to a scale of 1, not to the scale from before the pulse.
    /// </summary>
    protected override void OnDisabled() => Node.LocalScale = Vector3.One;
}

/// Turns on, or there and back.
public sealed class RotationBehaviour : Component
{
    /// Degrees a second, about its own axes.
    public Vector3 rotationSpeed { get; init; }
    public bool pingPong { get; init; }
    public Vector3 pingPongRotation { get; init; }
    public float pingPongTime { get; init; }
    public Ease PingPongEase { get; init; }

    protected override void OnStarted()
    {
        // The goal is fixed here from the angles at the start. OnFrame then keeps its hands off,
        // or both would write the same rotation.
        if (pingPong) Node.LocalRotate(Node.LocalEuler + pingPongRotation, pingPongTime).Ease(PingPongEase).Loops(-1, LoopKind.BackAndForth);
    }

    protected override void OnFrame()
    {
        if (!pingPong) Node.LocalRotation *= Angles.Rotation(rotationSpeed * Clock.Delta);
    }
}

/// Turns by so many degrees in each frame, however long that is.
public sealed class RotateTheCamera : Component
{
    public Vector3 axis { get; init; }
    public float speed { get; init; }

    /// <summary>
    /// With axis (0, 1, 0) and speed .5, this makes 30 degrees a second at 60 frames, but 15 at 30.
    /// </summary>
    protected override void OnFrame() => Node.LocalRotation *= Angles.Rotation(axis * speed);
}

/// Goes a way again and again, from when it starts.
public sealed class AutoTweenMove : Component
{
    public bool local { get; init; }
    public Vector3 move { get; init; }
    public float timeMove { get; init; }

    /// Seconds before it begins: something between the two.
    public Vector2 delay { get; init; }
    public Ease easeTween { get; init; }
    public LoopKind loop { get; init; }

    protected override void OnStarted()
    {
        var tween = local ? Node.LocalMove(Node.LocalPosition + move, timeMove) : Node.Move(Node.Position + move, timeMove);
        // The delay is drawn once for each component, so copies with the same settings needn't
        // move in step.
        tween.Loops(-1, loop).Delay(delay.RandomRangeInclusive()).Ease(easeTween);
    }

    /// <summary>
    /// The tween has no end of its own, so it is stopped together with its node.
    /// </summary>
    protected override void OnDestroyed() => Tweens.Kill(Node);
}

public sealed class AutoTweenRotate : Component
{
    public bool local { get; init; }
    public Vector3 rotate { get; init; }
    public float timeRotate { get; init; }

    protected override void OnStarted()
    {
        if (local) Node.LocalRotate(Node.LocalEuler + rotate, timeRotate).Loops(-1, LoopKind.BackAndForth).Ease(Ease.InOutQuad);
    }
}

public sealed class AutoTweenScale : Component
{
    public Vector3 scaleAmountAdd { get; init; }
    public Ease ease { get; init; }
    public float timeMove { get; init; }
    /// <summary>
    /// An endless tween never completes, so OnTweenEnded and destroyOnComplete matter only when
    /// this is off.
    /// </summary>
    public bool loop { get; init; } = true;
    public bool shallScaleAtStart { get; init; } = true;

    /// Instead of telling that it has ended.
    public bool destroyOnComplete { get; init; }
    public SceneEvent OnTweenStarted { get; } = new();
    public SceneEvent OnTweenEnded { get; } = new();

    /// <summary>
    /// Adds to the scale of this moment, even halfway through a tween: with .5 to add, a call at
    /// 1.2 aims at 1.7. The overload with a number aims at that number.
    /// </summary>
    public void Scale() => ScaleTo(Node.LocalScale + scaleAmountAdd);
    public void Scale(float scaleValue) => ScaleTo(new(scaleValue));

    protected override void OnStarted()
    {
        if (shallScaleAtStart) Scale();
    }

    void ScaleTo(Vector3 scale)
    {
        OnTweenStarted.Raise();
        // Two tweens at once would both write the scale, so the old one goes first.
        Tweens.Kill(Node);
        var tween = Node.Scale(scale, timeMove).Ease(ease).OnComplete(destroyOnComplete ? Node.Destroy : OnTweenEnded.Raise);
        if (loop) tween.Loops(-1, LoopKind.BackAndForth);
    }
}

/// Goes the same way each time that it is switched on.
public sealed class TweenMove : Component
{
    Vector3 initialPosition;
    Tween? moving;

    public Ease ease { get; init; }
    public Vector3 direction { get; init; }
    public float timer { get; init; }
    public bool local { get; init; }
    public bool loop { get; init; } = true;
    public SceneEvent OnComplete { get; } = new();

    /// <summary>
    /// Taken before the first run, while the node still stands where it was placed.
    /// </summary>
    protected override void OnCreated() => initialPosition = local ? Node.LocalPosition : Node.Position;

    protected override void OnEnabled()
    {
        // An endless one goes on while its node is off.
        moving?.Kill();
        // Both ends come from the remembered place, so runs that were broken off don't add up:
        // from 0 with direction 5, it is 0 to 5 each time.
        var end = initialPosition + direction;
        moving = (local ? Node.LocalMove(end, timer) : Node.Move(end, timer)).From(initialPosition).Ease(ease);
        if (loop) moving.Loops(-1, LoopKind.BackAndForth);
        else moving.OnComplete(OnComplete.Raise);
    }

    protected override void OnDestroyed() => Tweens.Kill(Node);
}

/// Grows each time that it is switched on.
public sealed class ScaleBehaviour : Component
{
    public float _startScale { get; init; }
    public float _endScale { get; init; } = 1;
    public float _duration { get; init; } = 1;
    public Ease _ease { get; init; }

    /// <summary>
    /// Begins at _startScale, whatever scale the node has reached by then.
    /// </summary>
    protected override void OnEnabled() => Node.Scale(_endScale, _duration).From(new Vector3(_startScale)).Ease(_ease);
}

public sealed class TrailFader : Component
{
    public float _fadeOutDelay { get; init; }
    public float _fadeOutDuration { get; init; }

    /// <summary>
    /// Without a trail or a material, nothing happens.
    /// </summary>
    protected override void OnStarted() => Node.Get<Trail>()?.Material?.Fade(0, _fadeOutDuration).Delay(_fadeOutDelay);
}

/// Only one of several things is there, another one each time.
public sealed class RandomActivator : Component
{
    public Node[] _objects { get; init; } = [];

    protected override void OnCreated()
    {
        var chosen = _objects.Random();
        // Writes the state of every object, so it doesn't matter which ones were on before.
        foreach (var each in _objects) each.Active = each == chosen;
    }
}

/// One of several looks, the same for everything below.
public sealed class RandomMaterialSwitch : Component
{
    public bool _multipleRenderers { get; init; }
    public Material[] _materials { get; init; } = [];

    protected override void OnCreated()
    {
        if (_materials.Random() is not { } material) return;
        // Children that are switched off are included, so they match when they appear later. The
        // list is replaced by this one material, whatever number a renderer had.
        foreach (var renderer in _multipleRenderers ? Node.AllInChildren<Renderer>(inactive: true) : [Node.Get<Renderer>()!]) renderer.SharedMaterials = [material];
    }
}
