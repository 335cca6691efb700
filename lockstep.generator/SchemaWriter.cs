using System;
using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Draskel.Lockstep.Generator;

/// <summary>Writes the generated code for all declarations of a project, and gives each component its index and each record the seed of its hash.</summary>
internal sealed class SchemaWriter(SourceProductionContext output, string home, ImmutableArray<Declaration> declarations)
{
    /// <summary>The index of a game's first component. Those below it are for the framework's own.</summary>
    private const int FirstOfGame = 15;

    private const int FirstComponentSeed = 571;
    private const int FirstRecordSeed = 1009;
    private const int FirstFrameworkSeed = 2003;

    private bool IsFramework => home == Symbols.Framework;

    public void Write()
    {
        if (declarations.IsEmpty) return;
        foreach (var problem in declarations.SelectMany(declaration => declaration.Problems)) Report(problem.Text, problem.Place);

        // Refuses two types with the same name, even in different namespaces: designers' data only uses the name.
        var sorted = declarations.OrderBy(declaration => declaration.Name, StringComparer.Ordinal).ToArray();
        sorted = RefuseDoubles(sorted, declaration => declaration.Name, "the name");

        var records = sorted.OfType<RecordDeclaration>().ToArray();
        var components = records.Where(record => record.Kind == RecordKind.Component).ToArray();
        var events = sorted.OfType<EventDeclaration>().OrderBy(raised => raised.Id).ToArray();
        var commands = sorted.OfType<CommandDeclaration>().OrderBy(command => command.Number).ToArray();
        events = RefuseDoubles(events, raised => raised.Id, "event number");
        commands = RefuseDoubles(commands, command => command.Number, "command number");
        RefuseDoubles(records.Where(record => record.Seed != 0), record => record.Seed, "seed");
        RefuseDoubles(records.Where(record => record.FrameworkIndex >= 0), record => record.FrameworkIndex, "framework index");
        foreach (var globals in records.Where(record => record.Kind == RecordKind.Globals).Skip(1))
            Report("A frame has one block of globals. Move these fields to the other one.", globals.Place);

        WriteRecords(records, components);
        foreach (var raised in events) Add(raised, Code.Type($"partial class {raised.Name} : EventBase", raised.Members));
        foreach (var command in commands) Add(command, Code.Type($"partial class {command.Name} : Command", command.Members));

        if (IsFramework) output.AddSource("LockstepSchema.g.cs", Code.File(home, FrameworkSchema(components)));
        else WriteGame(components, records.FirstOrDefault(record => record.Kind == RecordKind.Globals), events, commands, sorted);
    }

    private void WriteRecords(RecordDeclaration[] records, RecordDeclaration[] components)
    {
        var componentSeeds = Primes.From(IsFramework ? FirstFrameworkSeed : FirstComponentSeed).Take(components.Length).ToArray();
        var taken = new HashSet<int>(records.Select(record => record.Seed));
        using var free = Primes.From(IsFramework ? FirstFrameworkSeed + 1000 : FirstRecordSeed)
            .Where(prime => !taken.Contains(prime)).GetEnumerator();

        foreach (var record in records)
        {
            var place = Array.IndexOf(components, record);
            var seed = record.Seed;
            if (seed == 0) seed = place >= 0 ? componentSeeds[place] : free.MoveNext() ? free.Current : 0;

            var members = record.Members.Replace(RecordDeclaration.SeedMark, seed.ToString());
            var parent = $"IRecord<{record.Name}>";
            if (record.Kind == RecordKind.AssetReference) parent = $"global::System.IEquatable<{record.Name}>";
            if (place >= 0)
            {
                parent = $"IComponent<{record.Name}>";
                members = $"public static int TypeIndex => {IndexOf(record, place)};\n\n{members}";
            }

            // Adds the attribute `StructLayout` if the source code doesn't have it. With it, the compiler doesn't warn of unused filler fields.
            var layout = record.HasLayout
                ? ""
                : "[global::System.Runtime.InteropServices.StructLayout(global::System.Runtime.InteropServices.LayoutKind.Sequential)]\n";
            Add(record, Code.Paragraphs(layout + Code.Type($"partial struct {record.Name} : {parent}", members), record.Companion));
        }
    }

    private int IndexOf(RecordDeclaration component, int place)
    {
        if (IsFramework && component.FrameworkIndex is < 0 or >= FirstOfGame)
            Report($"Give {component.Name} a free FrameworkIndex from 0 to {FirstOfGame - 1}.", component.Place);
        if (!IsFramework && component.FrameworkIndex >= 0)
            Report($"Remove the FrameworkIndex of {component.Name}: games' components are numbered by name.", component.Place);
        return IsFramework ? component.FrameworkIndex : FirstOfGame + place;
    }

    private static string FrameworkSchema(RecordDeclaration[] components) => $$"""
        /// <summary>The components that every game has.</summary>
        public static class LockstepSchema
        {
            public static ComponentType[] FrameworkComponents { get; } =
            [
        {{ComponentTypes(components).Indent(2)}}
            ];
        }
        """;

    private void WriteGame(
        RecordDeclaration[] components, RecordDeclaration? globals, EventDeclaration[] events,
        CommandDeclaration[] commands, Declaration[] all)
    {
        var global = globals == null ? "" : FullName(globals);
        var globalsSize = global == "" ? "0" : $"global::System.Runtime.CompilerServices.Unsafe.SizeOf<{global}>()";
        var globalProperty = global == "" ? "" : $"\n\n        public ref {global} Global => ref frame.Globals<{global}>();";
        output.AddSource("GameSchema.g.cs", Code.File(home, $$"""
            /// <summary>The components, globals, events and commands that this game declares.</summary>
            public sealed class GameSchema : Schema
            {
                public static GameSchema Instance { get; } = new();

                public static CommandRegistry Commands { get; } = new(new global::System.Collections.Generic.Dictionary<int, global::System.Func<Command>>
                {
            {{Code.Lines(commands.Select(command => $"[{command.Number}] = static () => new {FullName(command)}(),")).Indent(2)}}
                });

                protected override ComponentType[] GameComponents { get; } =
                [
            {{ComponentTypes(components).Indent(2)}}
                ];

                public override int GlobalsSize => {{globalsSize}};

                public override void SerializeGlobals(Frame frame, FieldVisitor visitor)
                {
                    {{(global == "" ? "" : $"{global}.Serialize(ref frame.Globals<{global}>(), visitor);")}}
                }

                /// <summary>The class of an event.</summary>
                public static global::System.Type GetEventType(int eventID) => eventID switch
                {
            {{Code.Lines(events.Select(raised => $"{raised.Id} => typeof({FullName(raised)}),")).Indent(2)}}
                    _ => throw new global::System.ArgumentOutOfRangeException(nameof(eventID)),
                };
            }
            """));

        var signals = all.OfType<SignalDeclaration>().Select(signal => signal.RaiseOperation);
        output.AddSource("Frame.g.cs", Code.File(home, $$"""
            /// <summary>What this game adds to frames.</summary>
            public static class GameFrame
            {
                extension(Frame frame)
                {
                    /// <summary>Raises events, for the client.</summary>
                    public FrameEvents Events => new(frame);

                    /// <summary>Raises signals, which other systems handle at once.</summary>
                    public FrameSignals Signals => new(frame);{{globalProperty}}
                }
            }

            {{Raiser("FrameEvents", events.Select(raised => raised.RaiseOperation))}}

            {{Raiser("FrameSignals", signals)}}
            """));
    }

    private static string Raiser(string name, IEnumerable<string> operations) =>
        Code.Type($"public readonly struct {name}(Frame frame)",
            Code.Paragraphs(["private readonly Frame _frame = frame;", .. operations]));

    private static string ComponentTypes(RecordDeclaration[] components) => Code.Lines(components.Select(component =>
    {
        var prototype = component.HasPrototype ? $" Prototype = typeof({FullName(component)}Prototype)," : "";
        return $"new ComponentType<{FullName(component)}> {{{prototype}{(component.Singleton ? " Singleton = true" : "")} }},";
    }));

    private static string FullName(Declaration declaration) =>
        declaration.Namespace == "" ? $"global::{declaration.Name}" : $"global::{declaration.Namespace}.{declaration.Name}";

    private void Add(Declaration declaration, string code) =>
        output.AddSource(declaration.Name + ".g.cs", Code.File(declaration.Namespace, code));

    /// <summary>Reports all items that share a key with an earlier one, and returns the others.</summary>
    private T[] RefuseDoubles<T, TKey>(IEnumerable<T> items, Func<T, TKey> key, string what) where T : Declaration
    {
        var groups = items.GroupBy(key).ToArray();
        foreach (var group in groups)
        {
            foreach (var item in group.Skip(1))
                Report($"{item.Name} and {group.First().Name} share {what} {group.Key}. Give one of them another.", item.Place);
        }

        return [.. groups.Select(group => group.First())];
    }

    private void Report(string text, Place place) => output.ReportDiagnostic(new Problem(text, place).ToDiagnostic());
}
