using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Draskel.Lockstep;

/// <summary>The fields of a class or struct that designers can write, in the order in which the code declares them.</summary>
internal sealed class Shape
{
    private static readonly ConcurrentDictionary<Type, Shape> Known = [];

    private readonly Type _type;

    private Shape(Type type)
    {
        _type = type;
        var members = new List<Member>();
        for (var level = type; level != null && level != typeof(object) && level != typeof(Asset); level = level.BaseType)
        {
            if (level.IsDefined(typeof(NotInPrototypeAttribute), false)) continue;
            const BindingFlags own = BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly;
            var fields = level.GetFields(own).Where(field => !field.IsInitOnly).Select(field => new Member(field, field.FieldType));
            var properties = level.GetProperties(own)
                .Where(property => property.SetMethod is { IsPublic: true } && property.GetIndexParameters() is [])
                .Select(property => new Member(property, property.PropertyType));
            members.InsertRange(0, fields.Concat(properties).OrderBy(member => member.Info.MetadataToken));
        }

        Members = [.. members];
        Pairs = [.. from least in Members
                    from most in Members
                    where least != most && most.Name == MinMaxPair.MostOf(least.Name)
                    select (least, most)];
    }

    public Member[] Members { get; }

    /// <summary>Pairs of members that are the minimum and the maximum of the same thing, found by their names.</summary>
    public (Member Least, Member Most)[] Pairs { get; }

    /// <summary>The fields as designers write them.</summary>
    public IEnumerable<string> Names => Members.Select(member => member.Key);

    public static Shape Of(Type type) => Known.GetOrAdd(type, static type => new Shape(type));

    /// <summary>Whether a class that has been read so far has a member of this name, and none is called so itself.</summary>
    public static bool IsMember(string name) => !Known.Keys.Any(type => type.Name == name || type.Name == $"{name}Prototype")
        && Known.Values.Any(shape => Array.Exists(shape.Members, member => member.Name == name));

    /// <summary>Whether this is a property that the class computes by itself, so that designers can't write it.</summary>
    public bool IsDerived(string key) =>
        Array.Exists(_type.GetProperties(), property => FieldNames.KeyOf(property.Name) == key) && !Names.Contains(key, StringComparer.OrdinalIgnoreCase);

    public int IndexOf(string key) => Array.FindIndex(Members, member => member.Key == key);

    internal sealed class Member(MemberInfo info, Type type)
    {
        public MemberInfo Info { get; } = info;
        public string Name { get; } = info.Name;

        /// <summary>The name as designers write it.</summary>
        public string Key { get; } = FieldNames.KeyOf(info.Name);
        public Type Type { get; } = type;
        public bool IsRequired { get; } = info.IsDefined(typeof(RequiredMemberAttribute));
        public bool IsOptional { get; } = Nullable.GetUnderlyingType(type) != null;

        public bool IsWithoutRule { get; } = (Described(info) ?? info).IsDefined(typeof(WithoutRuleAttribute));

        /// <summary>Whether this is a number that designers write as the name of a physics layer.</summary>
        public bool IsLayer { get; } = info.Name == nameof(StaticCollider.Layer) && type == typeof(int);

        /// <summary>The class of the asset that this member names, if the member is a plain <c>AssetGuid</c>. Null: any class.</summary>
        public Type? Kind { get; } = (Described(info) ?? info).GetCustomAttribute<NamesAttribute>()?.Kind;
        public AllowedAttribute? Allowed { get; } = AllowedIn(Described(info) ?? info, type);

        public object? Get(object record) => Info is FieldInfo field ? field.GetValue(record) : ((PropertyInfo)Info).GetValue(record);

        public void Set(object record, object value)
        {
            if (Info is FieldInfo field) field.SetValue(record, value);
            else ((PropertyInfo)Info).SetValue(record, value);
        }

        /// <summary>The limits of a number. Without <c>[Allowed]</c>, the limit is the field's <c>[Most]</c>: frames with a greater number are never
        /// loaded.</summary>
        private static AllowedAttribute? AllowedIn(MemberInfo info, Type type) =>
            info.GetCustomAttribute<AllowedAttribute>()
            ?? (info.GetCustomAttribute<MostAttribute>() is { Most: var most } && type.IsPrimitive ? new AllowedAttribute(0, most) : null);

        /// <summary>If <c>info</c> is a member of a prototype: the field of the component or record that it describes. Rules for the value, such as
        /// <c>[Allowed]</c>, may stand at that field. Null: there is no such field.</summary>
        private static FieldInfo? Described(MemberInfo info) =>
            info.DeclaringType!.BaseType is { IsGenericType: true } form ? form.GenericTypeArguments[0].GetField(info.Name) : null;
    }
}
