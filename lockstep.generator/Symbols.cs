using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;

namespace Draskel.Lockstep.Generator;

internal static class Symbols
{
    public const string Framework = "Draskel.Lockstep";

    private static readonly SymbolDisplayFormat Full = SymbolDisplayFormat.FullyQualifiedFormat.AddMiscellaneousOptions(
        SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    /// <summary>The name as code in any namespace can use it.</summary>
    public static string Code(this ITypeSymbol type) => type.ToDisplayString(Full);

    public static string NamespaceOf(ISymbol symbol) =>
        symbol.ContainingNamespace.IsGlobalNamespace ? "" : symbol.ContainingNamespace.ToDisplayString();

    public static AttributeData? Find(this ISymbol symbol, string attribute) =>
        symbol.GetAttributes().FirstOrDefault(data => data.AttributeClass?.Name == attribute);

    public static T Argument<T>(this AttributeData attribute, string name, T otherwise) =>
        attribute.NamedArguments.FirstOrDefault(pair => pair.Key == name).Value.Value is T value ? value : otherwise;

    public static bool IsFramework(this ITypeSymbol type, string name) =>
        type.Name == name && type.ContainingNamespace?.ToDisplayString() == Framework;

    /// <summary>Whether the type is a record of a frame. The record's members may be generated or written by hand.</summary>
    public static bool IsRecord(this ITypeSymbol type) =>
        type.Find("ComponentAttribute") != null || type.Find("RecordAttribute") != null || type.IsHandWrittenRecord();

    public static bool IsHandWrittenRecord(this ITypeSymbol type) => type.AllInterfaces.Any(parent => parent.IsFramework("IRecord"));

    public static IEnumerable<ITypeSymbol> Parents(this ITypeSymbol type)
    {
        for (var parent = type.BaseType; parent != null; parent = parent.BaseType) yield return parent;
    }

    /// <summary>"StunInfo" as a parameter is <c>stunInfo</c>, "ID" is <c>id</c>.</summary>
    public static string ToParameter(this string field)
    {
        var capitals = field.TakeWhile(char.IsUpper).Count();
        var lower = capitals == field.Length ? capitals : capitals > 1 ? capitals - 1 : 1;
        return (field.Substring(0, lower).ToLowerInvariant() + field.Substring(lower)).Escape();
    }

    public static string Escape(this string name) => SyntaxFacts.GetKeywordKind(name) == SyntaxKind.None ? name : "@" + name;
}
