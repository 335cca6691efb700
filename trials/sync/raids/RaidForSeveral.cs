using Draskel.Generation;
using Draskel.Trials.Raids;
using Draskel.Trials.Wire;
using Draskel.Lockstep;
using Draskel.Online;
using Draskel.Simulation;

namespace Draskel.Trials.Sync.Raids;

/// <summary>A real raid for the machines of a trial.</summary>
public sealed class RaidForSeveral : ITrialRaid
{
    private readonly PlayData _mode;
    private readonly int _players;
    private readonly int _bots;
    private readonly bool _hasNonsense;

    public RaidForSeveral(string mode, int players, int bots, bool hasNonsense)
    {
        Assets = GameContent.Read(GameContent.Folder, Definition, typeof(PlayData).Assembly).Assets;
        PlayData[] modes = [.. Assets.All.OfType<PlayData>()];
        _mode = Array.Find(modes, known => known.RaidId == mode)
            ?? throw new ArgumentException($"There is no mode \"{mode}\". It can be {string.Join(", ", modes.Select(known => known.RaidId))}.");
        _players = players;
        _bots = bots;
        _hasNonsense = hasNonsense;
    }

    public SimulationDefinition Definition { get; } = new DraskelGame();

    public AssetDatabase Assets { get; }

    public RaidPlan Plan => new(_mode.RaidId, _players, _bots == 0);

    public SessionConfig CreateConfig(int seed)
    {
        var config = SharedRaid.Draw(Plan, seed, Assets)!;
        config.MaxBots = _bots;
        return config;
    }

    public ITrialPlayer CreatePlayer(int seed) => new Player(this, seed);

    /// <summary>What a player brings along.</summary>
    public static RuntimePlayer Brought(int seed) => new()
    {
        CharacterPrototype = AssetGuid.Of("player"),
        UserId = $"user_{seed}", Username = $"Player {seed}",
        Weapon = new InventoryItem { Config = AssetGuid.Of("rifle"), StackSize = 1, InstanceId = -1 },
        StatsUpgrade = new UpgradeStats
        {
            DashAvailable = true, ArmorSlotUnlock = true, GearSlotUnlock = 2, QuickItemSlotUnlock = 2,
        },
    };

    private sealed class Player(RaidForSeveral raid, int seed) : ITrialPlayer
    {
        private readonly Random _random = new(seed);
        private readonly Samples _samples = new(seed);
        private Game? _game;
        private AssetGuid _firstMap;
        private bool _isReady;

        public void Begin(Game game)
        {
            _game = game;
            _firstMap = game.Context.Config.Map;
            game.Context.Events.Published = Answer;
            game.SetPlayerData(game.LocalSlots[0], Brought(seed));
        }

        public void Act(Game game)
        {
            if (!_isReady && game.Verified.Map != _firstMap)
            {
                _isReady = true;
                game.Send(new ReadyToStartCommand());
            }

            if (raid._hasNonsense && game.Verified.Global.Playing && _random.Next(120) == 0) SendNonsense(game);
        }

        private void Answer(EventBase raised)
        {
            if (raised is EventOnGameReadyToStart) _game!.Send(new ReadyToStartVerificationCommand());
        }

        /// <summary>Sends a random command with random values: whatever players send must have the same effect on every machine. Commands that are too long for
        /// the relay are left out.</summary>
        private void SendNonsense(Game game)
        {
            int[] numbers = [.. raid.Definition.Commands.Numbers];
            var command = _samples.Command(numbers[_random.Next(numbers.Length)]);
            var living = new List<EntityHandle>();
            foreach (var entity in game.Predicted.Each()) living.Add(entity);
            foreach (var field in command.GetType().GetFields().Where(field => field.FieldType == typeof(EntityHandle)))
                field.SetValue(command, living[_random.Next(living.Count)]);
            if (raid.Definition.Commands.Encode(command).Length <= RoomSession.MostCommandBytes) game.Send(command);
        }
    }
}
