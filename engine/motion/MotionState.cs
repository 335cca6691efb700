using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>Something that a figure does for a while.</summary>
public sealed record MotionState
{
    private readonly record struct Point(float At, PoseClip Clip);
    private readonly record struct Switch(int Parameter, bool On);

    private const int None = -1;

    private Point[] _points = [];
    private Switch[] _switches = [];
    private int _on = None, _by = None, _heading = None, _speed = None, _mirrorUnless = None;
    private bool _isLast;

    public required string Name { get; init; }
    public string? On { get; init; }
    public string[] While { get; init; } = [];
    public string? Then { get; init; }

    /// <summary>The state's only clip. Null: <c>Clips</c> has one for each of some values of the parameter <c>By</c>, and they are blended in between. Without
    /// any clip the layers below show.</summary>
    public string? Clip { get; init; }
    public string? By { get; init; }
    public Dictionary<float, string> Clips { get; init; } = [];

    /// <summary>The parameter that says where the steps go, in degrees to the right.</summary>
    public string? Heading { get; init; }

    /// <summary>The parameter that is on while the figure uses its right hand, for which clips are made. While it is off, the clip is mirrored.</summary>
    public string? MirrorUnless { get; init; }

    /// <summary>The parameter that says how many times as fast the clip is played.</summary>
    public string? Speed { get; init; }

    /// <summary>Whether the figure stays in this state after the clip has ended.</summary>
    public bool Holds { get; init; }

    /// <summary>How many seconds it takes to fade in from what was shown before.</summary>
    public float Fade { get; init; } = .12f;

    internal bool IsEmpty => _points.Length == 0;
    internal int Next { get; private set; } = None;

    internal void Bind(MotionController controller, MotionLayer layer, Dictionary<string, string> replaced)
    {
        _on = Place(On);
        _by = Place(By);
        _heading = Place(Heading);
        _speed = Place(Speed);
        _mirrorUnless = Place(MirrorUnless);
        _switches = [.. While.Select(name => name[0] == '!' ? new Switch(Place(name[1..]), false) : new Switch(Place(name), true))];
        _points = Clip != null
            ? [new(0, Find(Clip))]
            : [.. Clips.Select(clip => new Point(clip.Key, Find(clip.Value))).OrderBy(point => point.At)];
        if (_points.Length > 1 && _by == None)
            throw new InvalidDataException($"State \"{Name}\" has several clips. Say \"by\" which parameter.");
        _isLast = ReferenceEquals(layer.States[^1], this);
        Next = Then == null ? None : layer.Find(Then);
        if (Then != null && Next == None)
            throw new InvalidDataException($"After \"{Name}\" comes \"{Then}\", which the layer doesn't have.");

        int Place(string? name) => name == null ? None : controller.Need(name);
        PoseClip Find(string clip) => Figures.AnimationClips.Of(replaced.GetValueOrDefault(clip, clip));
    }

    internal bool Begins(float[] values) => (_on == None ? _switches.Length > 0 || _isLast : values[_on] > 0) && MayStay(values);

    internal bool IsTriggered(float[] values) => _on != None && values[_on] > 0 && MayStay(values);

    internal bool IsOver(float[] values, in StateProgress course)
    {
        if (!MayStay(values)) return true;
        if (Holds || _isLast) return false;
        var endsWithClip = _on != None || _switches.Length == 0;
        return endsWithClip && course.Progress > 1 && Main(course.Blend) is { Ends: true };
    }

    internal bool MayStay(float[] values)
    {
        foreach (var one in _switches)
            if (values[one.Parameter] > 0 != one.On) return false;
        return true;
    }

    /// <summary>How the state should be played now, according to its parameters.</summary>
    internal StateProgress Wanted(float[] values)
    {
        var (sin, cos) = _heading == None ? (0, 1) : MathF.SinCos(float.DegreesToRadians(values[_heading]));

        // The heading grows to the right, but in poses +x is left.
        return new()
        {
            Blend = _by == None ? 0 : values[_by], Way = new(-sin, cos), IsMirrored = _mirrorUnless != None && values[_mirrorUnless] <= 0,
        };
    }

    internal float SpeedFactor(float[] values) => _speed == None ? 1 : values[_speed];

    /// <summary>Which share of the state's clip is played in a second.</summary>
    internal float Rate(float blend, float pace)
    {
        if (IsEmpty) return 0;
        var (from, to, part) = Between(blend);
        float one = from.Rate(pace), other = to.Rate(pace);

        // A still pose has no speed, so that of the other clip counts.
        return from.IsStill ? other : to.IsStill ? one : float.Lerp(one, other, part);
    }

    internal Pose At(in StateProgress course)
    {
        var (from, to, part) = Between(course.Blend);
        var pose = from.After(course.Progress, course.Way);
        if (part > 0) pose = Pose.Blend(pose, to.After(course.Progress, course.Way), part);
        return course.IsMirrored ? pose.Mirrored : pose;
    }

    /// <summary>The clip that is seen most. Only its events are raised.</summary>
    internal PoseClip? Main(float blend)
    {
        if (IsEmpty) return null;
        var (from, to, part) = Between(blend);
        return part < .5f ? from : to;
    }

    private (PoseClip From, PoseClip To, float Part) Between(float value)
    {
        var next = 0;
        while (next < _points.Length && _points[next].At <= value) next++;
        if (next == 0) return (_points[0].Clip, _points[0].Clip, 0);
        if (next == _points.Length) return (_points[^1].Clip, _points[^1].Clip, 0);
        ref readonly var from = ref _points[next - 1];
        ref readonly var to = ref _points[next];
        return (from.Clip, to.Clip, (value - from.At) / (to.At - from.At));
    }
}

/// <summary>How far a figure is in a state.</summary>
internal record struct StateProgress
{
    // How fast the mix of clips and the direction of the steps follow their parameters. These may jump, but a body can't.
    private const float Speed = 14;

    /// <summary>How often the state's clip has been played.</summary>
    public float Progress;
    public float Blend;

    /// <summary>Where the steps go: (0, 1) is ahead.</summary>
    public Vector2 Way;
    public bool IsMirrored;

    public void Follow(in StateProgress wanted)
    {
        var part = 1 - MathF.Exp(-Speed * Clock.Delta);
        Blend = float.Lerp(Blend, wanted.Blend, part);
        Way = Vector2.Lerp(Way, wanted.Way, part);
    }
}
