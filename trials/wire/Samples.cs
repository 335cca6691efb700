using System.Reflection;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Trials.Wire;

/// <summary>Creates commands, players' data and raid configurations with a value in every field. It finds the fields by itself, so new ones are
/// included.</summary>
public class Samples(int seed)
{
    private static readonly ItemType[] ItemTypes = Enum.GetValues<ItemType>();

    protected readonly Random Random = new(seed);

    public Command Command(int number) => (Command)Fill(GameSchema.Commands.Create(number)!);

    public RuntimePlayer Player() => (RuntimePlayer)Fill(new RuntimePlayer());

    /// <summary>A raid's configuration, with no more players than a raid can have.</summary>
    public RuntimeConfig Config()
    {
        var config = (RuntimeConfig)Fill(new RuntimeConfig());
        config.PlayerCount = Random.Next(1, 5);
        config.MaxBots = Random.Next(1, 5);
        return config;
    }

    private object Fill(object target)
    {
        foreach (var field in target.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance))
            field.SetValue(target, Make(field.FieldType));
        return target;
    }

    protected virtual object Make(Type type)
    {
        if (type == typeof(InventoryItem)) return Item();
        if (type == typeof(string)) return "Zoë " + Random.Next();
        if (type == typeof(bool)) return true;
        if (type == typeof(Bool32)) return (Bool32)true;
        if (type == typeof(byte)) return (byte)Random.Next(1, 256);
        if (type == typeof(ushort)) return (ushort)Random.Next(1, 65536);
        if (type == typeof(int)) return Random.Next();
        if (type == typeof(Fixed)) return Fixed.FromRaw(Random.NextInt64());
        if (type == typeof(EntityHandle)) return new EntityHandle(Random.Next(), Random.Next());
        if (type == typeof(AssetGuid)) return new AssetGuid(Random.NextInt64());
        if (type.IsEnum) return Enum.GetValues(type).GetValue(Enum.GetValues(type).Length - 1)!;
        if (type.IsArray) return Several(type.GetElementType()!);
        if (type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>))
            return Activator.CreateInstance(type, Several(type.GenericTypeArguments[0]))!;
        return Fill(Activator.CreateInstance(type)!);
    }

    private Array Several(Type type)
    {
        var all = Array.CreateInstance(type, Random.Next(0, 4));
        for (var i = 0; i < all.Length; i++) all.SetValue(Make(type), i);
        return all;
    }

    /// <summary>A random item. Only the fields that are sent have values.</summary>
    private InventoryItem Item()
    {
        var item = new InventoryItem
        {
            Config = (AssetGuid)Make(typeof(AssetGuid)),
            StackSize = (ushort)Make(typeof(ushort)),
            X = (ushort)Make(typeof(ushort)),
            Y = (ushort)Make(typeof(ushort)),
            InstanceId = Random.Next(),
            Type = ItemTypes[Random.Next(ItemTypes.Length)],
            IsRotated = Random.Next(2) == 0,
        };
        if (item.Type == ItemType.Weapon) item.Data.Weapon.Level = (ushort)Make(typeof(ushort));
        if (item.Type == ItemType.Armor) item.Data.Armor.Level = (ushort)Make(typeof(ushort));
        if (item.Type == ItemType.QuickActionItem)
        {
            item.Data.QuickActionItem.CurrentCharges = Random.Next();
            item.Data.QuickActionItem.TimeSinceLastUse = (Fixed)Make(typeof(Fixed));
        }

        return item;
    }
}
