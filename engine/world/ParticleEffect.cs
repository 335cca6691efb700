using System.Numerics;
using Draskel.Engine.Effects;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

public enum WhenDone { Nothing, Deactivate, Destroy }

/// <summary>Plays an effect at its node. <c>Play</c> and <c>Stop</c> also reach the effects on nodes below. After <c>Stop</c>, living particles finish their
/// flight.</summary>
public class ParticleEffect : Component
{
    private float? _duration, _lifetime;
    private ParticleCloud? _cloud;
    private float _time;

    /// <summary>Whether it has been played and hasn't finished yet.</summary>
    private bool _isOpen;

    /// <summary>What the effect shows: an <c>Emitter</c> of particles, or a <c>CustomEffect</c>.</summary>
    public EffectLook? Look { get; set; }

    /// <summary>Whether the effect still plays. After its end, its last particles may still fly.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Whether the effect has been played and hasn't finished yet. Effects on the nodes below must finish, too.</summary>
    public bool IsAlive => _isOpen;
    public bool Loop { get; set; }

    /// <summary>Whether particles stay behind when the node moves.</summary>
    public bool WorldSpace { get; set; }
    public bool PlayWhenEnabled { get; set; }

    /// <summary>How many seconds the effect plays. <c>StartLifetime</c>: how many seconds each particle lives. Until they are set, both have the values of
    /// <c>Look</c>.</summary>
    public float Duration { get => _duration ?? Look?.Duration ?? 1; set => _duration = value; }
    public float StartLifetime { get => _lifetime ?? (Look as Emitter)?.Lifetime ?? Duration; set => _lifetime = value; }

    /// <summary>What happens once nothing is emitted and no particle lives, neither here nor in the effects below.</summary>
    public WhenDone WhenFinished { get; set; }

    public void Play() => ForAll(static effect => effect.Begin());
    public void Stop() => ForAll(static effect => effect.IsPlaying = false);
    public void Clear() => ForAll(static effect => effect._cloud?.Clear());

    internal void Step()
    {
        if (!_isOpen) return;
        _cloud?.Step();
        if (IsPlaying)
        {
            _cloud?.Emit(Birthplace);

            // Shows a flash at least once, even if a frame of a slow machine takes longer than the flash.
            var isFirst = _time == 0;
            _time += Clock.Delta;
            if (_time >= Duration)
            {
                if (Loop) _time -= Duration;
                else if (isFirst && Look is CustomEffect) _time = Duration / 2;
                else IsPlaying = false;
            }
        }
        if (IsDone()) Finish();
    }

    internal void Draw(Stage stage)
    {
        if (Look is CustomEffect staged && IsPlaying)
            staged.Draw(new(stage, AxisConversion.Of(Node.Position), AxisConversion.Of(Node.Forward), Node.Scale.X), _time);
        _cloud?.Draw(stage, WorldSpace ? Matrix4x4.Identity : Node.World, Node.Scale.X);
    }

    /// <summary>The graphic that shows the effect in the interface, if its node is below a rectangle.</summary>
    internal Graphic OnCanvas => field ??= new UiEffect(this);

    internal void Paint(Drawing.Painter paint) =>
        _cloud?.Paint(paint, WorldSpace ? Matrix4x4.Identity : Node.World, Node.Scale.X * UiRect.PerUnit);

    internal override void SwitchedOn()
    {
        VisibleObjects.Effects.Add(this);
        if (PlayWhenEnabled) Begin();
    }

    internal override void SwitchedOff()
    {
        VisibleObjects.Effects.Remove(this);
        _cloud?.Clear();
        IsPlaying = false;
        _isOpen = false;
    }

    private Matrix4x4 Birthplace => WorldSpace ? Node.World : Matrix4x4.Identity;

    private void Begin()
    {
        IsPlaying = Loop || !Sessions.IsCatchingUp;
        _isOpen = true;
        _time = 0;
        if (!IsPlaying || Look is not Emitter emitter) return;
        if (_cloud == null || !_cloud.Shows(emitter, StartLifetime)) _cloud = new(emitter, StartLifetime);
        _cloud.Burst(Birthplace);
    }

    private bool IsDone()
    {
        using var all = PooledList<ParticleEffect>.Take();
        Node.Collect(all.Items, inactive: false);
        foreach (var effect in all.Items)
            if (effect.IsPlaying || effect._cloud is { Count: > 0 }) return false;
        return true;
    }

    private void Finish()
    {
        _isOpen = false;
        if (WhenFinished == WhenDone.Deactivate) Node.Active = false;
        if (WhenFinished == WhenDone.Destroy) Node.Destroy();
    }

    private void ForAll(Action<ParticleEffect> act)
    {
        using var all = PooledList<ParticleEffect>.Take();
        Node.Collect(all.Items, inactive: false);
        foreach (var effect in all.Items) act(effect);
    }
}
