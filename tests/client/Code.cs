using System.Reflection;

namespace Draskel.Client.Tests;

/// <summary>Finds the fields that the program's code reads and the constructors that it calls, for tests that notice what is missing before a player does.</summary>
internal static class Code
{
    private const byte New = 0x73, LoadField = 0x7B, LoadFieldAddress = 0x7C;
    private const BindingFlags Own =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Static | BindingFlags.Instance | BindingFlags.DeclaredOnly;

    /// <summary>Fields that are read and constructors that are called in the whole assemblies of these <c>types</c>. <c>except</c>: types whose code doesn't count.</summary>
    public static HashSet<MemberInfo> UsedIn(Type[] types, params Type[] except) =>
    [
        .. types.SelectMany(static type => type.Assembly.GetTypes()).Where(type => !except.Contains(type.DeclaringType ?? type))
            .SelectMany(static type => type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own))).SelectMany(UsedBy),
    ];

    private static IEnumerable<MemberInfo> UsedBy(MethodBase method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var i = 0; i + 4 < code.Length; i++)
        {
            if (code[i] is New or LoadField or LoadFieldAddress && MemberAt(method, BitConverter.ToInt32(code, i + 1)) is { } member) yield return member;
        }
    }

    /// <summary>The field or constructor with this <c>number</c>. Null: there is none, since some bytes only look like an instruction.</summary>
    private static MemberInfo? MemberAt(MethodBase method, int number)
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
