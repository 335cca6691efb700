using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// Calls `act` when the scene starts, or `after` so many seconds.
sealed class Cue(Action act, float after = 0) : Component
{
    protected override void OnStarted()
    {
        if (after == 0) act();
        else Invoke(act, after);
    }
}
