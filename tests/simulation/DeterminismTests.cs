/*
 * Guards the rules that keep a raid the same on each machine by inspecting compiled assemblies
 * through reflection. FaultsOf walks the IL of a type's methods and constructors through Uses, and
 * MemoriesOf lists fields that could hold state outside the frame; both return readable sentences,
 * so an empty sequence means success. The sample class Clumsy breaks the rules on purpose, to
 * prove that an empty result doesn't come from a blind search.
 */
using System.Reflection;
using System.Reflection.Emit;

namespace Draskel.Simulation.Tests;

/// <summary>Searches the compiled code for what banned symbols can't catch: floating-point arithmetic, and <c>foreach</c> over hash tables.</summary>
public sealed class DeterminismTests
{
    private const BindingFlags Everything =
        BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    /// <summary>
    /// Keyed by the opcode's signed 16-bit value. A two-byte opcode is negative there: ceq, 0xfe
    /// 0x01, has the key -511.
    /// </summary>
    private static readonly Dictionary<short, OpCode> Codes =
        typeof(OpCodes).GetFields().Select(field => (OpCode)field.GetValue(null)!).ToDictionary(code => code.Value);

    [Theory]
    [InlineData("Draskel.Lockstep")]
    [InlineData("Draskel.Simulation")]
    public void What_steps_a_raid_uses_no_floating_point_and_no_order_of_hash_tables(string assembly) =>
        Assert.Empty(Assembly.Load(assembly).GetTypes().SelectMany(FaultsOf));

    /// <summary>All state of a raid has to be in its frame: predicted and verified frames, and all sessions of a process, share the systems and all static
    /// fields.</summary>
    [Fact]
    public void Nothing_but_frames_remembers_what_happened()
    {
        // From the assembly of Frame only the systems count; from the game's, each type does.
        var types = typeof(DraskelGame).Assembly.GetTypes().Concat(typeof(Frame).Assembly.GetTypes().Where(IsSystem));
        Assert.Empty(types.SelectMany(MemoriesOf));
    }

    [Fact]
    public void The_search_finds_what_it_looks_for()
    {
        string[] faults = ["Clumsy.Add uses Double", "Clumsy.Half uses Single", "Clumsy.Sum depends on the order of Dictionary`2"];
        Assert.Equal(faults, FaultsOf(typeof(Clumsy)).Order());
        Assert.Equal(["Clumsy._last can change. Keep it in the frame."], MemoriesOf(typeof(Clumsy)));
    }

    private static bool IsSystem(Type type) => type.IsSubclassOf(typeof(SystemBase));

    /// <summary>The fields that can change, except those that the compiler generates.</summary>
    private static IEnumerable<string> MemoriesOf(Type type) =>
        type.GetFields(Everything)
            .Where(field => !field.IsInitOnly && !field.IsLiteral && (field.IsStatic || IsSystem(type)))
            .Where(field => !type.Name.StartsWith('<') && !field.Name.EndsWith(">P", StringComparison.Ordinal))
            .Select(field => $"{type.Name}.{field.Name} can change. Keep it in the frame.");

    /// <summary>
    /// GetConstructors brings static ones, too, so field initialisers are searched. Distinct
    /// reports a method once per kind of fault: Add both loads and converts to a double, yet gives
    /// one line.
    /// </summary>
    private static IEnumerable<string> FaultsOf(Type type) =>
        type.GetMethods(Everything).Concat<MethodBase>(type.GetConstructors(Everything))
            .SelectMany(method => Uses(method).Distinct().Select(use => $"{type.Name}.{method.Name} {use}"));

    private static IEnumerable<string> Uses(MethodBase method)
    {
        // Abstract and external methods have no body to search.
        if (method.GetMethodBody() is not { } body) yield break;
        foreach (var local in body.LocalVariables)
        {
            if (IsFloating(local.LocalType)) yield return $"uses {local.LocalType.Name}";
        }

        var code = body.GetILAsByteArray()!;
        for (var at = 0; at < code.Length;)
        {
            var step = Codes[code[at] == 0xfe ? (short)(0xfe00 | code[at + 1]) : code[at]];
            // From here on, at points to the operand, which ToInt32 reads below.
            at += step.Size;
            if (step.Name!.Contains(".r4")) yield return "uses Single";
            // conv.r.un has neither suffix in its name, so it needs a check of its own.
            if (step.Name.Contains(".r8") || step == OpCodes.Conv_R_Un) yield return "uses Double";
            if (step.OperandType == OperandType.InlineMethod && Resolve(method, BitConverter.ToInt32(code, at)) is { } called)
            {
                if (called is MethodInfo { ReturnType: var result } && IsFloating(result)) yield return $"uses {result.Name}";
                // Keys and Values count as well, since enumerating them calls GetEnumerator on a
                // nested collection type, which IsHashTable doesn't recognise.
                if (called.Name is "GetEnumerator" or "get_Keys" or "get_Values" && IsHashTable(called.DeclaringType))
                    yield return $"depends on the order of {called.DeclaringType!.Name}";
            }

            // Skips the operand. With a wrong length, operand bytes would be read as opcodes. A
            // switch holds a count and that many 4-byte targets: three take 4 + 12 = 16 bytes.
            at += step.OperandType switch
            {
                OperandType.InlineNone => 0,
                OperandType.ShortInlineBrTarget or OperandType.ShortInlineI or OperandType.ShortInlineVar => 1,
                OperandType.InlineVar => 2,
                OperandType.InlineI8 or OperandType.InlineR => 8,
                OperandType.InlineSwitch => 4 + (4 * BitConverter.ToInt32(code, at)),
                _ => 4,
            };
        }
    }

    /// <summary>
    /// Within generic code, a token may refer to type parameters, so the arguments of both type and
    /// method must come along.
    /// </summary>
    private static MethodBase? Resolve(MethodBase method, int token) =>
        method.Module.ResolveMethod(token, method.DeclaringType!.GetGenericArguments(),
            method.IsGenericMethod ? method.GetGenericArguments() : null);

    private static bool IsFloating(Type type) => type == typeof(float) || type == typeof(double);

    private static bool IsHashTable(Type? type) =>
        type is { IsGenericType: true } && type.GetGenericTypeDefinition() is var table
            && (table == typeof(Dictionary<,>) || table == typeof(HashSet<>));

    private static class Clumsy
    {
        private static int _last;

        public static long Add(long a) => (long)(a + 0.5);
        public static float Half(float a) => a / 2;
        public static int Sum(Dictionary<int, int> all)
        {
            var sum = 0;
            foreach (var (_, value) in all) sum = (sum * 31) + value;
            return sum;
        }

        public static int Fine(List<int> all) => _last += all.Count / 2;
    }
}
