using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Calls <c>act</c> when the scene starts, or <c>after</c> so many seconds.</summary>
sealed class Cue(Action act, float after = 0) : Component
{
    protected override void OnStarted()
    {
        if (after == 0) act();
        else Invoke(act, after);
    }
}
