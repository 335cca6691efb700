using System;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Draskel.Lockstep.Generator;

/// <summary>How the generated code handles a field, depending on the field's type. The properties are parts of that code.</summary>
internal sealed class FieldType
{
    private const string Lockstep = "global::Draskel.Lockstep.";

    /// <summary>The field's own type.</summary>
    public string Name { get; private set; } = "";

    /// <summary>Gives the statement that passes the field to <c>visitor</c>. Its two arguments are expressions: the field's name and its value.</summary>
    public Func<string, string, string> Walk { get; private set; } = (name, value) => $"visitor.Field({name}, ref {value})";

    public Func<string, string> Hash { get; private set; } = value => $"{value}.GetHashCode()";

    /// <summary>Gives the statement that sets the field's references to lists to none. Null: the field has no lists.</summary>
    public Func<string, string>? Clear { get; private set; }

    /// <summary>Whether the field is a list or dictionary. Frames store only a handle of it, and the record's hash is computed from this handle. The hash takes
    /// the fields in the order of their names, and there the name of this field counts as if it ended in "Ptr".</summary>
    public bool IsHandle { get; private set; }

    /// <summary>The field's type in the class that designers' data is read into. <c>FormStart</c>: the code of its initial value there.</summary>
    public string Form { get; private set; } = "";
    public string FormStart { get; private set; } = "";

    /// <summary>An error message for a field that designers can't describe, which says what to change. Empty: they can.</summary>
    public string FormProblem { get; private set; } = "";

    /// <summary>Gives the expression that turns the designer's value into the frame's. Its argument is the expression for the designer's value.</summary>
    public Func<string, string> Make { get; private set; } = form => form;

    /// <summary>Gives the statements that turn the designer's value into the frame's, if a single expression isn't enough. Null: <c>Make</c> is used.</summary>
    public Func<string, string, string>? Fill { get; private set; }

    /// <summary>Finds out how to handle a type. Null: frames can't contain it, and <c>problem</c> says what to do instead.</summary>
    public static FieldType? Of(ITypeSymbol type, Compilation compilation, out string problem)
    {
        problem = "";
        var result = new FieldType { Name = type.Code(), Form = type.Code() };
        if (type is INamedTypeSymbol { EnumUnderlyingType: { } number })
        {
            if (number.SpecialType is SpecialType.System_Int32 or SpecialType.System_UInt32)
            {
                result.Walk = (name, value) => $"visitor.Enumeration({name}, ref {value})";
                result.Hash = value => $"(int){value}";
                return result;
            }

            problem = $"{type.Name} has to be 32 bits wide here. Remove \": {number}\" from its declaration.";
            return null;
        }

        if (type is INamedTypeSymbol list && type.IsFramework("HeapList")) return List(result, list, compilation, out problem);
        if (type is INamedTypeSymbol dictionary && type.IsFramework("HeapDictionary"))
            return Dictionary(result, dictionary, compilation, out problem);
        if (type.Find("AssetReferenceAttribute") != null)
        {
            result.Walk = (name, value) => $"visitor.Field({name}, ref {value}.Id)";
            return result;
        }

        if (IsPlain(type, compilation)) return Plain(result, type);
        if (type.IsRecord()) return Record(result, type, compilation);
        if (type.Find("InlineArrayAttribute") is { } array)
            return Array(result, type, (int)array.ConstructorArguments[0].Value!, compilation, out problem);

        problem = type.SpecialType switch
        {
            SpecialType.System_Boolean => "The size of bool differs between layouts. Use Bool32.",
            SpecialType.System_Single or SpecialType.System_Double or SpecialType.System_Decimal =>
                $"{type} isn't the same on every machine. Use Fixed.",
            SpecialType.System_String => "Frames hold no objects. Use QString64 or QString128.",
            _ when type is IArrayTypeSymbol || type.Name is "List" or "Dictionary" =>
                "Frames hold no objects. Use HeapList or HeapDictionary.",
            _ when type.Parents().Any(parent => parent.IsFramework("Asset")) =>
                $"Frames hold no objects. Use AssetRef{type.Name}, or AssetGuid.",
            _ when type.IsReferenceType => "Frames hold no objects, only values.",
            _ => $"Frames don't know {type.Name}. Make it a [Record].",
        };
        return null;
    }

    /// <summary>Whether the visitor has a method <c>Field</c> for this very type.</summary>
    private static bool IsPlain(ITypeSymbol type, Compilation compilation) =>
        compilation.GetTypeByMetadataName("Draskel.Lockstep.FieldVisitor")!.GetMembers("Field").OfType<IMethodSymbol>()
            .Any(method => SymbolEqualityComparer.Default.Equals(method.Parameters[1].Type, type));

    private static FieldType Plain(FieldType result, ITypeSymbol type)
    {
        switch (type.Name)
        {
            case "Int16":
                // The factor 65537 repeats the number's 16 bits in both halves of the hash.
                result.Hash = value => $"(ushort){value} * 65537";
                break;
            case "Byte" or "UInt16" or "Int32" or "UInt32":
                result.Hash = value => $"(int){value}";
                break;
            case "EntityHandle":
                result.Form = Lockstep + "MapEntityId";
                result.Make = form => $"{form}.Resolve(frame, context)";
                break;
            case "FixedQuaternion":
                result.Form = Lockstep + "FixedVector3";
                result.Make = form => $"{Lockstep}FixedQuaternion.Euler({form})";
                break;
            case "QString64" or "QString128":
                result.Form = "string";
                result.FormStart = " = \"\"";
                result.Make = form => $"{Lockstep}{type.Name}.Cut({form}, frame.Context.Log)";
                break;
        }

        return result;
    }

    private static FieldType Record(FieldType result, ITypeSymbol type, Compilation compilation)
    {
        var form = Join(Symbols.NamespaceOf(type), type.Name + "Prototype");
        var isGenerated = type.Find("ComponentAttribute") != null || type.Find("RecordAttribute") != null;
        if (type.Find("NotInPrototypeAttribute") != null)
            result.FormProblem = $"Designers can't describe {type.Name}. Mark this field [NotInPrototype] too.";
        else if (!isGenerated && compilation.GetTypeByMetadataName(form) == null)
            result.FormProblem =
                $"{type.Name} is written by hand, so its designer's form has to be too. "
                + $"Write class {type.Name}Prototype : RecordPrototype<{type.Name}>.";

        result.Walk = (name, value) => $"visitor.Record({name}, ref {value})";
        result.Clear = value => $"{type.Code()}.ClearPointers(ref {value})";
        result.Form = $"global::{form}?";
        result.Make = value => $"{value}?.Make(frame, context) ?? default";
        return result;
    }

    private static FieldType? List(FieldType result, INamedTypeSymbol type, Compilation compilation, out string problem)
    {
        if (Of(type.TypeArguments[0], compilation, out problem) is not { } item) return null;

        result.Walk = (name, value) => $"visitor.List({name}, ref {value}, {item.Walker()})";
        result.Hash = value => $"{value}.Handle";
        result.Clear = value => $"{value} = default";
        result.IsHandle = true;
        result.FormProblem = item.FormProblem;
        result.Form = item.Form.TrimEnd('?') + "[]";
        result.FormStart = " = []";
        result.Fill = (value, form) => $$"""
            if ({{form}}.Length > 0)
            {
                {{value}} = frame.Heap.Allocate<{{item.Name}}>({{form}}.Length);
                var list = frame.Heap.List({{value}});
                foreach (var item in {{form}}) list.Add({{item.Make("item")}});
            }
            """;
        return result;
    }

    private static FieldType? Dictionary(FieldType result, INamedTypeSymbol type, Compilation compilation, out string problem)
    {
        if (Of(type.TypeArguments[0], compilation, out problem) is not { } key) return null;
        if (Of(type.TypeArguments[1], compilation, out problem) is not { } item) return null;
        var (first, second) = (Layout.Of(type.TypeArguments[0]), Layout.Of(type.TypeArguments[1]));
        if (first.Size % second.Alignment != 0 || (first.Size + second.Size) % first.Alignment != 0)
            problem =
                $"Pairs of {type.TypeArguments[0].Name} and {type.TypeArguments[1].Name} have a gap, whose bytes differ between peers. "
                + "Use a HeapList of a [Record].";

        result.Walk = (name, value) => $"visitor.Dictionary({name}, ref {value}, {key.Walker()}, {item.Walker()})";
        result.Hash = value => $"{value}.Handle";
        result.Clear = value => $"{value} = default";
        result.IsHandle = true;
        result.FormProblem = item.FormProblem;
        result.Form = $"{Lockstep}DictionaryEntry<{key.Form}, {item.Form}>[]";
        result.FormStart = " = []";
        result.Fill = (value, form) => $$"""
            if ({{form}}.Length > 0)
            {
                {{value}} = frame.Heap.AllocateDictionary<{{key.Name}}, {{item.Name}}>({{form}}.Length);
                var dictionary = frame.Heap.Dictionary({{value}});
                foreach (var item in {{form}})
                {
                    if (!dictionary.TryAdd({{key.Make("item.Key")}}, {{item.Make("item.Value")}})) context.ReportDoubleKey(frame, item.Key);
                }
            }
            """;
        return result;
    }

    private static FieldType? Array(FieldType result, ITypeSymbol type, int length, Compilation compilation, out string problem)
    {
        var element = type.GetMembers().OfType<IFieldSymbol>().First(field => !field.IsStatic).Type;
        if (Of(element, compilation, out problem) is not { } item) return null;

        result.Walk = (name, value) => $"visitor.Array<{item.Name}>({name}, {value}, {item.Walker()})";
        result.Hash = value => $"{Lockstep}ValueHash.OfItems<{item.Name}>({value})";
        if (item.Clear != null) result.Clear = value => $"foreach (ref var item in {value}) {item.Clear("item")}";
        result.FormProblem = item.FormProblem;
        result.Form = item.Form.TrimEnd('?') + "[]";
        result.FormStart = " = []";
        result.Fill = (value, form) => $$"""
            context.CheckLength(frame, {{form}}.Length, {{length}});
            for (var i = 0; i < {{form}}.Length && i < {{length}}; i++) {{value}}[i] = {{item.Make(form + "[i]")}};
            """;
        return result;
    }

    /// <summary>The code of a function that passes an item of a list to a visitor, made from <c>Walk</c>.</summary>
    private string Walker() => $"static ({Lockstep}FieldVisitor visitor, string name, ref {Name} item) => {Walk("name", "item")}";

    private static string Join(string space, string name) => space == "" ? name : $"{space}.{name}";
}
