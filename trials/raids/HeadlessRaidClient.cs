using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Raids;

/// <summary>The one client of a raid without a window. It brings a character, answers the questions that the raid asks its leader, and plays in a simple
/// way.</summary>
public sealed class HeadlessRaidClient(PlayData mode, RaidGenerator generator) : ISessionCallbacks
{
    private Game? _game;

    /// <summary>The raid's content, as it was generated.</summary>
    public GeneratedRaid? Raid { get; private set; }

    /// <summary>Called with every event of the raid. The event's object is used again afterwards.</summary>
    public Action<EventBase>? Seen { get; set; }

    /// <summary>Creates the configuration of a raid with one client and at most <c>bots</c> bots.</summary>
    public static RuntimeConfig Configure(PlayData mode, AssetDatabase assets, int seed, int bots)
    {
        var config = new RuntimeConfig
        {
            Seed = seed, MaxBots = bots, PlayerCount = 1, Map = AssetGuid.Of("transit"), GameplaySettings = AssetGuid.Of("gameplay"),
            SecondsBeforeAutoGeneration = 15, SecondsBeforeAutoStart = 30, MinEnemySpawnDistance = 256,
            TeamSize = mode.TeamSize, Difficulty = mode.Difficulty, GameModeCode = mode.GameMode, ScoreModeCode = mode.ScoreMode,
            ScoreGoal = mode.GetLimitScore(), KillStreakConfigs = [.. mode.ScoreStreakActions], SoloMode = bots == 0,
            Arrivals = mode.ArrivalsIn(assets),
        };
        config.Arrivals.AlsoForBots = true;
        return config;
    }

    public void OnGameStarted(Game game)
    {
        _game = game;
        game.Context.Events.Published = Answer;
        game.SetPlayerData(0, new RuntimePlayer
        {
            CharacterPrototype = AssetGuid.Of("bot_medium"), UserId = "host_0", Username = "Host",
            Weapon = new InventoryItem { Config = AssetGuid.Of("rifle"), StackSize = 1, InstanceId = -1 },
            StatsUpgrade = new UpgradeStats { DashAvailable = true, ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2 },
        });
    }

    /// <summary>Aims at the nearest opponent within range, so that the character fires at this opponent. The character walks by itself, as a bot
    /// does.</summary>
    public PlayerInput PollInput(Game game, int slot)
    {
        var frame = game.Verified;
        foreach (var self in frame.Each<PlayerLink, TargetProvider, Transform3D>())
        {
            if (frame.Ref<PlayerLink>(self).Player.Slot == slot) return new Input { AimDirection = WayToNearestFoe(frame, self) }.Pack();
        }

        return default(Input).Pack();
    }

    private static FixedVector2 WayToNearestFoe(Frame frame, EntityHandle self)
    {
        var place = frame.Ref<Transform3D>(self).Position;
        var team = frame.Ref<PlayerLink>(self).TeamId;
        var nearest = default(FixedVector3);
        var least = frame.Ref<TargetProvider>(self).Distance;
        foreach (var other in frame.Each<Target, Health, Transform3D>())
        {
            var way = frame.Ref<Transform3D>(other).Position - place;
            if (way.Length >= least || frame.Ref<Health>(other).CurrentValue <= 0) continue;
            if (frame.Has<Enemy>(other) || (frame.TryGet(other, out PlayerLink link) && link.TeamId != team))
            {
                nearest = way;
                least = way.Length;
            }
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
            case EventPickableItemEncountered offer when _game!.Verified.TryGet(offer.Owner, out PlayerLink link) && !link.Player.IsNone:
                _game.Send(new TryPickUpAndLootCommand { PickableEntity = offer.Pickable, PlayerEntity = offer.Owner });
                break;
        }

        Seen?.Invoke(raised);
    }
}
