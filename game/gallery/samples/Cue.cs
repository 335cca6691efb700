using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Calls <c>act</c> once. <c>after</c>: how many seconds after the scene's start.</summary>
internal sealed class Cue(Action act, float after = 0) : Component
{
    protected override void OnStarted()
    {
        if (after == 0) act();
        else Invoke(act, after);
    }
}
