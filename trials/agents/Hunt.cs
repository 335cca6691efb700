/*
 * Lets enemies and the hunted fight in a simulated frame and records what comes of it. The
 * constructor assembles the map, spawns both sides and starts the game, so a new object is ready
 * to run. Run repeats Step, tallies the tick's events in Deeds and lets Watch look at intervals; a
 * caller who uses Step directly goes without this bookkeeping. The two lists hold handles only,
 * and health is read from the frame whenever a side is judged.
 */
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Agents;

/// <summary>Enemies that hunt a squad of bots, or a player, in a walled yard with some cover or on a map of the game.</summary>
public sealed class Hunt : IDisposable
{
    public const int TicksPerSecond = 60;
    private const int HalfYard = 24;

    /// <summary>
    /// Centres of the blocks. With y = 1 and the half height of 1 from Wall, each stands on the
    /// floor and reaches from 0 to 2.
    /// </summary>
    private static readonly FixedVector3[] Blocks = [new(8, 1, 6), new(-9, 1, 3), new(2, 1, -9), new(-6, 1, -13), new(13, 1, -10)];

    private readonly TestFrame _test;
    private readonly List<EntityHandle> _squad = [];
    private readonly List<EntityHandle> _enemies = [];

    public IReadOnlyList<EntityHandle> Squad => _squad;

    public IReadOnlyList<EntityHandle> Enemies => _enemies;

    /// <summary>Without bots the enemies hunt a player who doesn't shoot.</summary>
    public Hunt(AssetDatabase content, AssetGuid enemy, int count, int bots, WeaponConfig weapon, int seed, string map = "yard")
    {
        var assets = new AssetDatabase(content);
        foreach (var asset in Yard()) assets.Add(asset);
        var config = new RuntimeConfig
        {
            Seed = seed, Map = AssetGuid.Of(map), GameplaySettings = AssetGuid.Of("gameplay"),
            TeamSize = TeamMembers.Seats, SoloMode = true,
            GameModeCode = GameMode.Raid,
        };
        _test = new TestFrame(new DraskelGame(), config, assets, slots: 1, log: static (level, line) =>
        {
            if (level == LogLevel.Error) throw new InvalidOperationException(line);
        });

        for (var i = 0; i < bots; i++)
        {
            var bot = PlayerSpawnSystem.SpawnPlayer(Frame, new PlayerLink { UserId = $"Bot_{i}" }, AssetGuid.Of("bot_medium"));
            Frame.Place(bot, new FixedVector3(i * 2, 0, -5), FixedQuaternion.Identity);
            _squad.Add(bot);
        }

        if (bots == 0) _squad.Add(Join());
        Frame.Global.Playing = true;
        Frame.Global.RaidTimer = 3600;
        Frame.Signals.OnGameStart();
        foreach (var bot in _squad)
        {
            var item = InventoryItem.FromConfig(weapon.Id, ItemType.Weapon, 1, 1);
            Frame.Ref<WeaponSlot>(bot).Set(Frame, ref item, sendEvent: false);
        }

        // Rows of eight, two units apart: enemy 0 stands at x = -5, z = 5, enemy 7 at x = 9, and
        // enemy 8 begins the next row at z = 7.
        for (var i = 0; i < count; i++)
            _enemies.Add(Enemy.Spawn(Frame, enemy, new FixedVector3((i % 8 * 2) - 5, 0, 5 + (i / 8 * 2)), []));
    }

    public AgentWatch Watch { get; } = new();

    public Frame Frame => _test.Frame;

    /// <summary>
    /// Whole seconds of the latest Run, rounded down: a hunt that ends at tick 150 gives 2. Deeds,
    /// in contrast, add up over several runs.
    /// </summary>
    public int Seconds { get; private set; }

    /// <summary>What each kind of character did, and how often: for example, attack, hit or kill another.</summary>
    public SortedDictionary<string, int> Deeds { get; } = [];

    /// <summary>Runs the hunt for <c>seconds</c>, or until all enemies or all that they hunt are dead. <c>isEndless</c>: nobody dies.</summary>
    public void Run(int seconds, bool isEndless)
    {
        for (var tick = 1; tick <= seconds * TicksPerSecond; tick++)
        {
            Step(isEndless);
            foreach (var raised in _test.Events) Count(raised);
            if (tick % AgentWatch.TicksBetweenLooks == 0) Watch.Look(Frame);
            Seconds = tick / TicksPerSecond;
            // A side with nobody in it counts as dead, so a hunt with no enemies ends after its
            // first tick.
            if (AreDead(_squad) || AreDead(_enemies)) return;
        }
    }

    public void Step(bool isEndless)
    {
        _test.With(0, HandsOfPlayer(Frame.Number).Pack()).Step();
        // Healing follows the step, so hits still raise their events, but the lost health is back
        // before the next tick.
        if (isEndless) Heal();
    }

    public IEnumerable<T> Raised<T>() where T : EventBase => _test.Raised<T>();

    /// <summary>
    /// If both sides are dead after the same tick, the enemies' death decides, as it is checked
    /// first.
    /// </summary>
    public string Outcome => AreDead(_enemies) ? "the enemies are dead" : AreDead(_squad) ? "the enemies have won" : "undecided";

    public void Dispose() => _test.Dispose();

    /// <summary>
    /// Puts the player's data in slot 0 and runs one step before it looks for his character. It is
    /// called only when there are no bots, whose links the search would meet as well.
    /// </summary>
    private EntityHandle Join()
    {
        _test.With(0, new RuntimePlayer { UserId = "player", Username = "player", CharacterPrototype = AssetGuid.Of("player") }).Step();
        var player = EntityHandle.None;
        foreach (var entity in Frame.Each<PlayerLink>()) player = entity;
        Frame.Place(player, new FixedVector3(0, 0, -5), FixedQuaternion.Identity);
        return player;
    }

    /// <summary>The player stands for five seconds, runs in circles for the next ten, and so on.</summary>
    private static Input HandsOfPlayer(int tick)
    {
        var seconds = (Fixed)tick / TicksPerSecond;
        // Whole seconds choose the phase, while the fraction keeps the turn smooth. Tick 450 is
        // 7.5 seconds: 7 % 15 isn't below 5, so he runs.
        return tick / TicksPerSecond % 15 < 5
            ? default
            : new Input { MoveDirection = new FixedVector2(FixedMath.Sin(seconds), FixedMath.Cos(seconds)) };
    }

    /// <summary>
    /// A character whose Health component is gone counts as dead too, and the check for it must
    /// come before Ref reads the value.
    /// </summary>
    private bool AreDead(List<EntityHandle> side) =>
        side.TrueForAll(one => !Frame.Has<Health>(one) || Frame.Ref<Health>(one).CurrentValue <= 0);

    private void Heal()
    {
        foreach (var one in Frame.Each<Health>()) Frame.Ref<Health>(one).CurrentValue = Frame.Ref<Health>(one).GetMaxHealth(Frame, one);
    }

    private void Count(EventBase raised)
    {
        // A windup counts only if its source is an enemy. That of a bot or player ends in null,
        // like other events without a case here, and isn't counted.
        var deed = raised switch
        {
            EventEnemyStartedAttackAnticipation attack => $"{Kind(attack.Entity)} announces {attack.AttackType}",
            EventEnemyStartedAttack attack => $"{Kind(attack.Entity)} begins {attack.AttackType}",
            EventWeaponAnticipation shot when Frame.Has<Enemy>(shot.Source) => $"{Kind(shot.Source)} winds up",
            EventWeaponAction shot => $"{Kind(shot.Source)} fires",
            EventDamaged hit => $"{Kind(hit.DamageInfo.Source)} hits {Kind(hit.DamageInfo.Target)}",
            EventKilled death => $"{Kind(death.Killer)} kills {Kind(death.Character)}",
            EventLastStandStarted fall => $"{Kind(fall.Source)} goes down",
            EventRecoverAlly help => $"{Kind(help.Source)} helps a mate up",
            _ => null,
        };
        if (deed != null) Deeds[deed] = Deeds.GetValueOrDefault(deed) + 1;
    }

    private string Kind(EntityHandle entity) => AgentWatch.KindOf(Frame, entity);

    private static IEnumerable<Asset> Yard()
    {
        var baker = new NavMeshBaker();
        // The walkable ground ends at 24, and the inner faces of the outer walls are at 24.5.
        // Likewise an obstacle is 5 wide around a block 4 wide, which keeps paths half a unit off
        // the walls.
        baker.AddGround(Outline.Box(default, new FixedVector2(HalfYard * 2, HalfYard * 2), 0));
        foreach (var block in Blocks) baker.AddObstacle(Outline.Box(block.XZ, new FixedVector2(5, 5), 0));
        var ground = baker.Bake("yard/Navmesh");
        yield return ground;
        yield return new MapAsset
        {
            Name = "yard", NavMeshes = [ground],
            StaticColliders =
            [
                new StaticCollider { Layer = Layers.Floor, Type = ColliderShape.Box, Position = new(0, -1, 0), Extents = new(40, 1, 40) },
                .. Blocks.Select(block => Wall(block, 2, 2)),
                Wall(new(0, 1, HalfYard + 1), HalfYard, Fixed.Half), Wall(new(0, 1, -HalfYard - 1), HalfYard, Fixed.Half),
                Wall(new(HalfYard + 1, 1, 0), Fixed.Half, HalfYard), Wall(new(-HalfYard - 1, 1, 0), Fixed.Half, HalfYard),
            ],
        };
    }

    private static StaticCollider Wall(FixedVector3 place, Fixed halfWidth, Fixed halfDepth) =>
        new() { Layer = Layers.Walls, Type = ColliderShape.Box, Position = place, Extents = new(halfWidth, 1, halfDepth) };
}
