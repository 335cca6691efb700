/*
 * Builds a template for each enemy prototype and poses its figure from the predicted frame. The
 * table pairs prototypes with looks, and Build puts an EntityView and this view on one root node.
 * OnViewUpdate turns the entity's state into animator switches, while shots, reloads and hits
 * arrive through the On methods and play once.
 */
namespace Draskel.Client;

/// Shows an enemy, a dog or a drone.
public sealed class EnemyView(EnemyLook look) : SessionCallbacks, IFighterView
{
    static readonly (string Prototype, EnemyLook Look)[] looks =
    [
        ("enemy_zombie", new("runner", .95f)), ("enemy_fodder", new("runner")), ("enemy_medium", new("runner", 1.1f)), ("enemy_hard", new("runner", 1.2f)),
        ("enemy_big", new("brute", .85f)), ("enemy_pistol", new("gunner", .95f)), ("enemy_burst", new("gunner")), ("enemy_shotgun", new("gunner", 1.1f)),
        ("enemy_grenade", new("grenadier")), ("enemy_missile", new("grenadier", 1.12f)), ("enemy_sniper", new("sniper")),
        ("enemy_drone", new("attack_drone", 1, Height: 1.4f)), ("enemy_swarm", new("magnet_drone", .8f, Height: 1.2f)),
        ("enemy_brute", new("brute")), ("boss_brute", new("brute", 1.25f)), ("boss_juggernaut", new("juggernaut", 1.15f)),
        ("dog", new("dog")), ("attack_drone", new("attack_drone", 1, Height: 1.6f)), ("magnet_drone", new("magnet_drone", 1, Height: 1.6f)),
    ];

    readonly Figure figure = new() { Motion = look.Motion };
    /// <summary>
    /// Stands between the root and the figure, so size and hovering change this node and leave the
    /// root as it is.
    /// </summary>
    readonly Node body = new("Body") { LocalPosition = new(0, look.Height, 0) };

    public EntityHandle Entity => Node.Get<EntityView>()!.Entity;
    public Figure Figure => figure;

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => looks.Select(entry => (entry.Prototype, (Func<Node>)(() => Build(entry.Look))));

    static Node Build(EnemyLook look) => new("Enemy") { new EntityView(), new EnemyView(look) };

    protected override void OnCreated()
    {
        // The figure must be on its node before Wear, which builds the skeleton on that node and
        // scales it.
        Node.Add(body);
        body.Add(figure);
        figure.Wear(Mesh.OfFigure(look.Figure), look.Size);
    }

    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Predicted;
        if (!frame.Exists(Entity)) return;
        // An entity without Health counts as alive.
        var isDead = frame.Has<Health>(Entity) && frame.Ref<Health>(Entity).IsDead;
        figure.Animator.Set("isDead", isDead);
        if (frame.TryGet(Entity, out Enemy enemy))
        {
            // Winding up ends when the attack starts, and striking ends when its remission starts.
            // Aiming spans the whole time in which CurrentAttackHasStarted is true.
            figure.Animator.Set("isAiming", enemy.IsTryingToUseWeapon || enemy.IsUsingWeapon || enemy.CurrentAttackHasStarted);
            figure.Animator.Set("isWindingUp", enemy.CurrentAttackAnticipationHasStarted && !enemy.CurrentAttackHasStarted);
            figure.Animator.Set("isStriking", enemy.CurrentAttackHasStarted && !enemy.CurrentAttackRemissionHasStarted);
        }
        // A flyer of height 1.4 sways between 1.32 and 1.48, about once in 2.1 seconds. The
        // entity's index shifts the wave, so that neighbours don't move in step. A dead one lies
        // at .1.
        if (look.Flies) body.LocalPosition = new(0, isDead ? .1f : look.Height + .08f * MathF.Sin(Clock.Time * 3 + Entity.Index), 0);
    }

    public void OnFired() => figure.Fire();

    public void OnReloading() => figure.Animator.Trigger("reload");

    public void OnHit()
    {
        figure.Flash();
        figure.Animator.Trigger("hit");
    }
}

/// Which figure an enemy has, and how large it is. `Height`: above the ground, for those who fly.
public sealed record EnemyLook(string Figure, float Size = 1, float Height = 0)
{
    /// <summary>
    /// A height above 0 also selects the flyer's motion, before the figure's name is looked at.
    /// </summary>
    public bool Flies => Height > 0;

    /// The file of its movements.
    public string Motion => Flies ? "flyerMotion" : Figure switch
    {
        "dog" => "dogMotion",
        "brute" => "giantMotion",
        "juggernaut" => "juggernautMotion",
        "runner" => "runnerMotion",
        _ => "characterMotion",
    };
}
