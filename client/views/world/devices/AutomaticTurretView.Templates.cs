namespace Draskel.Client;

public sealed partial class AutomaticTurretView
{
    // How the range of a turret is marked on the ground. A turret that a player has thrown can shoot further than the picture shows, so only `OwnRange` around
    // it is marked: the full range would tint the whole picture.
    private const float OwnRange = 3, OwnAlpha = .16f, FullAlpha = .1f, DegreesOfArc = 10;

    /// <summary>A turret that belongs to the map. The whole range in which it looks for targets is marked on the ground, so that players can stay
    /// outside.</summary>
    [Template("map_turret")]
    private static Node OfTheMap() =>
        Build(GameAssets.Find<EntityPrototype>("map_turret").Find<TargetProviderPrototype>()!.Distance.ToFloat(), FullAlpha);

    [Template("thrown_turret")]
    private static Node Thrown() => Build(OwnRange, OwnAlpha, isAround: true);

    private static Node Build(float reach, float alpha, bool isAround = false)
    {
        var root = new Node("Turret") { new EntityView(), Touchable(.8f, 1.6f, .8f) };
        var model = root.Pivot("Model");
        var legs = model.Model("turret_legs");
        var pivot = model.Pivot("Pivot");
        var head = pivot.Model("turret_head");
        Renderer[] arms = [head.Node.Model("turret_arm"), head.Node.Model("turret_arm")];
        Renderer[] barrels = [.. arms.Select(arm => arm.Node.Model("turret_barrel"))];
        Renderer[] parts = [legs, head, head.Node.Model("turret_eye"), .. arms, .. barrels];
        var cannon = Content.Build("turret_gun");
        cannon.LocalScale = new(2);
        pivot.Add(cannon);

        var wreck = root.Model("turret_wreck").Node;
        wreck.Looping(AreaLooks.Smoulder, new(0, .5f, 0)).PlayWhenEnabled = true;
        wreck.Active = false;

        // The mark lies below shadows and the rings at players' feet. Otherwise, it would hide them.
        var range = root.Pivot("Range", new(0, .077f, 0));
        var (shape, halfSight) = isAround ? ("turret_range_around", 180) : ("turret_range", Turrets.HalfSight);
        var sector = range.Model(shape, material: new() { Blend = Blend.Transparent, Alpha = alpha });
        sector.CastShadows = false;
        sector.Node.LocalScale = new(reach, 1, reach);
        var bar = HealthDisplayer.BuildAbove(1.7f);
        root.Add(bar.Node);
        var edges = new Line { World = false, Width = .04f };
        for (var angle = -halfSight; angle <= halfSight; angle += DegreesOfArc)
            edges.Points.Add(Vector3.Transform(new(0, .02f, reach), Angles.Rotation(0, angle, 0)));
        if (!isAround) edges.Points = [default, .. edges.Points, default];
        root.Add(new AutomaticTurretView
        {
            Model = model, Pivot = pivot, ArmPivots = [.. arms.Select(arm => arm.Node)],
            Barrels = [.. barrels.Select(barrel => barrel.Node)],
            Renderers = [head, .. arms], Flickerer = root.Flickering(parts), DestroyedModel = wreck,
            CannonView = cannon.Get<WeaponView>()!,
            RangeIndicatorPivot = range, RangeIndicator = sector,
            RangeIndicatorEdges = range.Hang(edges),
            Laser = pivot.Hang(new Line { World = false, Width = .03f, Points = { default, default } }, new(0, .05f, .3f)),
            Outline = root.Hang(new Outline { Color = new(255, 197, 61), Renderers = [.. parts], Enabled = false }),
            InteractionZone = root.Looping(AreaLooks.Ripples(0xFFC53D, .6f, 1.6f), new(0, .14f, 0)),
            AudioSource = root.Speaker(), ImpulseSource = root.Add<CameraShake>(), HealthDisplayer = bar,
        });
        return root;
    }
}
