using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Raids;

/// The one client of a raid without a window: brings a character, answers what the leader is asked, and plays in a simple way.
public sealed class RaidHost(PlayData mode, RaidGenerator generator) : ISessionCallbacks
{
    private const float Tick = 1f / 60;

    private readonly ClientRandom _random = new(1);
    private Game? _game;
    private RaidWaves? _waves;
    private float _ambushIn, _dropIn;

    /// What was drawn for the raid.
    public GeneratedRaid? Raid { get; private set; }

    /// Every event of the raid, before it is taken back for the next tick.
    public Action<EventBase>? Seen { get; set; }

    public static RuntimeConfig Configure(PlayData mode, int seed, int bots) => new()
    {
        Seed = seed, MaxBots = bots, PlayerCount = 1, Map = AssetGuid.Of("transit"), GameplaySettings = AssetGuid.Of("gameplay"),
        SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30, MinEnemySpawnDistance = 256,
        TeamSize = mode.teamSize, Difficulty = mode.difficulty, GameModeCode = mode.gameMode, ScoreModeCode = mode.scoreMode,
        ScoreGoal = mode.GetLimitScore(), KillStreakConfigs = [.. mode.ScoreStreakActions], SoloMode = bots == 0,
    };

    public void OnGameStarted(Game game)
    {
        _game = game;
        game.Context.Events.Published = Answer;
        game.SetPlayerData(0, new RuntimePlayer
        {
            CharacterPrototype = AssetGuid.Of("bot_medium"), UserID = "host_0", Username = "Host",
            weapon = new InventoryItem { Config = AssetGuid.Of("rifle"), StackSize = 1, InstanceID = -1 },
            statsUpgrade = new UpgradeStats { DashAvailable = true, ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 },
        });
    }

    /// The character walks by itself, as a bot does. The hands aim at the nearest enemy whom it can see, and fire.
    public PlayerInput PollInput(Game game, int slot)
    {
        var frame = game.Verified;
        foreach (var self in frame.Each<PlayerLink, TargetProvider, Transform3D>())
        {
            if (frame.Ref<PlayerLink>(self).Player.Slot == slot) return new Input { AimDirection = WayToNearestFoe(frame, self) }.Pack();
        }

        return default(Input).Pack();
    }

    /// Enemies and supplies keep coming, as the leader's client sends them.
    public void OnSimulated(Game game)
    {
        var frame = game.Verified;
        if (!frame.Global.Playing || Raid == null || mode.gameMode != GameMode.Raid) return;
        if (_waves == null)
        {
            var assets = frame.Context.Assets;
            var enemies = assets.Find<EnemyTable>(mode.enemyTables[Raid.enemyTableIndex].Value.Id)!;
            _waves = new(mode, enemies, Raid.LootTable, Raid.Items, assets, _random);
            (_ambushIn, _dropIn) = (_waves.AmbushWait(), _waves.DropWait() ?? float.PositiveInfinity);
        }

        if (frame.FindAsset<NavMesh>(frame.Global.CurrentNavMeshRef) is not { } ground) return;
        foreach (var wave in _waves.Step(frame.Global.TimeSpentInRaid.Raw / 65536f, Tick))
        {
            if (PlaceOfSomebody(frame) is { } centre) game.Send(_waves.Wave(wave, centre, ground, Raid.Map));
        }

        if ((_ambushIn -= Tick) <= 0)
        {
            _ambushIn = _waves.AmbushWait();
            if (PlaceOfSomebody(frame) is { } place) game.Send(_waves.Ambush(place));
        }

        if ((_dropIn -= Tick) > 0) return;
        _dropIn = _waves.DropWait() ?? float.PositiveInfinity;
        var (a, b, c, _, _) = ground.Triangle(_random.Next(0, ground.TriangleCount));
        if (_waves.Drop((a + b + c) / 3, Raid.Map) is { } drop) game.Send(drop);
        game.Send(_waves.Ambush((a + b + c) / 3));
    }

    private FixedVector3? PlaceOfSomebody(Frame frame)
    {
        var left = _random.Next(0, frame.Count<PlayerLink>());
        foreach (var player in frame.Each<PlayerLink, Transform3D>())
        {
            if (left-- == 0) return frame.Ref<Transform3D>(player).Position;
        }

        return null;
    }

    private static FixedVector2 WayToNearestFoe(Frame frame, EntityHandle self)
    {
        var (place, team) = (frame.Ref<Transform3D>(self).Position, frame.Ref<PlayerLink>(self).TeamID);
        var (nearest, least) = (default(FixedVector3), frame.Ref<TargetProvider>(self).Distance);
        foreach (var other in frame.Each<Target, Health, Transform3D>())
        {
            var way = frame.Ref<Transform3D>(other).Position - place;
            if (way.Length >= least || frame.Ref<Health>(other).CurrentValue <= 0) continue;
            if (frame.Has<Enemy>(other) || (frame.TryGet(other, out PlayerLink link) && link.TeamID != team))
                (nearest, least) = (way, way.Length);
        }

        return nearest.XZ.Normalized;
    }

    private void Answer(EventBase raised)
    {
        switch (raised)
        {
            case EventRequestGenerationCommandRequired when Raid == null:
                Raid = generator.GenerateRaid(mode);
                foreach (var command in Raid.ToCommands()) _game!.Send(command);
                _game!.Send(new ReadyToStartCommand());
                break;
            case EventOnGameReadyToStart:
                _game!.Send(new ReadyToStartVerificationCommand());
                break;
            case EventPickableItemEncountered offer when _game!.Verified.TryGet(offer.owner, out PlayerLink link) && !link.Player.IsNone:
                _game.Send(new TryPickUpAndLootCommand { pickableEntity = offer.Pickable, playerEntity = offer.owner });
                break;
        }

        Seen?.Invoke(raised);
    }
}
