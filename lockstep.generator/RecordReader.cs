using System;
using System.Collections.Generic;
using System.Linq;
using System.Runtime.InteropServices;
using Microsoft.CodeAnalysis;

namespace Draskel.Lockstep.Generator;

/// <summary>Reads the declaration of a struct that frames contain, and generates its members.</summary>
internal sealed class RecordReader
{
    private readonly INamedTypeSymbol _type;
    private readonly RecordKind _kind;
    private readonly List<Problem> _problems = [];
    private readonly List<(IFieldSymbol Symbol, FieldType Type)> _fields = [];

    private RecordReader(INamedTypeSymbol type, RecordKind kind, Compilation compilation)
    {
        (_type, _kind) = (type, kind);
        Declarations.CheckPlace(type, _problems, mustBePublic: type.Find("NotInPrototypeAttribute") == null);
        ReadFields(compilation);
    }

    public static RecordDeclaration Read(GeneratorAttributeSyntaxContext context, RecordKind kind)
    {
        var type = (INamedTypeSymbol)context.TargetSymbol;
        var attribute = context.Attributes[0];
        var reader = new RecordReader(type, kind, context.SemanticModel.Compilation);
        var members = reader.Members();
        var prototype = reader.Prototype(context.SemanticModel.Compilation);
        return new(
            Symbols.NamespaceOf(type), type.Name, Place.Of(type), new(reader._problems), kind, LayoutKindOf(type) != null,
            attribute.Argument("Seed", 0), attribute.Argument("FrameworkIndex", -1),
            attribute.Argument("Singleton", false), members, reader.HasPrototype, prototype);
    }

    private void ReadFields(Compilation compilation)
    {
        var all = _type.GetMembers().OfType<IFieldSymbol>().Where(field => !field.IsStatic && !field.IsConst).ToArray();
        if (LayoutKindOf(_type) != LayoutKind.Explicit) FindGaps(all);
        foreach (var field in all)
        {
            if (IsFiller(field)) continue;
            if (field.AssociatedSymbol is { } property)
            {
                _problems.Add(new($"Make {property.Name} a field: frames hold nothing behind properties.", property));
            }
            else if (field.DeclaredAccessibility is not (Accessibility.Public or Accessibility.Internal) || field.IsReadOnly)
            {
                _problems.Add(new($"Make {field.Name} a public field that can be written. Fillers are called _gap.", field));
            }
            else if (field.IsFixedSizeBuffer)
            {
                _problems.Add(new($"Give {field.Name} a type of its own: a struct with [InlineArray({field.FixedSize})].", field));
            }
            else
            {
                var fieldType = FieldType.Of(field.Type, compilation, out var problem);
                if (problem != "") _problems.Add(new(problem, field));
                if (fieldType != null) _fields.Add((field, fieldType));
            }
        }
    }

    private static LayoutKind? LayoutKindOf(INamedTypeSymbol type) =>
        type.Find("StructLayoutAttribute")?.ConstructorArguments[0].Value is int kind ? (LayoutKind)kind : null;

    private static bool IsFiller(IFieldSymbol field) => field.Name.StartsWith("_gap", StringComparison.Ordinal);

    /// <summary>Reports unused bytes between fields and after the last one. Peers compare the frames' memory, and the content of such bytes is
    /// undefined.</summary>
    private void FindGaps(IFieldSymbol[] fields)
    {
        var end = 0;
        var alignment = 1;
        var names = new HashSet<string>(fields.Select(field => field.Name));
        for (var i = 0; i < fields.Length; i++)
        {
            var layout = Layout.OfField(fields[i]);
            if (i > 0) Check(layout.Alignment, fields[i - 1]);
            end = Layout.Align(end, layout.Alignment) + layout.Size;
            alignment = Math.Max(alignment, layout.Alignment);
        }

        if (fields.Length > 0) Check(alignment, fields[fields.Length - 1]);

        void Check(int next, IFieldSymbol before)
        {
            var fillers = new List<string>();
            for (var at = end; at % next != 0;)
            {
                var (type, size) = at % 2 != 0 ? ("byte", 1) : at % 4 != 0 ? ("short", 2) : ("int", 4);
                var number = 1;
                while (!names.Add(NameOf(number))) number++;
                fillers.Add($"private readonly {type} {NameOf(number)};");
                at += size;
            }

            if (fillers.Count == 0) return;
            var place = before.AssociatedSymbol ?? before;
            var cure = $"Add \"{string.Join(" ", fillers)}\" after {place.Name}.";
            _problems.Add(new($"{_type.Name} has a gap here, whose bytes differ between peers. {cure}", place));
        }

        static string NameOf(int filler) => filler == 1 ? "_gap" : $"_gap{filler}";
    }

    /// <summary>The code of a field for structs that have none. An empty struct takes one byte, whose content would be undefined.</summary>
    private string Filler() => _type.GetMembers().OfType<IFieldSymbol>().Any(field => !field.IsStatic) ? "" : "private readonly int _gap;";

    private bool HasPrototype => _kind is RecordKind.Component or RecordKind.Record && _type.Find("NotInPrototypeAttribute") == null;

    private string Members() =>
        _kind == RecordKind.AssetReference ? AssetReference() : Code.Paragraphs(Filler(), Serialize(), ClearPointers(), Hash());

    private string Serialize()
    {
        var calls = _fields.Select(field =>
        {
            var call = field.Type.Walk($"\"{field.Symbol.Name}\"", "record." + field.Symbol.Name.Escape()) + ";";
            return field.Symbol.Find("MostAttribute")?.ConstructorArguments[0].Value is int most
                ? call.Insert(call.IndexOf('.'), $".AtMost({most})")
                : call;
        });
        return $$"""
            public static void Serialize(ref {{_type.Name}} record, FieldVisitor visitor)
            {
            {{Code.Lines(calls).Indent()}}
            }
            """;
    }

    private string ClearPointers()
    {
        var lines = _fields.Where(field => field.Type.Clear != null)
            .Select(field => field.Type.Clear!("record." + field.Symbol.Name.Escape()) + ";");
        return $$"""
            public static void ClearPointers(ref {{_type.Name}} record)
            {
            {{Code.Lines(lines).Indent()}}
            }
            """;
    }

    private string Hash()
    {
        var terms = _fields
            .OrderBy(field => field.Symbol.Name + (field.Type.IsHandle ? "Ptr" : ""), StringComparer.Ordinal)
            .Select(field => $"hash = (hash * 31) + {field.Type.Hash(field.Symbol.Name.Escape())};");
        return $$"""
            public override readonly int GetHashCode()
            {
                unchecked
                {
                    var hash = {{RecordDeclaration.SeedMark}};
            {{Code.Lines(terms).Indent(2)}}
                    return hash;
                }
            }
            """;
    }

    private string AssetReference()
    {
        var asset = (_type.Find("AssetReferenceAttribute")!.ConstructorArguments[0].Value as ITypeSymbol)?.Code() ?? "Asset";
        var name = _type.Name;
        return $$"""
            public AssetGuid Id;

            public {{name}}(AssetGuid id) => Id = id;

            public readonly bool IsNone => Id.IsNone;

            /// <summary>The asset itself. Null: there is none.</summary>
            public readonly {{asset}}? Find(Frame frame) => frame.FindAsset<{{asset}}>(Id);

            public static implicit operator {{name}}({{asset}}? asset) => new(asset?.Id ?? default);
            public static implicit operator {{name}}(AssetGuid id) => new(id);

            public static bool operator ==({{name}} a, {{name}} b) => a.Id == b.Id;
            public static bool operator !=({{name}} a, {{name}} b) => a.Id != b.Id;
            public readonly bool Equals({{name}} other) => Id == other.Id;
            public override readonly bool Equals(object? value) => value is {{name}} other && Id == other.Id;
            public override readonly int GetHashCode() => unchecked(Id.GetHashCode() + ({{RecordDeclaration.SeedMark}} * 31));
            public override readonly string ToString() => $"Id: {Id}";
            """;
    }

    /// <summary>The code of the class beside the record. For a reference to an asset, this class serialises it in streams. For all others, designers describe
    /// the record in it. Empty: designers can't describe the record, or the class is written by hand.</summary>
    private string Prototype(Compilation compilation)
    {
        if (_kind == RecordKind.AssetReference) return Stream();
        var space = Symbols.NamespaceOf(_type);
        var name = _type.Name + "Prototype";

        // The class may also exist in the source code. If it has a base class there, it is written by hand. Otherwise, it only adds something to the generated
        // class, such as checks.
        var written = compilation.Assembly.GetTypeByMetadataName(space == "" ? name : $"{space}.{name}");
        if (!HasPrototype || written is { BaseType.SpecialType: not SpecialType.System_Object }) return "";

        var fields = _fields.Where(field =>
            field.Symbol.DeclaredAccessibility == Accessibility.Public && field.Symbol.Find("NotInPrototypeAttribute") == null).ToArray();
        _problems.AddRange(fields.Where(field => field.Type.FormProblem != "")
            .Select(field => new Problem(field.Type.FormProblem, field.Symbol)));
        var declarations = fields.Select(field => $"public {field.Type.Form} {field.Symbol.Name.Escape()}{field.Type.FormStart};");
        var steps = fields.Select(field =>
        {
            var form = field.Symbol.Name.Escape();
            var value = "record." + form;
            return field.Type.Fill?.Invoke(value, form) ?? $"{value} = {field.Type.Make(form)};";
        });
        var parent = _kind == RecordKind.Component ? "ComponentPrototype" : "RecordPrototype";
        var materialize = $$"""
            public override void Materialize(Frame frame, ref {{_type.Name}} record, PrototypeContext context)
            {
            {{Code.Lines(steps).Indent()}}
            }
            """;
        return $"/// <summary>How designers describe `{_type.Name}`.</summary>\n"
            + Code.Type($"public sealed partial class {name} : {parent}<{_type.Name}>",
                Code.Paragraphs(Code.Lines(declarations), materialize));
    }

    private string Stream() => $$"""
        public static class {{_type.Name}}Stream
        {
            public static void Serialize(this BitStream stream, ref {{_type.Name}} reference) => stream.Serialize(ref reference.Id);
        }
        """;
}
