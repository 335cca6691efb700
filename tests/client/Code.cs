using System.Reflection;

namespace Draskel.Client.Tests;

/// Finds the fields that the program's code reads and the constructors that it calls, for tests that notice what is missing before a player does.
static class Code
{
    const byte New = 0x73, LoadField = 0x7B, LoadFieldAddress = 0x7C;
    const BindingFlags Own =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// Fields that are read and constructors that are called in the whole assemblies of these `types`. `except`: types whose code doesn't count.
    public static HashSet<MemberInfo> UsedIn(Type[] types, params Type[] except) =>
    [
        .. types.SelectMany(static type => type.Assembly.GetTypes()).Where(type => !except.Contains(type.DeclaringType ?? type))
            .SelectMany(static type => type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own))).SelectMany(UsedBy),
    ];

    static IEnumerable<MemberInfo> UsedBy(MethodBase method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var i = 0; i + 4 < code.Length; i++)
        {
            if (code[i] is New or LoadField or LoadFieldAddress && MemberAt(method, BitConverter.ToInt32(code, i + 1)) is { } member) yield return member;
        }
    }

    /// Null: `number` belongs to no member. Some bytes only look like an instruction.
    static MemberInfo? MemberAt(MethodBase method, int number)
    {
        if (number >> 24 is not (0x04 or 0x06 or 0x0A)) return null;
        try
        {
            return method.Module.ResolveMember(
                number, method.DeclaringType!.GetGenericArguments(), method.IsGenericMethod ? method.GetGenericArguments() : null);
        }
        catch (ArgumentException)
        {
            return null;
        }
    }
}
