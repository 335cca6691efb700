/*
 * Gives the machines of a sync trial a small game: the player gets random health at the start and
 * later sends random commands.
 */
using Draskel.Lockstep;

namespace Draskel.Headless.Sync;

/// Systems that do nothing but what makes machines differ.
internal sealed class TrialRaid : ITrialRaid
{
    public GameDefinition Game { get; } = new TrialGame();

    public AssetDatabase Assets { get; } = new();

    public SessionConfig CreateConfig(int seed) => new TrialConfig { Seed = seed };

    public void Begin(Game game, Random random) => game.SetPlayerData(game.LocalSlots[0], new TrialPlayer { Health = random.Next(50, 200) });

    public void Act(Game game, Random random)
    {
        // True about once in 200 ticks. Count is 0 to 3, and Coins may be empty.
        if (random.Next(200) == 0) game.Send(new ScatterCommand { Count = random.Next(4), Coins = new int[random.Next(20)] });
    }
}
