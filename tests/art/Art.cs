namespace Draskel.Engine.Tests;

/// <summary>Makes this program refer to the assembly of <c>art</c>. The engine finds models and sounds only in assemblies that are referred to,
/// and the compiler leaves out those of which no type is named.</summary>
internal static class Art
{
    public static readonly Type Named = typeof(EffectLooks);
}
