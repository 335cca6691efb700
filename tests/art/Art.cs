namespace Draskel.Engine.Tests;

/// What is found by its mark is found only in assemblies of which the program names something.
static class Art
{
    public static readonly Type Named = typeof(EffectLooks);
}
