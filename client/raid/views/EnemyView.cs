using Draskel.Engine.Figures;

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

    readonly Figure figure = new() { OnFours = look.IsDog };
    readonly Node body = new("Body") { LocalPosition = new(0, look.Height, 0) };

    public EntityHandle Entity => Node.Get<EntityView>()!.Entity;
    public Figure Figure => figure;

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() => looks.Select(entry => (entry.Prototype, (Func<Node>)(() => Build(entry.Look))));

    static Node Build(EnemyLook look) => new("Enemy") { new EntityView(), new EnemyView(look) };

    protected override void OnCreated()
    {
        Node.Add(body);
        body.Add(figure);
        figure.Wear(Mesh.OfFigure(look.Figure), look.Size);
    }

    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Predicted;
        if (!frame.Exists(Entity)) return;
        var isDead = frame.Has<Health>(Entity) && frame.Ref<Health>(Entity).IsDead;
        var fights = frame.TryGet(Entity, out Enemy enemy) && (enemy.IsTryingToUseWeapon || enemy.IsUsingWeapon || enemy.CurrentAttackHasStarted);
        figure.Lies = isDead || look.Flies;
        figure.Gait = look.IsDog ? Gait.Trot : look.IsGiant ? Gait.Stomp : fights ? Gait.AimedWalk : Gait.Run;
        figure.Stance = look.Flies ? default : isDead ? Poses.Fallen : Standing(enemy, fights);
        if (look.Flies) body.LocalPosition = new(0, isDead ? .1f : look.Height + .08f * MathF.Sin(Clock.Time * 3 + Entity.Index), 0);
    }

    public void OnFired() => figure.Fire();

    public void OnReloading()
    {
        if (!look.IsGiant && !look.IsDog && !look.Flies) figure.Play(Clips.Reload);
    }

    public void OnHit() => figure.Flash();

    Pose Standing(in Enemy enemy, bool fights)
    {
        if (look.IsDog) return figure.Speed > .5f ? Poses.DogRun : Poses.DogStand;
        if (look.IsGiant) return enemy.CurrentAttackAnticipationHasStarted && !enemy.CurrentAttackHasStarted ? Poses.BruteWindUp
            : enemy.CurrentAttackHasStarted && !enemy.CurrentAttackRemissionHasStarted ? Poses.BruteSlam : Poses.BruteStand;
        if (look.Figure == "runner") return fights ? Poses.Leap : Poses.Prowl;
        return fights ? Poses.Aim : figure.Speed > .5f ? Poses.Run : Poses.Idle;
    }
}

/// Which figure an enemy has, and how large it is. `Height`: above the ground, for those who fly.
public sealed record EnemyLook(string Figure, float Size = 1, float Height = 0)
{
    public bool IsDog => Figure == "dog";
    public bool IsGiant => Figure is "brute" or "juggernaut";
    public bool Flies => Height > 0;
}
