using Draskel.Lockstep;

namespace Draskel.Headless.Sync;

/// What the machines of a trial play.
internal interface ITrialRaid
{
    GameDefinition Game { get; }

    AssetDatabase Assets { get; }

    SessionConfig CreateConfig(int seed);

    /// The frames are there, and no tick has run: the player says here what he brings.
    void Begin(Game game, Random random);

    /// Before every tick: what the player does besides his sticks.
    void Act(Game game, Random random);
}
