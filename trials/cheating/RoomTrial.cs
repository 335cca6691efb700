using System.Collections;
using System.Diagnostics;
using System.Reflection;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Cheating;

/// A room's first member says how its raid is played. His client was changed, and puts the lowest, the highest and the oddest value into
/// each field in turn. Either nobody plays by it, or the raid goes on as well as any other.
public sealed class RoomTrial(AssetDatabase content)
{
    private const int Ticks = 400;

    /// Of characters and enemies, before anybody has made the raid. As many as in an honest one, and a few more.
    private const int MostEntities = 60;

    private const int LongList = 150;

    public int Tried { get; private set; }
    public int Refused { get; private set; }

    /// How long it took, and with which value.
    public (TimeSpan Time, string Name) LongestTick { get; private set; }

    /// By field and value, what came of it.
    public SortedDictionary<string, string> Harm { get; } = new(StringComparer.Ordinal);

    public void Run(CancellationToken end = default)
    {
        // What is run for the first time is slow.
        Try(null, typeof(RuntimeConfig).GetField(nameof(RuntimeConfig.Seed))!, 1);
        LongestTick = default;
        foreach (var (owner, field) in Fields(typeof(RuntimeConfig), null))
        {
            foreach (var value in OddValues(field.FieldType))
            {
                if (!end.IsCancellationRequested) Try(owner, field, value);
            }
        }
    }

    private void Try(FieldInfo? owner, FieldInfo field, object value)
    {
        Tried++;
        var isAdmitted = true;
        using var raid = new CheatedRaid(content, seed: 1, config =>
        {
            var honest = config.ToByteArray();
            field.SetValue(owner == null ? config : owner.GetValue(config), value);

            // As over the wire. Whoever refuses it plays by none.
            if (new RuntimeConfig().TryRead(config.ToByteArray())) return;
            isAdmitted = false;
            config.TryRead(honest);
        });
        if (!isAdmitted)
        {
            Refused++;
            return;
        }

        var (name, clock) = ($"{(owner ?? field).Name}{(owner == null ? "" : $".{field.Name}")} = {Describe(value)}", new Stopwatch());
        for (var tick = 0; tick < Ticks && raid.Prepare(); tick++)
        {
            clock.Restart();
            raid.Step();
            if (clock.Elapsed > LongestTick.Time) LongestTick = (clock.Elapsed, name);
            if (raid.Frame.Count<Transform3D>() > MostEntities) Harm.TryAdd(name, $"{raid.Frame.Count<Transform3D>()} entities");
        }

        if (raid.Faults.Find(static fault => fault.Contains(" failed: ", StringComparison.Ordinal)) is { } fault) Harm.TryAdd(name, fault);
    }

    private static IEnumerable<(FieldInfo? Owner, FieldInfo Field)> Fields(Type type, FieldInfo? owner)
    {
        foreach (var field in type.GetFields(BindingFlags.Public | BindingFlags.Instance))
        {
            // Every machine draws it by itself, whatever the room says.
            if (field.Name == nameof(RuntimeConfig.Content)) continue;
            if (field.FieldType != typeof(RaidArrivals)) yield return (owner, field);
            else foreach (var inner in Fields(field.FieldType, field)) yield return inner;
        }
    }

    private static object[] OddValues(Type type)
    {
        if (type == typeof(bool)) return [true, false];
        if (type == typeof(int)) return [int.MinValue, -1, 0, 1000, int.MaxValue];
        if (type == typeof(Fixed)) return [Fixed.MinValue, (Fixed)(-1), Fixed.MaxValue];
        if (type == typeof(AssetGuid)) return [default(AssetGuid), AssetGuid.Of("rifle")];
        if (type.IsEnum) return [Enum.ToObject(type, int.MinValue), Enum.ToObject(type, -1), Enum.ToObject(type, int.MaxValue)];
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>)) return [Many(type, 0), Many(type, LongList)];
        return [Activator.CreateInstance(type, default(AssetGuid))!, Activator.CreateInstance(type, AssetGuid.Of("rifle"))!];
    }

    private static IList Many(Type type, int count)
    {
        var list = (IList)Activator.CreateInstance(type)!;
        while (list.Count < count) list.Add(Activator.CreateInstance(type.GenericTypeArguments[0]));
        return list;
    }

    private static string Describe(object value) => value is ICollection list ? $"{list.Count} entries" : $"{value}";
}
