using System.Numerics;
using Draskel.Engine.Effects;
using Draskel.Engine.Rendering;

namespace Draskel.Engine;

/// <summary>The way that the node has gone lately. It gets thinner and fainter towards its end.</summary>
public class Trail : DrawnShape
{
    // How many points a trail has at most. It gets one in each frame, so at 60 frames a second it shows no more than the last .4 seconds.
    private const int MostPoints = 24;

    // The newest point is the last. There are few points, so moving them up is cheaper than a ring buffer.
    private readonly (Vector3 At, float Age)[] _points = new (Vector3, float)[MostPoints];
    private int _count;

    public bool Emitting { get; set; } = true;
    public bool DestroyWhenFaded { get; set; }
    public Material Material { get; set; } = new() { Blend = Blend.Transparent };

    /// <summary>How long the way is remembered.</summary>
    public float Seconds { get; set; } = .3f;
    public float Width { get; set; } = .12f;

    /// <summary>How the trail mixes with what is behind it. 0: it covers that. 1: it only adds its light to that.</summary>
    public float Adds { get; set; }

    public void Clear() => _count = 0;

    internal override void SwitchedOn()
    {
        base.SwitchedOn();
        VisibleObjects.Trails.Add(this);
    }

    internal override void SwitchedOff()
    {
        base.SwitchedOff();
        VisibleObjects.Trails.Remove(this);
        Clear();
    }

    internal void Step()
    {
        var had = _count > 0;
        var old = 0;
        for (var i = 0; i < _count; i++)
        {
            _points[i].Age += Clock.Delta;
            if (_points[i].Age > Seconds) old = i + 1;
        }
        if (old == 0 && _count == MostPoints) old = 1;
        _points.AsSpan(old, _count - old).CopyTo(_points);
        _count -= old;

        if (Emitting) _points[_count++] = (Node.Position, 0);
        else if (had && _count == 0 && DestroyWhenFaded) Node.Destroy();
    }

    protected internal override void Draw(Stage stage)
    {
        if (_count < 2) return;
        Span<RibbonPoint> ribbon = stackalloc RibbonPoint[_count];
        for (var i = 0; i < _count; i++)
        {
            var share = Share(i);
            ribbon[i] = new(AxisConversion.Of(_points[i].At), Width * share, Faded(Material["_BaseColor"], share));
        }
        stage.Effects.Ribbon(ribbon, Adds);
    }

    private float Share(int point) => 1 - _points[point].Age / Seconds;

    private Color Faded(Color color, float share) => color with { A = (byte)(color.A * Math.Clamp(share * Material.Alpha, 0, 1)) };
}
