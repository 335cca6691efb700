using System.Numerics;
using Draskel.Engine.Figures;

namespace Draskel.Engine;

/// <summary>Plays a controller's states on a skeleton. Unknown names are warned of once, then ignored.</summary>
public class Animator : Component
{
    // In units a second. A figure that seems to be faster hasn't walked, but was moved to another place.
    const float FastestWalk = 40;

    static readonly HashSet<(string Kind, string Name)> warned = [];

    readonly List<LayerPlayback> layers = [];
    float[] values = [];
    MotionController? controller;
    Vector3 lastPosition;
    float pace;

    /// <summary>Another controller can take over at any time. States, times and parameters of the same names go on.</summary>
    public MotionController Controller { get => controller!; set => Change(value); }

    /// <summary>The bones that it moves.</summary>
    public Skeleton? Skeleton { get; set; }

    public void Set(string name, float value)
    {
        var place = Find(name);
        if (place >= 0) values[place] = value;
    }

    public void Set(string name, int value) => Set(name, (float)value);
    public void Set(string name, bool value) => Set(name, value ? 1f : 0);
    public bool GetBool(string name) => Find(name) is >= 0 and var place && values[place] > 0;

    /// <summary>The trigger counts until the next picture. A state that can't begin at once misses it.</summary>
    public void Trigger(string name) => Set(name, 1f);

    /// <summary>Enters the state at once, whatever the figure does now.</summary>
    public void Play(string state, int layer = 0)
    {
        if (layer < layers.Count && !layers[layer].Play(state, values)) Warn("state", state);
    }

    /// <summary><c>fraction</c>: how long the fade takes, as a part of the state's length.</summary>
    public void CrossFade(string state, float fraction)
    {
        if (layers.Count > 0 && !layers[0].CrossFade(state, fraction, values)) Warn("state", state);
    }

    /// <summary>The name of the state that a layer is in.</summary>
    public string StateOf(int layer = 0) => layer < layers.Count ? layers[layer].Name : "";

    protected internal override void CopyFrom(Component original) => Controller = ((Animator)original).Controller;

    internal override void SwitchedOn()
    {
        lastPosition = Node.Position;
        Animation.Animators.Add(this);
    }

    internal override void SwitchedOff() => Animation.Animators.Remove(this);

    internal void Step()
    {
        if (controller == null) return;
        var size = MathF.Max(.01f, Node.Scale.Y * (Skeleton?.Size ?? 1));
        var way = (Node.Position - lastPosition) with { Y = 0 };
        lastPosition = Node.Position;
        if (Clock.Delta > 0)
        {
            var speed = way.Length() / Clock.Delta;
            pace = speed < FastestWalk ? speed / size : 0;
        }

        foreach (var layer in layers) layer.Choose(values);
        for (var i = controller.Parameters.Count; i < values.Length; i++) values[i] = 0;

        // The layers advance after the triggers are reset: events of their clips may set triggers for the next picture, and may swap the controller.
        for (var i = 0; i < layers.Count; i++) layers[i].Advance(values, pace, Node);
    }

    internal void Pose(bool isSeen)
    {
        if (controller == null || Skeleton == null) return;
        if (!isSeen)
        {
            foreach (var layer in layers) layer.Hide();
            return;
        }

        var pose = Poses.Idle;
        foreach (var layer in layers) layer.Show(ref pose);
        Skeleton.Stand(pose);
        LimbGoals.Ask(Node, Skeleton, pose);
    }

    void Change(MotionController to)
    {
        if (ReferenceEquals(to, controller)) return;
        var next = to.FirstValues();
        if (controller != null)
            foreach (var name in controller.Parameters.Keys.Concat(controller.Triggers))
                if (to.Place(name) is >= 0 and var place) next[place] = values[controller.Place(name)];
        controller = to;
        values = next;
        for (var i = 0; i < to.Layers.Length; i++)
            if (i < layers.Count) layers[i].Change(to.Layers[i]);
            else layers.Add(new(to.Layers[i]));
        if (layers.Count > to.Layers.Length) layers.RemoveRange(to.Layers.Length, layers.Count - to.Layers.Length);
    }

    int Find(string name)
    {
        var place = controller?.Place(name) ?? -1;
        if (place < 0 && controller != null) Warn("parameter", name);
        return place;
    }

    void Warn(string kind, string name)
    {
        if (warned.Add((kind, name))) Log.Warn($"The animator has no {kind} \"{name}\".", Node);
    }
}
