/*
 * Builds and updates the views of simple props, which share one form of node: an EntityView with a
 * ThingView beside it. The table feeds the template list, and each builder hands its model name to
 * a new view. The view makes its mesh and outline once, then reads the predicted frame on each
 * update.
 */
namespace Draskel.Client;

/// Shows what stands about: boxes, barrels, stations. The model has the name of the thing.
public sealed class ThingView(string model) : SessionCallbacks
{
    /// <summary>
    /// The two names differ only for thrown_turret, which is drawn with the mesh of map_turret.
    /// </summary>
    static readonly (string Prototype, string Model)[] looks =
    [
        ("box_crate", "box_crate"), ("box_small", "box_small"), ("box_solo", "box_solo"), ("box_drop", "box_drop"), ("box_keycard", "box_keycard"),
        ("box_safe", "box_safe"), ("barrel", "barrel"), ("mine", "mine"), ("station", "station"), ("map_turret", "map_turret"),
        ("thrown_turret", "map_turret"), ("cash_machine", "cash_machine"), ("pot", "pot"), ("practice_target", "practice_target"),
    ];

    readonly Node shown = new("Model");
    readonly Outline outline = new() { Enabled = false };

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => looks.Select(entry => (entry.Prototype, (Func<Node>)(() => Build(entry.Model))));

    static Node Build(string model) => new("Thing") { new EntityView(), new ThingView(model) };

    protected override void OnCreated()
    {
        var renderer = new Renderer { Mesh = Mesh.Of(model) };
        shown.Add(renderer);
        Node.Add(shown);
        outline.Renderers = [renderer];
        Node.Add(outline);
    }

    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Predicted;
        var entity = Node.Get<EntityView>()!.Entity;
        // Atan2 takes X before Z, so the angle is a yaw from the Z axis: a direction along +X
        // gives 90. A zero direction is left out, since it would snap the turret to 0 instead of
        // keeping its last rotation.
        if (frame.TryGet(entity, out AutomaticTurret turret) && turret.IsDeployed && turret.CurrentAimDirection != default)
            shown.Rotation = Angles.Rotation(0, float.RadiansToDegrees(MathF.Atan2(turret.CurrentAimDirection.X.ToFloat(), turret.CurrentAimDirection.Z.ToFloat())), 0);
        if (frame.TryGet(entity, out ExplosiveBarrel barrel) && barrel.HasExploded) Node.Active = false;
        if (frame.TryGet(entity, out Health health) && health.IsDead) Node.Active = false;

        // What can be used stands out as soon as one is near enough.
        outline.Enabled = Surroundings.Instance?.IsNear(entity) == true;
    }
}
