using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>Plays a controller's states on a skeleton. Unknown names are warned of once, then ignored.</summary>
public class Animator : Component
{
    // In units a second. A figure that seems to be faster hasn't walked, but was moved to another place.
    private const float FastestWalk = 40;

    private static readonly HashSet<(string Kind, string Name)> Warned = [];

    private readonly List<LayerPlayback> _layers = [];
    private float[] _values = [];
    private MotionController? _controller;
    private Vector3 _lastPosition;
    private float _pace;

    /// <summary>Another controller can take over at any time. States, times and parameters of the same names go on.</summary>
    public MotionController Controller { get => _controller!; set => Change(value); }

    /// <summary>The bones that it moves.</summary>
    public Skeleton? Skeleton { get; set; }

    public void Set(string name, float value)
    {
        var place = Find(name);
        if (place >= 0) _values[place] = value;
    }

    public void Set(string name, int value) => Set(name, (float)value);
    public void Set(string name, bool value) => Set(name, value ? 1f : 0);
    public bool GetBool(string name) => Find(name) is >= 0 and var place && _values[place] > 0;

    /// <summary>The trigger counts until the next picture. A state that can't begin at once misses it.</summary>
    public void Trigger(string name) => Set(name, 1f);

    /// <summary>Enters the state at once, whatever the figure does now.</summary>
    public void Play(string state, int layer = 0)
    {
        if (layer < _layers.Count && !_layers[layer].Play(state, _values)) Warn("state", state);
    }

    /// <summary><c>fraction</c>: how long the fade takes, as a part of the state's length.</summary>
    public void CrossFade(string state, float fraction)
    {
        if (_layers.Count > 0 && !_layers[0].CrossFade(state, fraction, _values)) Warn("state", state);
    }

    /// <summary>The name of the state that a layer is in.</summary>
    public string StateOf(int layer = 0) => layer < _layers.Count ? _layers[layer].Name : "";

    protected internal override void CopyFrom(Component original) => Controller = ((Animator)original).Controller;

    internal override void SwitchedOn()
    {
        _lastPosition = Node.Position;
        Animation.Animators.Add(this);
    }

    internal override void SwitchedOff() => Animation.Animators.Remove(this);

    internal void Step()
    {
        if (_controller == null) return;
        var size = MathF.Max(.01f, Node.Scale.Y * (Skeleton?.Size ?? 1));
        var way = (Node.Position - _lastPosition) with { Y = 0 };
        _lastPosition = Node.Position;
        if (Clock.Delta > 0)
        {
            var speed = way.Length() / Clock.Delta;
            _pace = speed < FastestWalk ? speed / size : 0;
        }

        foreach (var layer in _layers) layer.Choose(_values);
        for (var i = _controller.Parameters.Count; i < _values.Length; i++) _values[i] = 0;

        // The layers advance after the triggers are reset: events of their clips may set triggers for the next picture, and may swap the controller.
        for (var i = 0; i < _layers.Count; i++) _layers[i].Advance(_values, _pace, Node);
    }

    internal void Pose(bool isSeen)
    {
        if (_controller == null || Skeleton == null) return;
        if (!isSeen)
        {
            foreach (var layer in _layers) layer.Hide();
            return;
        }

        var pose = Poses.Idle;
        foreach (var layer in _layers) layer.Show(ref pose);
        Skeleton.Stand(pose);
        LimbGoals.Ask(Node, Skeleton, pose);
    }

    private void Change(MotionController to)
    {
        if (ReferenceEquals(to, _controller)) return;
        var next = to.FirstValues();
        if (_controller != null)
            foreach (var name in _controller.Parameters.Keys.Concat(_controller.Triggers))
                if (to.Place(name) is >= 0 and var place) next[place] = _values[_controller.Place(name)];
        _controller = to;
        _values = next;
        for (var i = 0; i < to.Layers.Length; i++)
            if (i < _layers.Count) _layers[i].Change(to.Layers[i]);
            else _layers.Add(new(to.Layers[i]));
        if (_layers.Count > to.Layers.Length) _layers.RemoveRange(to.Layers.Length, _layers.Count - to.Layers.Length);
    }

    private int Find(string name)
    {
        var place = _controller?.Place(name) ?? -1;
        if (place < 0 && _controller != null) Warn("parameter", name);
        return place;
    }

    private void Warn(string kind, string name)
    {
        if (Warned.Add((kind, name))) Log.Warn($"The animator has no {kind} \"{name}\".", Node);
    }
}
