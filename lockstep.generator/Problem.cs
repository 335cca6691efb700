using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Draskel.Lockstep.Generator;

/// <summary>A place in the source code. Unlike the compiler's <c>Location</c>, it doesn't refer to the compilation, so it stays equal from build to build if
/// its file doesn't change.</summary>
internal sealed record Place(string Path, TextSpan Span, LinePositionSpan Lines)
{
    public static Place Of(ISymbol symbol)
    {
        var location = symbol.Locations[0];
        return new(location.SourceTree?.FilePath ?? "", location.SourceSpan, location.GetLineSpan().Span);
    }

    public Location ToLocation() => Location.Create(Path, Span, Lines);
}

/// <summary>A mistake in the schema, reported as an error at the line that made it.</summary>
internal sealed record Problem(string Text, Place Place)
{
    private static readonly DiagnosticDescriptor Descriptor =
        new("SCHEMA", "Schema mistake", "{0}", "Schema", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public Problem(string text, ISymbol symbol) : this(text, Place.Of(symbol)) { }

    public Diagnostic ToDiagnostic() => Diagnostic.Create(Descriptor, Place.ToLocation(), Text);
}
