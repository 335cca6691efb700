/*
 * Turns types marked as events, signals or commands into declarations that carry generated C# as
 * text. Each Read method starts a list of problems, lets CheckPlace and its own checks add to it,
 * and builds the code from the type's symbols. A reported problem doesn't end the reading: the
 * declaration brings back the problems along with whatever code was built. For events and
 * commands, FieldsOf decides which fields count, and its order carries over into hashes,
 * parameters and serialized data.
 */
using System.Collections.Generic;
using System.Linq;
using Microsoft.CodeAnalysis;

namespace Draskel.Lockstep.Generator;

/// <summary>Reads events, signals and commands.</summary>
internal static class Declarations
{
    /// <summary>Reports a type that the generated code can't use, because it is inside of another type, isn't public or has type parameters.</summary>
    public static void CheckPlace(INamedTypeSymbol type, List<Problem> problems, bool mustBePublic = true)
    {
        // A nested type gets only the advice to move it, not the one about public. Type parameters
        // are checked separately, so one type can get two problems.
        if (type.ContainingType != null)
            problems.Add(new($"Move {type.Name} out of {type.ContainingType.Name}: schema types stand on their own.", type));
        else if (mustBePublic && type.DeclaredAccessibility != Accessibility.Public)
            problems.Add(new($"Make {type.Name} public: the whole game uses the schema.", type));
        if (type.IsGenericType) problems.Add(new($"Remove the type parameters of {type.Name}: schema types have none.", type));
    }

    public static EventDeclaration ReadEvent(GeneratorAttributeSyntaxContext context)
    {
        var type = (INamedTypeSymbol)context.TargetSymbol;
        var attribute = context.Attributes[0];
        // A number that isn't an int becomes -1, which the check below reports like any other
        // negative one.
        var id = attribute.ConstructorArguments[0].Value as int? ?? -1;
        var synced = attribute.Argument("Synced", false);
        var problems = new List<Problem>();
        CheckPlace(type, problems);
        if (!type.Name.StartsWith("Event") || type.Name == "Event")
            problems.Add(new($"Rename {type.Name} to Event{type.Name}: the raise operation is named after what follows \"Event\".", type));
        if (id < 0) problems.Add(new("Event numbers begin at 0.", type));

        var fields = FieldsOf(type, problems);
        // The hash starts from a prime picked by the event's number, so events of different types
        // with equal fields start differently. A negative number takes the first prime, since
        // ElementAt would throw, and the problem is already noted.
        var members = $$"""
            public {{type.Name}}() : base({{id}}, {{(synced ? "EventFlags.Synced | " : "")}}EventFlags.Server | EventFlags.Client) { }

            public override int GetHashCode()
            {
                unchecked
                {
                    var hash = {{Primes.From(37).ElementAt(id < 0 ? 0 : id)}};
            {{Code.Lines(fields.Select(field => $"hash = (hash * 31) + {HashOf(field, context.SemanticModel.Compilation)};")).Indent(2)}}
                    return hash;
                }
            }
            """;
        var operation = attribute.Argument("Silent", false) ? "" : RaiseOperation(type, fields, synced);
        return new(Symbols.NamespaceOf(type), type.Name, Place.Of(type), new(problems), id, members, operation);
    }

    public static SignalDeclaration ReadSignal(GeneratorAttributeSyntaxContext context)
    {
        var type = (INamedTypeSymbol)context.TargetSymbol;
        var problems = new List<Problem>();
        CheckPlace(type, problems);
        var operation = "";
        // Anything but a single member gives null, which fails the pattern below. A property
        // counts too, together with its accessors.
        var method = type.GetMembers().Length == 1 ? type.GetMembers()[0] as IMethodSymbol : null;
        if (method is not { ReturnsVoid: true, Parameters.Length: > 0 }
            || method.Parameters[0] is not { Type.Name: "Frame", RefKind: RefKind.None })
        {
            problems.Add(new($"{type.Name} needs exactly one method. It returns nothing and takes the frame first.", type));
        }
        else
        {
            // The frame is left out of the operation's parameters, because the generated code
            // passes its own _frame. A method Hit(Frame frame, ref int damage) becomes Hit(ref int
            // damage), which calls _system.Hit(_frame, ref damage) on each enabled system.
            var rest = method.Parameters.Skip(1).ToArray();
            var parameters =
                string.Join(", ", rest.Select(parameter => $"{Passed(parameter)}{parameter.Type.Code()} {parameter.Name.Escape()}"));
            var arguments = string.Join("", rest.Select(parameter => $", {Passed(parameter)}{parameter.Name.Escape()}"));
            operation = $$"""
                public void {{method.Name}}({{parameters}})
                {
                    foreach (var _system in _frame.Handlers<{{type.Code()}}>())
                    {
                        if (_frame.IsEnabled(_system)) _system.{{method.Name}}(_frame{{arguments}});
                    }
                }
                """;
        }

        return new(Symbols.NamespaceOf(type), type.Name, Place.Of(type), new(problems), operation);

        static string Passed(IParameterSymbol parameter) =>
            parameter.RefKind switch { RefKind.Ref => "ref ", RefKind.In => "in ", RefKind.Out => "out ", _ => "" };
    }

    public static CommandDeclaration ReadCommand(GeneratorAttributeSyntaxContext context)
    {
        var type = (INamedTypeSymbol)context.TargetSymbol;
        var attribute = context.Attributes[0];
        var arguments = attribute.ConstructorArguments;
        // A missing number becomes 0, which lies outside the allowed range and is therefore
        // reported below.
        var number = arguments.FirstOrDefault().Value as int? ?? 0;
        var problems = new List<Problem>();
        CheckPlace(type, problems);
        if (arguments.Length < 2) problems.Add(new($"Say whose {type.Name} counts: [Command({number}, Sender.Anybody)].", type));
        if (number is < 1 or > ushort.MaxValue) problems.Add(new("Command numbers go from 1 to 65535.", type));

        var fields = FieldsOf(type, problems);
        var members = $"""
            public override int Number => {number};
            public override Sender Sender => (Sender){arguments.ElementAtOrDefault(1).Value as int? ?? 0};
            """;
        // A type with its own Serialize of one parameter keeps it. Only the number of parameters
        // is compared, and an inherited method doesn't count.
        if (!type.GetMembers("Serialize").OfType<IMethodSymbol>().Any(method => method.Parameters.Length == 1))
        {
            members += $$"""


                public override void Serialize(BitStream stream)
                {
                {{Code.Lines(fields.Select(Transfer)).Indent()}}
                }
                """;
        }

        return new(Symbols.NamespaceOf(type), type.Name, Place.Of(type), new(problems), number, members);

        static string Transfer(IFieldSymbol field)
        {
            // If streams can't serialise the field's type, this statement doesn't compile. `#line` makes the compiler report that error at the field itself.
            var place = Place.Of(field);
            var call = $"#line {place.Lines.Start.Line + 1} \"{place.Path}\"\nstream.Serialize(ref {field.Name.Escape()}!);\n#line default";

            // If the field can't be null, a text that arrives as null becomes an empty one.
            return field.Type is { SpecialType: SpecialType.System_String, NullableAnnotation: not NullableAnnotation.Annotated }
                ? $"{call}\n{field.Name.Escape()} ??= \"\";"
                : call;
        }
    }

    /// <summary>
    /// Returns the type's own public instance fields, without inherited ones. A property that can
    /// be set is reported, as its value would otherwise be left out unnoticed; one with only a
    /// getter passes.
    /// </summary>
    private static IFieldSymbol[] FieldsOf(INamedTypeSymbol type, List<Problem> problems)
    {
        foreach (var property in type.GetMembers().OfType<IPropertySymbol>()
            .Where(property => !property.IsStatic && property.SetMethod != null))
            problems.Add(new($"Make {property.Name} a public field: only fields count here.", property));
        return
        [
            .. type.GetMembers().OfType<IFieldSymbol>()
                .Where(field => !field.IsStatic && field.DeclaredAccessibility == Accessibility.Public),
        ];
    }

    /// <summary>
    /// Writes the method that raises an event: EventHit gets Hit, with one parameter per field. It
    /// takes an event, fills in every field and only then posts it. If the event is synced, the
    /// method returns null in predicted frames, so its return type is nullable and callers have to
    /// expect that.
    /// </summary>
    private static string RaiseOperation(INamedTypeSymbol type, IFieldSymbol[] fields, bool synced)
    {
        var parameters = string.Join(", ", fields.Select(field =>
            $"{(field.Type.IsValueType && field.Type.IsRecord() ? "in " : "")}{field.Type.Code()} {field.Name.ToParameter()}"));
        // Of three opening braces in a row, the first is the generated method's own and the other
        // two open the interpolation.
        return $$"""
            public {{type.Code()}}{{(synced ? "?" : "")}} {{type.Name.Substring("Event".Length)}}({{parameters}})
            {{{(synced ? "\n    if (_frame.IsPredicted) return null;" : "")}}
                var _event = _frame.Context.Events.Take<{{type.Code()}}>();
            {{Code.Lines(fields.Select(field => $"_event.{field.Name.Escape()} = {field.Name.ToParameter()};")).Indent()}}
                _frame.Context.Events.Post(_frame, _event);
                return _event;
            }
            """;
    }

    /// <summary>
    /// The order of the cases matters: strings and assets are reference types too, so they have to
    /// come before the general case. Null references to assets and other objects count as 0. Types
    /// that FieldType refuses are still allowed in events: an int enum is hashed as (int)value,
    /// while a byte enum gets null there and falls back to GetHashCode.
    /// </summary>
    private static string HashOf(IFieldSymbol field, Compilation compilation)
    {
        var name = field.Name.Escape();
        if (field.Type.SpecialType == SpecialType.System_String) return $"ValueHash.OfText({name})";
        if (field.Type.Parents().Any(parent => parent.IsFramework("Asset"))) return $"({name}?.Id.GetHashCode() ?? 0)";
        if (field.Type.IsReferenceType) return $"({name}?.GetHashCode() ?? 0)";
        return FieldType.Of(field.Type, compilation, out _)?.Hash(name) ?? $"{name}.GetHashCode()";
    }
}
