using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Draskel.Lockstep.Generator;

/// <summary>Writes what follows from a schema: serializers, hashes, designers' forms, events, signals, commands, and the list of them all.</summary>
[Generator]
public sealed class SchemaGenerator : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var records = Find(context, "Component", c => RecordReader.Read(c, RecordKind.Component))
            .Concat(Find(context, "Record", c => RecordReader.Read(c, RecordKind.Record)))
            .Concat(Find(context, "Globals", c => RecordReader.Read(c, RecordKind.Globals)))
            .Concat(Find(context, "AssetReference", c => RecordReader.Read(c, RecordKind.AssetReference)));
        var all = records
            .Concat(Find(context, "Event", Declarations.ReadEvent))
            .Concat(Find(context, "Signal", Declarations.ReadSignal))
            .Concat(Find(context, "Command", Declarations.ReadCommand));
        var home = context.AnalyzerConfigOptionsProvider.Select((options, _) =>
            options.GlobalOptions.TryGetValue("build_property.RootNamespace", out var name) ? name : "");

        context.RegisterSourceOutput(all.Combine(home), (output, input) => new SchemaWriter(output, input.Right, input.Left).Write());
    }

    private static IncrementalValueProvider<ImmutableArray<Declaration>> Find(
        IncrementalGeneratorInitializationContext context, string attribute,
        System.Func<GeneratorAttributeSyntaxContext, Declaration> read) =>
        context.SyntaxProvider.ForAttributeWithMetadataName(
            $"{Symbols.Framework}.{attribute}Attribute", (_, _) => true, (found, _) => read(found)).Collect();
}

internal static class Providers
{
    public static IncrementalValueProvider<ImmutableArray<Declaration>> Concat(
        this IncrementalValueProvider<ImmutableArray<Declaration>> first, IncrementalValueProvider<ImmutableArray<Declaration>> second) =>
        first.Combine(second).Select((both, _) => both.Left.AddRange(both.Right));
}
