namespace Draskel.Engine.Tests;

/// Makes this program refer to the assembly of `art`. The engine finds models and sounds only in assemblies that are referred to,
/// and the compiler leaves out those of which no type is named.
static class Art
{
    public static readonly Type Named = typeof(EffectLooks);
}
