namespace Draskel.Engine;

/// <summary>Moves particles and trails, after everything else has moved.</summary>
internal static class Particles
{
    public static void Step()
    {
        // Goes backwards through the lists, because an effect that has finished may remove itself.
        for (var i = VisibleObjects.Effects.Count - 1; i >= 0; i--)
            if (i < VisibleObjects.Effects.Count && !RaidPause.Holds(VisibleObjects.Effects[i].Node)) VisibleObjects.Effects[i].Step();
        for (var i = VisibleObjects.Trails.Count - 1; i >= 0; i--)
            if (i < VisibleObjects.Trails.Count && !RaidPause.IsOn) VisibleObjects.Trails[i].Step();
    }
}
