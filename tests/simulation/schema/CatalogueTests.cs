/*
 * Pins down the numbers, sizes and hash seeds in `GameSchema` and the game's types. Most expected
 * values are written out here instead of being computed, so a change to the schema that moves one
 * makes a test fail. Samples fix single values, while the tests on whole ranges catch gaps.
 */
using System.Runtime.CompilerServices;

namespace Draskel.Simulation.Tests;

/// <summary>Numbers that recordings, peers and designers' data rely on.</summary>
public sealed class CatalogueTests
{
    /// <summary>
    /// Starts at the first component of the game, so those with lower numbers aren't held to the
    /// order by name.
    /// </summary>
    private static readonly ComponentType[] Components = [.. GameSchema.Instance.Components[ComponentType.FirstOfGame..]!];

    [Fact]
    public void Components_are_numbered_by_name()
    {
        var names = Components.Select(type => type.Name).ToArray();
        Assert.Equal(names.Order(StringComparer.Ordinal), names);

        // A new entity gets its components in this order. So its health at the start counts the armour that it wears, but not its character's skills.
        Assert.True(Array.IndexOf(names, "ArmorSlot") < Array.IndexOf(names, "Health"));
        Assert.True(Array.IndexOf(names, "Health") < Array.IndexOf(names, "PlayerCharacter"));
    }

    [Fact]
    public void Hashes_begin_with_the_seed_of_their_kind()
    {
        // With a default value, each hashed field only multiplies the hash by 31. So `Pot` shows
        // its bare seed, `Timer` shows one field, and `Health` shows 17.
        Assert.Equal(877, default(Pot).GetHashCode());
        Assert.Equal(947 * 31, default(Timer).GetHashCode());
        Assert.Equal(Grown(751, fields: 17), default(Health).GetHashCode());
        Assert.Equal(61, new EventOnGameStart().GetHashCode());
        Assert.Equal(1013, new EventRaidTimerExpired().GetHashCode());

        // 751 multiplied 17 times by 31 is far beyond an `int`, so the product has to wrap round
        // as the hash does.
        static int Grown(int seed, int fields) => Enumerable.Range(0, fields).Aggregate(seed, (hash, _) => unchecked(hash * 31));
    }

    [Fact]
    public void Items_keep_their_sizes()
    {
        // Sizes in bytes. A field that is added, removed or widened fails here if it changes the
        // size of its struct.
        Assert.Equal(
            (88, 40, 120, 32, 88, 16, 128),
            (Unsafe.SizeOf<Weapon>(), Unsafe.SizeOf<Armor>(), Unsafe.SizeOf<Drone>(), Unsafe.SizeOf<PassiveItem>(),
                Unsafe.SizeOf<QuickActionItem>(), Unsafe.SizeOf<Outfit>(), Unsafe.SizeOf<ItemData>()));
    }

    /// <summary>
    /// The samples include neighbours such as 46 and 47. An event put in before a sample would
    /// shift it and fail the test.
    /// </summary>
    [Theory]
    [InlineData(0, typeof(EventLeaderChanged))]
    [InlineData(46, typeof(EventSprintEnded))]
    [InlineData(47, typeof(EventUpdateMaxHealth))]
    [InlineData(92, typeof(EventPlayerBarked))]
    [InlineData(93, typeof(EventGoldPickup))]
    [InlineData(157, typeof(EventQuickActionItemSubEntitySpawned))]
    [InlineData(158, typeof(EventRaidTimerExpired))]
    [InlineData(200, typeof(EventScorePerkReach))]
    public void Events_keep_their_numbers(int id, Type type) => Assert.Equal(type, GameSchema.GetEventType(id));

    [Fact]
    public void Event_numbers_have_no_gap()
    {
        // The sets are equal only if each number from 0 up to the count gives a different event. A
        // number that gave a type twice would leave another type missing.
        var events = typeof(GameSchema).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(EventBase))).ToHashSet();
        Assert.Equal(events, Enumerable.Range(0, events.Count).Select(GameSchema.GetEventType).ToHashSet());
        // Numbers start at 0, so the count itself is the first one that is out of range.
        Assert.Throws<ArgumentOutOfRangeException>("eventID", () => GameSchema.GetEventType(events.Count));
    }

    [Fact]
    public void Commands_keep_their_numbers()
    {
        // Commands are numbered from 3 without a gap. This alone wouldn't notice two that changed
        // places, which is why the samples below fix some by type.
        int[] numbers = [.. GameSchema.Commands.Numbers.Order()];
        Assert.Equal(Enumerable.Range(3, numbers.Length), numbers);
        Assert.Equal(
            (3, 12, 23, 40, 53, 54),
            (new InjectAssetCommand().Number, new UpgradeStatsCommand().Number, new SpawnMapCommand().Number,
                new TriggerExtractionCommand().Number, new CollectPerkScoreStreakCommand().Number, new RemoveEquippedItemCommand().Number));
    }
}
