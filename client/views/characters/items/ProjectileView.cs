/*
 * Registers a template for each projectile prototype and gives a new projectile its look. Each
 * template pairs an EntityView with a ProjectileView, which waits until the entity is instantiated
 * before it reads the emitter and the speed. The emitter decides the colour, and the speed sets
 * the length of the line for shots without a model.
 */
namespace Draskel.Client;

/// Shows what flies: a bright line for bullets, a thing with a trail for all else.
public sealed class ProjectileView(string? model) : SessionCallbacks
{
    static readonly Color ours = new(0, 191, 164), theirs = new(255, 80, 48);

    static readonly (string Prototype, string? Model)[] looks =
    [
        ("bullet", null), ("pellet", null), ("enemy_bullet", null), ("drone_bullet", null), ("pattern_shot", null), ("orb", null),
        ("launcher_shell", "grenade"), ("grenade_shell", "grenade"), ("enemy_shell", "grenade"), ("enemy_rocket", "airstrike"),
        ("air_missile", "airstrike"), ("knife_blade", "knife"),
    ];

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => looks.Select(entry => (entry.Prototype, (Func<Node>)(() => Build(entry.Model))));

    static Node Build(string? model) => new("Projectile") { new EntityView(), new ProjectileView(model) };

    protected override void OnCreated() => Node.Get<EntityView>()!.Instantiated.Subscribe(this, Show);

    void Show(Game game)
    {
        var entity = Node.Get<EntityView>()!.Entity;
        var projectile = game.Predicted.TryGet(entity, out Projectile found) ? found : default;
        // The && binds before the ||, so an enemy's shot has the colour theirs. Any other shot is
        // ours only if its emitter is the local player or known to be on his team; without a
        // GameManager, others count as theirs.
        var color = game.Predicted.Has<Enemy>(projectile.Emitter) || !Q.IsMe(projectile.Emitter) && GameManager.Instance?.IsInSameTeamAsLocal(projectile.Emitter) != true
            ? theirs : ours;
        if (model != null)
        {
            Node.Add(new Node("Model") { new Renderer { Mesh = Mesh.Of(model) } });
            Node.Add(new Trail { Seconds = .35f, Width = .1f, Adds = .5f, Material = new() { Blend = Blend.Transparent, ["_BaseColor"] = color } });
            return;
        }

        // A speed of 20 gives a length of .7. Speeds up to 10 give .35, as does an entity without
        // a Projectile, whose speed is 0.
        var length = Math.Clamp(projectile.TravelSpeed.ToFloat() * .035f, .35f, 1.5f);
        Node.Add(new Line { World = false, Style = LineStyle.Shot, Points = { new(0, 0, -length), Vector3.Zero }, End = color, Width = .3f });
    }
}
