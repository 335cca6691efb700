namespace Draskel.Client;

/// Which prototype has which look, and which kind of view.
static class EnemyTemplates
{
    static readonly EnemyLook runner = new("Runner", "runner", "runnerMotion", "e_claw") { Voice = "enemy.growl" };
    static readonly EnemyLook gunner = new("Gunner", "gunner", "enemyMotion", "e_pistol", .95f);
    static readonly EnemyLook grenadier = new("Grenadier", "grenadier", "enemyMotion", "e_grenade");
    static readonly EnemyLook drone = new("Drone", "attack_drone", "flyerMotion", "e_drone") { Height = 1.3f };
    static readonly EnemyLook brute = new("Brute", "brute", "bruteMotion") { Voice = "enemy.windup" };
    static readonly Color pale = new(214, 232, 190), dark = new(205, 150, 165);

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() =>
    [
        Row("enemy_zombie", runner with { Name = "Stray", Size = .95f, Tint = pale }, Clawed),
        Row("enemy_fodder", runner, Clawed),
        Row("enemy_medium", runner with { Name = "Stalker", Weapon = "e_claw_medium", Size = 1.12f }, Clawed),
        Row("enemy_hard", runner with { Name = "Ripper", Weapon = "e_claw_hard", Size = 1.25f, Tint = dark }, Clawed),
        Row("enemy_big", new("Thug", "brute", "thugMotion", "e_claw_big", .72f) { Tint = pale, Voice = "enemy.growl" },
            body => new BigFodderEnemyView(body) { _isWeaponAttackAnimated = true }),
        Row("enemy_pistol", gunner, body => new PistolEnemyView(body)),
        Row("enemy_burst", gunner with { Name = "Raider", Weapon = "e_burst", Size = 1.04f }, body => new EnemyView(body)),
        Row("enemy_shotgun", gunner with { Name = "Breacher", Weapon = "e_shotgun", Size = 1.15f, Tint = dark },
            body => new EnemyView(body)),
        Row("enemy_sniper", new("Sniper", "sniper", "enemyMotion", "e_sniper"), body => new SniperEnemyView(body)),
        Row("enemy_grenade", grenadier, body => new GrenadeEnemyView(body)),
        Row("enemy_missile", grenadier with { Name = "Rocketeer", Weapon = "e_missile", Size = 1.12f, Tint = dark },
            body => new EnemyView(body)),
        Row("enemy_drone", drone, body => new ArmedDroneEnemyView(body)),
        Row("enemy_swarm", drone with { Name = "Swarm Drone", Weapon = null, Size = .6f, Height = 1 },
            body => new SwarmDroneEnemyView(body)),
        Row("enemy_brute", brute, body => new BruteEnemyView(body)),
        Row("boss_brute", brute with { Name = "Chief Brute", Size = 1.25f, Tint = dark }, body => new BruteEnemyView(body)),
        Row("boss_juggernaut", new("Juggernaut", "juggernaut", "juggernautMotion", Size: 1.15f) { Voice = "enemy.horn" },
            body => new JuggernautEnemyView(body)),
    ];

    static EnemyView Clawed(EnemyBody body) => new(body) { _isWeaponAttackAnimated = true };

    static (string, Func<Node>) Row(string prototype, EnemyLook look, Func<EnemyBody, EnemyView> view)
    {
        return (prototype, Build);

        Node Build()
        {
            var body = new EnemyBody(look);
            body.Root.Add(view(body));
            return body.Root;
        }
    }
}
