using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

// These components are written by hand, without the source generator: the program already contains the game's generated schema, and can have only one.

public struct Health : IComponent<Health>
{
    public Fixed CurrentValue;
    public Fixed MaxValue;

    public static int TypeIndex => ComponentType.FirstOfGame;

    public static void Serialize(ref Health record, FieldVisitor visitor)
    {
        visitor.Field(nameof(CurrentValue), ref record.CurrentValue);
        visitor.Field(nameof(MaxValue), ref record.MaxValue);
    }

    public static void ClearPointers(ref Health record) { }
}

public struct Pocket : IComponent<Pocket>
{
    /// <summary>The player to whom the pocket belongs. None: it belongs to a creature.</summary>
    public PlayerHandle Player;
    public HeapList<int> Coins;

    public static int TypeIndex => ComponentType.FirstOfGame + 1;

    public static void Serialize(ref Pocket record, FieldVisitor visitor)
    {
        visitor.Field(nameof(Player), ref record.Player);
        visitor.List(nameof(Coins), ref record.Coins, static (FieldVisitor visitor, string name, ref int coin) =>
            visitor.Field(name, ref coin));
    }

    public static void ClearPointers(ref Pocket record) => record.Coins = default;
}

public sealed class TrialConfig : SessionConfig
{
    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Seed);
        stream.Serialize(ref Map);
    }
}

public sealed class TrialPlayerData : PlayerData
{
    public int Health = 100;

    public override void Serialize(BitStream stream) => stream.Serialize(ref Health);
}

/// <summary>Puts creatures around the sender, and coins into his pocket.</summary>
public sealed class ScatterCommand : Command
{
    public int Count;
    public int[] Coins = [];

    public override int Number => 3;
    public override Sender Sender => Sender.Anybody;

    public override void Serialize(BitStream stream)
    {
        stream.Serialize(ref Count);
        var coins = stream.SerializeCount(Coins.Length, 32);
        if (stream.IsReading) Coins = new int[coins];
        for (var i = 0; i < coins; i++) stream.Serialize(ref Coins[i]);
    }
}
