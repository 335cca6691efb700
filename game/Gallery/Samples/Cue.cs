using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// Does something as soon as everybody is there, or later.
sealed class Cue(Action act, float after = 0) : Component
{
    protected override void OnStarted()
    {
        if (after == 0) act();
        else Invoke(act, after);
    }
}
