using Draskel.Generation;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Headless.Raids;

/// The one client of a raid without a window: brings a character, answers what the leader is asked, and plays in a simple way.
internal sealed class RaidHost(PlayData mode, RaidGenerator generator) : ISessionCallbacks
{
    private Game? _game;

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
    public PlayerInput PollInput(Game game, int slot) => default(Input).Pack();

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
        }

        Seen?.Invoke(raised);
    }
}
