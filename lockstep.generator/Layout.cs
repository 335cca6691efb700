using System;
using System.Linq;
using System.Runtime.InteropServices;
using Microsoft.CodeAnalysis;

namespace Draskel.Lockstep.Generator;

/// <summary>A type's size in bytes, and its alignment: the type begins at a multiple of so many bytes.</summary>
internal readonly record struct Layout(int Size, int Alignment)
{
    public static Layout Of(ITypeSymbol type)
    {
        if (type is INamedTypeSymbol { EnumUnderlyingType: { } number }) return Of(number);
        var size = type.SpecialType switch
        {
            SpecialType.System_Byte or SpecialType.System_SByte or SpecialType.System_Boolean => 1,
            SpecialType.System_Int16 or SpecialType.System_UInt16 or SpecialType.System_Char => 2,
            SpecialType.System_Int32 or SpecialType.System_UInt32 or SpecialType.System_Single => 4,
            SpecialType.System_Int64 or SpecialType.System_UInt64 or SpecialType.System_Double => 8,
            _ => 0,
        };
        if (size > 0) return new(size, size);

        // The generator adds a field to two kinds of types whose source code has none: an id of 8 bytes to references to assets, and a filler of 4 bytes to
        // empty structs.
        if (type.Find("AssetReferenceAttribute") != null) return new(8, 8);
        var fields = type.GetMembers().OfType<IFieldSymbol>().Where(field => !field.IsStatic).ToArray();
        if (fields.Length == 0) return new(4, 4);

        var end = 0;
        var alignment = 1;
        foreach (var field in fields)
        {
            var part = OfField(field);
            alignment = Math.Max(alignment, part.Alignment);
            var offset = field.Find(nameof(FieldOffsetAttribute))?.ConstructorArguments[0].Value as int?;
            end = Math.Max(end, (offset ?? Align(end, part.Alignment)) + part.Size);
        }

        var length = type.Find("InlineArrayAttribute")?.ConstructorArguments[0].Value as int? ?? 1;
        return new(Align(end, alignment) * length, alignment);
    }

    public static Layout OfField(IFieldSymbol field)
    {
        if (!field.IsFixedSizeBuffer) return Of(field.Type);
        var element = Of(((IPointerTypeSymbol)field.Type).PointedAtType);
        return element with { Size = element.Size * field.FixedSize };
    }

    public static int Align(int offset, int alignment) => (offset + alignment - 1) / alignment * alignment;
}
