/*
 * Turns the JSON value at the reader's current token into an object of the wanted type. Read
 * chooses a method by type, and the methods for records, lists, dictionaries and classes chosen by
 * name come back to Read for their parts. Each method takes the same reader by reference and has
 * to leave it on the last token of its value, since the loops go on with json.Read(). A value that
 * doesn't fit is reported under the current _path and mostly gives null, which lists and
 * dictionaries leave out, so that one pass can find several mistakes.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Draskel.Lockstep;

internal sealed partial class ValueReader
{
    /// <summary>Reads a value of any type. Null: it doesn't fit the type, which has been reported. <c>present</c>: the value so far, which keeps its fields
    /// where the designer doesn't write new ones.</summary>
    private object? Read(ref Utf8JsonReader json, Type type, object? present)
    {
        // An optional number is read like a plain one. A boxed int also fits a member of type
        // int?, so nothing has to be wrapped again.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (json.TokenType == JsonTokenType.Null) return Refuse(ref json, "can't be null. Leave it out.");
        if (type == typeof(string)) return ReadText(ref json);
        if (type == typeof(bool)) return ReadSwitch(ref json);
        if (type == typeof(Bool32)) return ReadSwitch(ref json) is bool on ? (Bool32)on : null;
        if (type == typeof(Fixed)) return ReadFixed(ref json);
        if (type == typeof(float)) return ReadFloat(ref json);
        // bool and float are primitive too, so they have to be caught above. Here they would be
        // refused unless written as whole numbers.
        if (type.IsPrimitive) return ReadWhole(ref json, type);
        if (type.IsEnum) return ReadEnumeration(ref json, type);
        if (type == typeof(LayerMask))
            return ReadNames(ref json, KnownNames.LayerMasks, many: true) is { } layers ? new LayerMask((int)layers) : null;
        if (type == typeof(AssetGuid)) return ReadReference(ref json, typeof(Asset));
        // Has to come before the general case at the end, which would expect the wrapped id as a
        // record with fields.
        if (type.GetCustomAttribute<AssetReferenceAttribute>() is { } reference) return ReadReference(ref json, reference.Asset, type);
        if (type == typeof(MapEntityId)) return ReadEntity(ref json);
        // Designers write angles, which are read like any other vector and then converted. The
        // present rotation isn't passed on, so the angles don't build on it.
        if (type == typeof(FixedQuaternion))
            return Read(ref json, typeof(FixedVector3), null) is FixedVector3 angles ? FixedQuaternion.Euler(angles) : null;
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(OrderedDictionary<,>))
            return ReadDictionary(ref json, type, present);
        if (type.IsArray) return ReadList(ref json, type.GetElementType()!, (Array?)present);
        // An abstract class can't be created, so the data has to name a class that derives from
        // it. The present object isn't passed on: the new one replaces it whole.
        if (type.IsAbstract) return ReadKind(ref json, type);
        return ReadRecord(ref json, type, present);
    }

    private object? ReadRecord(ref Utf8JsonReader json, Type type, object? present)
    {
        // A present object is filled in place, not copied. A struct is boxed here, and reflection
        // writes into that box, so the same reference has to be handed on and returned.
        var record = present ?? Activator.CreateInstance(type)!;
        switch (json.TokenType)
        {
            case JsonTokenType.StartObject:
                // An object that was created just now has no earlier values to fill gaps, so it
                // has to be whole even if there is a base.
                FillRecord(ref json, record, mustBeWhole: present == null || !_hasBase);
                return record;
            case JsonTokenType.StartArray when type.IsValueType:
                return ReadRow(ref json, record);
            case JsonTokenType.Number when type == typeof(FixedVector2):
                // A single number stands for both parts of the vector.
                return ReadFixed(ref json) is Fixed both ? new FixedVector2(both, both) : null;
            default:
                return Refuse(ref json,
                    type.IsValueType ? $"has to be [{string.Join(", ", Shape.Of(type).Names)}]." : "has to be an object in braces.");
        }
    }

    /// <summary>Reads a struct that is written as a list of its values, without their names.</summary>
    private object? ReadRow(ref Utf8JsonReader json, object record)
    {
        // Values are matched to members by position alone, in the order of declaration. Changing
        // the order of a struct's fields therefore changes what existing data means.
        var members = Shape.Of(record.GetType()).Members;
        // Taken before the loop, because the reader stands at the end of the list when the count
        // is reported.
        var line = _source.LineAt(json.TokenStartIndex);
        var count = 0;
        while (json.Read() && json.TokenType != JsonTokenType.EndArray)
        {
            if (count < members.Length)
            {
                _path.Add("." + members[count].Key);
                ReadInto(ref json, record, members[count]);
                _path.RemoveAt(_path.Count - 1);
            }
            else
            {
                // Passes over a surplus value as a whole. If it is itself a list, its closing
                // bracket would otherwise end the loop too early.
                json.Skip();
            }

            count++;
        }

        // Only optional members at the end may be missing. With three members of which the last is
        // optional, two or three values pass, and one or four are reported. The record is returned
        // in either case, and members without a value keep what they had.
        if (count > members.Length || members.Skip(count).Any(member => !member.IsOptional))
            Report(line, Path, $"has {count} values. It has to be [{string.Join(", ", members.Select(member => member.Key))}].");
        return record;
    }

    private Array? ReadList(ref Utf8JsonReader json, Type element, Array? present)
    {
        // In this form, the written objects are merged into the present ones by class. A list in
        // brackets replaces the present list instead.
        if (json.TokenType == JsonTokenType.StartObject && element.IsAbstract) return ReadKinds(ref json, element, present);
        if (json.TokenType != JsonTokenType.StartArray)
        {
            Refuse(ref json, "has to be a list in brackets.");
            return null;
        }

        ForgetInherited();
        var items = new List<object>();
        // The index counts the written elements, not the accepted ones. If the second of three is
        // refused, the third is still reported as [2], although it ends up at index 1 of a shorter
        // array.
        for (var i = 0; json.Read() && json.TokenType != JsonTokenType.EndArray; i++)
        {
            _path.Add($"[{i}]");
            if (json.TokenType == JsonTokenType.String) NotePlace(ref json);
            if (Read(ref json, element, null) is { } item) items.Add(item);
            _path.RemoveAt(_path.Count - 1);
        }

        return ToArray(items, element);
    }

    /// <summary>Reads an object whose field names are the dictionary's keys.</summary>
    private object ReadDictionary(ref Utf8JsonReader json, Type type, object? present)
    {
        // Present entries stay unless their key is written again. Such an entry is replaced whole,
        // as its value is read without the old one. If the new value is refused, the old entry
        // stays.
        var entries = (IDictionary)(present ?? Activator.CreateInstance(type)!);
        if (json.TokenType != JsonTokenType.StartObject) Refuse(ref json, "has to be an object in braces.");
        else
        {
            EachMember(ref json, (ref json, name) =>
            {
                if (Read(ref json, type.GenericTypeArguments[1], null) is { } value) entries[name] = value;
            });
        }

        return entries;
    }

    /// <summary>Reads an object of one of the classes that derive from <c>parent</c>: <c>{ "Name": { its fields } }</c>, or "Name" alone.</summary>
    private object? ReadKind(ref Utf8JsonReader json, Type parent)
    {
        ForgetInherited();
        if (json.TokenType == JsonTokenType.String)
            return KindOf(ref json, parent, json.GetString()!) is { } plain ? Activator.CreateInstance(plain) : null;
        // Shows whether ReadKinds has already reported something, so that the general message
        // below doesn't come on top of it. An empty object or one with two valid names causes no
        // report there, but doesn't give exactly one object, and so gets that message.
        var before = Problems.Count;
        if (json.TokenType == JsonTokenType.StartObject && ReadKinds(ref json, parent, null) is { Length: 1 } one) return one.GetValue(0);
        if (Problems.Count > before) return null;
        return Refuse(ref json, $"has to be one of these, as {{ \"Name\": {{ ... }} }}: {string.Join(", ", types.KindsOf(parent).Keys)}.");
    }

    /// <summary>Reads a list of objects of different classes, written as an object whose fields have the names of the classes. Those in <c>present</c> keep the
    /// values that aren't written here.</summary>
    private Array ReadKinds(ref Utf8JsonReader json, Type parent, Array? present)
    {
        // The list is a copy, so the present array keeps its length and order. The objects in it
        // are the same ones, though, and records among them are filled in place.
        var items = present?.Cast<object>().ToList() ?? [];
        EachMember(ref json, (ref json, name) =>
        {
            if (KindOf(ref json, parent, name) is not { } type) return;
            // Compares the exact class, so an object of a derived class isn't taken for its
            // parent. Found objects keep their place and new ones go to the end: A and B present,
            // with B and C written, give A, B, C.
            var known = items.FindIndex(item => item.GetType() == type);
            if (Read(ref json, type, known < 0 ? null : items[known]) is not { } value) return;
            if (known < 0) items.Add(value);
            else items[known] = value;
        });
        return ToArray(items, parent);
    }

    private Type? KindOf(ref Utf8JsonReader json, Type parent, string name)
    {
        var kinds = types.KindsOf(parent);
        if (kinds.TryGetValue(name, out var type)) return type;
        Refuse(ref json, $"isn't known here.{NameSuggestions.Suggest(name, kinds.Keys, most: 50)}");
        return null;
    }

    private object? ReadText(ref Utf8JsonReader json) =>
        json.TokenType == JsonTokenType.String ? json.GetString() : Refuse(ref json, "has to be a text in quotes.");

    /// <summary>
    /// Only enumerations with [Flags] may be written as a list of names. The others take a single
    /// name.
    /// </summary>
    private object? ReadEnumeration(ref Utf8JsonReader json, Type type) =>
        ReadNames(ref json, KnownNames.Of(type), type.IsDefined(typeof(FlagsAttribute), false)) is { } number
            ? Enum.ToObject(type, number)
            : null;

    private object? ReadSwitch(ref Utf8JsonReader json) =>
        json.TokenType is JsonTokenType.True or JsonTokenType.False ? json.GetBoolean() : Refuse(ref json, "has to be true or false.");

    private object? ReadFixed(ref Utf8JsonReader json)
    {
        if (json.TokenType != JsonTokenType.Number) return Refuse(ref json, "has to be a number.");
        // Takes the digits as they are written instead of going through a double, which would
        // bring in binary rounding before Fixed sees the number.
        var text = Encoding.ASCII.GetString(json.ValueSpan);
        var isNumber = _source.TakesNearest ? Fixed.TryParseNearest(text, out var value) : Fixed.TryParse(text, out value);
        return isNumber ? value : Refuse(ref json, $"is {text}. Write it as a decimal number such as -12.5.");
    }

    /// <summary>Reads a <c>float</c>. Frames hold none. Only data outside of the simulation has such values, for example experience and times in the real
    /// world.</summary>
    private object? ReadFloat(ref Utf8JsonReader json) => json.TokenType == JsonTokenType.Number && json.TryGetDecimal(out var number)
        ? Convert.ChangeType(number, typeof(float), CultureInfo.InvariantCulture)
        : Refuse(ref json, "has to be a number.");

    private object? ReadWhole(ref Utf8JsonReader json, Type type)
    {
        // Fractions such as 2.5 fail here, as do numbers beyond the range of long, whatever the
        // target type is.
        if (json.TokenType != JsonTokenType.Number || !json.TryGetInt64(out var number))
            return Refuse(ref json, "has to be a whole number.");
        try
        {
            // Gives the exact type of the member and checks its range: 300 for a byte throws, and
            // is reported below with the number and the type.
            return Convert.ChangeType(number, type, CultureInfo.InvariantCulture);
        }
        catch (OverflowException)
        {
            return Refuse(ref json, $"is {number}, which doesn't fit {type.Name}.");
        }
    }

    /// <summary>Reads a name. If the type allows several values at once (<c>many</c>), it may also be a list of names.</summary>
    private long? ReadNames(ref Utf8JsonReader json, OrderedDictionary<string, long> known, bool many)
    {
        if (json.TokenType == JsonTokenType.String)
        {
            var name = json.GetString()!;
            if (known.TryGetValue(name, out var number)) return number;
            Refuse(ref json, $"is \"{name}\", which isn't known.{NameSuggestions.Suggest(name, known.Keys)}");
            return null;
        }

        if (json.TokenType != JsonTokenType.StartArray || !many)
        {
            Refuse(ref json, $"has to be {(many ? "a list of names" : "a name")} in quotes. It can be {string.Join(", ", known.Keys)}.");
            return null;
        }

        // Names are combined bit by bit, so values 4 and 8 give 12, and an empty list gives 0. An
        // unknown name is reported and adds nothing. Passing many as false keeps lists from
        // standing inside lists.
        long bits = 0;
        while (json.Read() && json.TokenType != JsonTokenType.EndArray) bits |= ReadNames(ref json, known, many: false) ?? 0;
        return bits;
    }

    /// <summary>
    /// Wraps the id in a typed reference. The type needs a public field called Id, which is set on
    /// the boxed value that is returned.
    /// </summary>
    private object? ReadReference(ref Utf8JsonReader json, Type kind, Type type)
    {
        if (ReadReference(ref json, kind) is not { } id) return null;
        var reference = Activator.CreateInstance(type)!;
        type.GetField("Id")!.SetValue(reference, id);
        return reference;
    }

    private object? ReadReference(ref Utf8JsonReader json, Type kind)
    {
        if (json.TokenType != JsonTokenType.String) return Refuse(ref json, $"has to be the name of {kind.Name} in quotes.");
        var name = json.GetString()!;
        // Whether the asset exists isn't decided here. The name is noted with its kind, line and
        // path, and the id is made from the text alone. Names met while a base is being read
        // aren't noted.
        if (name != "" && !_isReadingBase) References.Add(new(name, kind, _source.File, _source.LineAt(json.TokenStartIndex), Path));
        return AssetGuid.Of(name);
    }

    private object? ReadEntity(ref Utf8JsonReader json) =>
        json.TokenType == JsonTokenType.String && json.ValueTextEquals("self")
            ? new MapEntityId(1)
            : Refuse(ref json, "can only be \"self\" here.");

    /// <summary>
    /// Flattens a value into its numbers, going through lists and the members of structs. Fixed
    /// comes first so that it isn't taken apart as a struct, and bool comes before IConvertible,
    /// where it would count as 0 or 1. Null, texts, enumerations and objects of other classes give
    /// nothing.
    /// </summary>
    internal static IEnumerable<Fixed> NumbersOf(object value) => value switch
    {
        Fixed number => [number],
        bool => [],
        IConvertible and not Enum and not string =>
            Fixed.TryParse(string.Create(CultureInfo.InvariantCulture, $"{Convert.ToDecimal(value, null)}"), out var number) ? [number] : [],
        Array list => list.Cast<object>().SelectMany(NumbersOf),
        ValueType and not Enum => Shape.Of(value.GetType()).Members.SelectMany(member => NumbersOf(member.Get(value)!)),
        _ => [],
    };

    /// <summary>
    /// Creates an array of the real element type, because an object[] couldn't be assigned to a
    /// member such as Fixed[]. No items give an empty array, not null.
    /// </summary>
    private static Array ToArray(List<object> items, Type element)
    {
        var array = Array.CreateInstance(element, items.Count);
        for (var i = 0; i < items.Count; i++) array.SetValue(items[i], i);
        return array;
    }
}
