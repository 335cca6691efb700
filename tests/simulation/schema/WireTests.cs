/*
 * Sends commands and start data through their encoding and back, and compares the result with what
 * was sent. AssertArrived does this for whole objects: Describe turns both into text, so that a
 * field which got lost can be named in the failure. Other tests hand over data that is too long,
 * damaged or out of range, and expect a refusal: an exception from ToByteArray, false from TryRead
 * or null from Decode.
 */
using System.Collections;
using System.Reflection;
using Draskel.Trials.Wire;

namespace Draskel.Simulation.Tests;

/// <summary>What players send arrives as it was, or not at all.</summary>
public sealed class WireTests
{
    /// <summary>
    /// The numbers come from the schema, so a command that is added there is tested without a
    /// change here.
    /// </summary>
    public static TheoryData<int> Commands => [.. GameSchema.Commands.Numbers];

    [Theory, MemberData(nameof(Commands))]
    public void Every_field_of_a_command_arrives(int number)
    {
        var sent = new Samples(number).Command(number);
        AssertArrived(sent, GameSchema.Commands.Decode(GameSchema.Commands.Encode(sent)));
    }

    [Fact]
    public void Every_field_of_the_start_data_arrives()
    {
        var (player, config) = (new Samples(1).Player(), new Samples(2).Config());
        // A field that isn't transmitted keeps the default of these fresh objects. It is noticed
        // only if the sample holds another value.
        var (samePlayer, sameConfig) = (new RuntimePlayer(), new RuntimeConfig());
        Assert.True(samePlayer.TryRead(player.ToByteArray()));
        Assert.True(sameConfig.TryRead(config.ToByteArray()));
        AssertArrived(player, samePlayer);
        AssertArrived(config, sameConfig);
    }

    [Fact]
    public void A_stack_travels_with_the_data_of_its_type_alone()
    {
        var armour = new InventoryItem { Config = new AssetGuid(7), Type = ItemType.Armor };
        armour.Data.Armor = new Armor { Level = 3, IsInitialized = true };
        // The trinket carries armour data on purpose. Its type decides what is sent, so its data
        // arrives with kind 0.
        var trinket = new InventoryItem { Config = new AssetGuid(8), Type = ItemType.Trinket, Data = armour.Data };

        var player = new RuntimePlayer();
        player.TryRead(new RuntimePlayer { Armor = armour, Backpack = [trinket] }.ToByteArray());

        Assert.Equal(new Armor { Level = 3 }, player.Armor.Data.Armor);
        Assert.Equal(0, player.Backpack[0].Data.Kind);
    }

    [Fact]
    public void Start_data_that_is_too_long_is_refused_on_both_ends()
    {
        // The name alone uses up MaxBytes, which leaves no room for the other fields.
        var player = new RuntimePlayer { Username = new string('x', PackedData.MaxBytes) };
        Assert.Throws<InvalidOperationException>(player.ToByteArray);
        Assert.False(player.TryRead(new byte[PackedData.MaxBytes + 1]));
    }

    [Fact]
    public void Damaged_messages_do_no_harm() => new MessageFuzzer(seed: 7).Run(3000);

    [Fact]
    public void A_text_of_broken_characters_is_refused()
    {
        var bytes = GameSchema.Commands.Encode(new InjectAssetCommand { Path = new string('x', 30_000) });
        // The damage ends at byte 29,005, before the end of the 30,000 letters. The byte 0xff
        // occurs nowhere in valid UTF-8.
        bytes.AsSpan(5, 29_000).Fill(0xff);
        Assert.Null(GameSchema.Commands.Decode(bytes));
    }

    [Fact]
    public void A_choice_that_does_not_exist_is_refused()
    {
        // Encoding lets the impossible value pass, so it is the reader that has to refuse it.
        Assert.Null(GameSchema.Commands.Decode(GameSchema.Commands.Encode(new BarkCommand { Type = (BarkType)99 })));
        Assert.False(new RuntimePlayer().TryRead(new RuntimePlayer { Weapon = new() { Type = (ItemType)(-7) } }.ToByteArray()));
    }

    private static void AssertArrived(object sent, object? arrived)
    {
        // Except compares sets: a lost piece whose text also occurs elsewhere in the arrived
        // object isn't listed here. The assertion compares the whole texts and fails all the same.
        var lost = Describe(sent).Split(", ").Except(Describe(arrived).Split(", "));
        Assert.True(Describe(sent) == Describe(arrived),
            $"Lost on the way: {string.Join(", ", lost)}. Add it to Serialize of its type, "
            + "mostly in simulation/schema/streams/IBitStreamExtensions.cs.");
    }

    /// <summary>
    /// The order of the cases matters: a string is also an IEnumerable, and would be taken apart
    /// into characters. The types beside it add their hash code, so that a difference their text
    /// hides still counts. Other objects are followed through their public instance fields, and
    /// properties aren't compared.
    /// </summary>
    private static string Describe(object? value) => value switch
    {
        null => "none",
        string or ItemData or Fixed or EntityHandle or AssetGuid => $"{value} {value.GetHashCode()}",
        IEnumerable all => $"[{string.Join(", ", all.Cast<object>().Select(Describe))}]",
        _ when value.GetType().GetFields(BindingFlags.Public | BindingFlags.Instance) is { Length: > 0 } fields
            && !value.GetType().IsPrimitive
            => $"{{{string.Join(", ", fields.Select(field => $"{field.Name} {Describe(field.GetValue(value))}"))}}}",
        _ => value.ToString()!,
    };
}
