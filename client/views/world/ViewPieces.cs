namespace Draskel.Client;

/// <summary>Helpers from which the views of the world are built.</summary>
public static class ViewPieces
{
    public static readonly Color Ours = new(34, 205, 176), Theirs = new(226, 59, 46);

    /// <summary>Calls <c>handler</c> for events about this view's entity. Every view gets every event of the type, so the comparison must allocate
    /// nothing.</summary>
    public static void Hear<TEvent>(this EntityView view, Component owner, Func<TEvent, EntityHandle> about, Action<TEvent> handler,
        int order = 0)
        where TEvent : class => SimulationEvents.Subscribe<TEvent>(owner, happened =>
    {
        if (about(happened) == view.Entity && !view.Entity.IsNone) handler(happened);
    }, order);

    /// <summary>Like <c>Hear</c>, but the handler is called only once for each event, when it is confirmed.</summary>
    public static void HearTrue<TEvent>(this EntityView view, Component owner, Func<TEvent, EntityHandle> about, Action<TEvent> handler)
        where TEvent : class => SimulationEvents.SubscribeTrue<TEvent>(owner, happened =>
    {
        if (about(happened) == view.Entity && !view.Entity.IsNone) handler(happened);
    });

    /// <summary>Gives a component a node of its own below this one.</summary>
    public static T Hang<T>(this Node parent, T component, Vector3 at = default, float size = 1) where T : Component
    {
        parent.Add(new Node(typeof(T).Name) { LocalPosition = at, LocalScale = new(size), Components = { component } });
        return component;
    }

    public static Node Pivot(this Node parent, string name, Vector3 at = default)
    {
        var pivot = new Node(name) { LocalPosition = at };
        parent.Add(pivot);
        return pivot;
    }

    public static Renderer Model(this Node parent, string model, Vector3 at = default, Material? material = null)
    {
        var renderer = parent.Hang(new Renderer { Mesh = Mesh.Of(model) }, at);
        if (material != null) renderer.SharedMaterials = [material];
        return renderer;
    }

    /// <summary>Adds an effect that goes on until it is stopped.</summary>
    public static ParticleEffect Looping(this Node parent, EffectLook look, Vector3 at = default, float size = 1) =>
        parent.Hang(new ParticleEffect { Look = look, Loop = true }, at, size);

    /// <summary>Adds a source for sounds that are heard from where the node is.</summary>
    public static AudioSource Speaker(this Node node)
    {
        var source = new AudioSource { SpatialBlend = 1 };
        node.Add(source);
        return source;
    }

    public static Flickerer Flickering(this Node node, params Renderer[] renderers)
    {
        var flickerer = new Flickerer { MaterialController = new() { Renderers = [.. renderers] } };
        node.Add(flickerer.MaterialController);
        node.Add(flickerer);
        return flickerer;
    }

    public static Material Painted(Color color) => new() { ["_BaseColor"] = color };

    public static float DistanceToLocalPlayer(Node node) =>
        GameManager.Instance?.LocalView.OrNone() is { } player ? Vector3.Distance(player.Node.Position, node.Position) : 0;

    /// <summary>Shakes the camera: the further away the impulse is from the local player, the less. What is out of sight doesn't shake it.</summary>
    public static void GenerateNearby(this CameraShake impulse, float strength = 1)
    {
        const float sight = 16, usualPush = .15f;
        var share = 1 - DistanceToLocalPlayer(impulse.Node) / sight;
        if (share > 0) impulse.Generate(new(0, -usualPush * strength * share, 0));
    }

    /// <summary>Moves a node to a height in the world. Its other two coordinates may change while it moves.</summary>
    public static Tween Lift(this Node node, float height, float seconds) =>
        Tweens.To(node, () => node.Position.Y, y => node.Position = node.Position.SetY(y), height, seconds);

    /// <summary>Degrees about the up axis from one direction on the ground to another, positive to the right. 0 if one of them has no length.</summary>
    public static float SignedAngle(Vector3 from, Vector3 to)
    {
        var (cross, dot) = (from.Z * to.X - from.X * to.Z, from.X * to.X + from.Z * to.Z);
        return cross == 0 && dot == 0 ? 0 : float.RadiansToDegrees(MathF.Atan2(cross, dot));
    }

    public static float MoveTowards(float from, float to, float step) => from + Math.Clamp(to - from, -step, step);

    public static Quaternion RotateTowards(Quaternion from, Quaternion to, float degrees)
    {
        var angle = float.RadiansToDegrees(2 * MathF.Acos(MathF.Min(1, MathF.Abs(Quaternion.Dot(from, to)))));
        return angle <= degrees ? to : Quaternion.Slerp(from, to, degrees / angle);
    }

    /// <summary>The node of the target that an entity has picked. Null: it has none, or the target has no view.</summary>
    public static Node? TargetOf(Frame frame, EntityHandle entity) =>
        frame.Has<TargetProvider>(entity) ? EntityViews.Find(frame.Ref<TargetProvider>(entity).TargetEntity)?.Node : null;
}
