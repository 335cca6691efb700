namespace Draskel.Engine;

/// <summary>Moves particles and trails, after everything else has moved.</summary>
static class Particles
{
    public static void Step()
    {
        // Goes backwards through the lists, because an effect that has finished may remove itself.
        for (var i = Drawn.Effects.Count - 1; i >= 0; i--)
            if (i < Drawn.Effects.Count && !RaidPause.Holds(Drawn.Effects[i].Node)) Drawn.Effects[i].Step();
        for (var i = Drawn.Trails.Count - 1; i >= 0; i--)
            if (i < Drawn.Trails.Count && !RaidPause.IsOn) Drawn.Trails[i].Step();
    }
}
