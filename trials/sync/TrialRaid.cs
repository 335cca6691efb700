using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>A raid without the game's rules (<c>TrialGame</c>). Its systems only do things that could make the machines' frames differ. <c>more</c> creates
/// further systems for each machine.</summary>
public sealed class TrialRaid(Func<SystemBase[]>? more = null) : ITrialRaid
{
    public SimulationDefinition Definition { get; } = new TrialGame(more ?? (() => []));

    public AssetDatabase Assets { get; } = new();

    public SessionConfig CreateConfig(int seed) => new TrialConfig { Seed = seed };

    public ITrialPlayer CreatePlayer(int seed) => new Player(new Random(seed));

    private sealed class Player(Random random) : ITrialPlayer
    {
        public void Begin(Game game) => game.SetPlayerData(game.LocalSlots[0], new TrialPlayerData { Health = random.Next(50, 200) });

        public void Act(Game game)
        {
            if (random.Next(200) == 0) game.Send(new ScatterCommand { Count = random.Next(4), Coins = new int[random.Next(20)] });
        }
    }
}
