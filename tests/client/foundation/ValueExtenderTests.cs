/*
 * Pins down the value helpers at their edges: splitting, shifting and drawing from lists, weighted
 * draws, angles, distances, remapping, comparing names and storing big numbers. The tests are
 * plain calls without frames. Where chance is involved, they compare sorted results or use weights
 * that leave one possible outcome.
 */
using System.Numerics;
using System.Text.Json;

namespace Draskel.Client.Tests;

/// <summary>Lists, vectors and random draws. What is asserted holds for any random numbers.</summary>
public sealed class ValueExtenderTests : ClientTest
{
    /// <summary>
    /// Each value is its own place in the table: Table(1, 2) holds 0 with weight 1 and 1 with
    /// weight 2.
    /// </summary>
    private static Generation.WeightedValue<int>[] Table(params int[] weights) =>
        [.. weights.Select((weight, place) => new Generation.WeightedValue<int>(place, weight))];

    [Fact]
    public void Lists_are_cut_turned_and_drawn_from()
    {
        int[] four = [1, 2, 3, 4];
        Assert.Equal([70, 70, 1], Enumerable.Range(0, 141).Split(70).Select(piece => piece.Length));
        Assert.Equal([2, 3, 4, 1], four.Shift(1));
        // Asking for more than the list holds gives null, even when duplicates are allowed.
        Assert.Null(four.Random(5, allowDuplicate: true));
        Assert.Equal([1, 2, 3, 4], four.Random(4, allowDuplicate: false)!.Order());
        // Neither shifting nor drawing may reorder the caller's array.
        Assert.Equal([1, 2, 3, 4], four);

        var bag = new ExtenderEnumerable.ShufflePool<int>(() => four);
        // Twelve picks make three rounds of four, and each round must hold all four values before
        // any comes again.
        Assert.All(Enumerable.Range(0, 12).Select(_ => bag.Pick()).Chunk(4), round => Assert.Equal(four, round.Order()));
    }

    /// <summary>
    /// Zero, negative and NaN weights are passed over, an infinite one wins over all finite ones,
    /// and -1 means that nothing can be drawn.
    /// </summary>
    [Theory]
    [InlineData(new[] { 0, float.PositiveInfinity, 3 }, 1)]
    [InlineData(new[] { -2, 4, float.NaN }, 1)]
    [InlineData(new[] { 0f, 0 }, -1)]
    public void Only_weights_above_zero_are_drawn(float[] weights, int place) =>
        Assert.Equal(place, Extender.GetRandomWeightedIndex(weights));

    [Fact]
    public void Tables_give_what_they_have()
    {
        var (random, table) = (new ClientRandom(1), Table(1, 2));
        // Without duplicates a table of two gives two values, even when five are asked for.
        Assert.Equal([0, 1], table.WeightedRandom(5, allowDuplicate: false, random).Order());
        Assert.All(Table(5, 0).WeightedRandom(50, allowDuplicate: true, random), value => Assert.Equal(0, value));
        // On an empty table this returns null, but WeightedRandomValue throws, so its callers must
        // check first.
        Assert.Null(Table().WeightedRandom(random));
        Assert.Throws<ArgumentException>(() => Table().WeightedRandomValue(random));
        table.ComputePercent();
        Assert.Equal([33.33f, 66.67f], table.Select(row => row.Percent));
    }

    /// <summary>
    /// Height is ignored, hence the 5, and angles run from 0 up to 360: left is 270, not -90.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 0)]
    [InlineData(1, 0, 90)]
    [InlineData(0, -1, 180)]
    [InlineData(-1, 0, 270)]
    public void Angles_count_from_ahead_to_the_right(float x, float z, float degrees) =>
        Assert.Equal(degrees, new Vector3(x, 5, z).ToAngle(), .001f);

    [Fact]
    public void Edges_of_lengths_and_roundings()
    {
        // A vector of length exactly 5, to tell the strict comparisons from those that include the
        // limit.
        var five = new Vector2(3, 4);
        Assert.Equal((false, true), (five.DistanceLesserThan(5), five.DistanceLesserEqualThan(5)));
        Assert.Equal((false, true), (five.DistanceGreaterThan(Vector2.Zero, 5), five.DistanceGreaterEqualThan(Vector2.Zero, 5)));
        Assert.Equal((new Vector2(6, 8), Vector3.Zero), (five.SetMagnitude(10), Vector3.Zero.SetMagnitude(5)));
        // Halves go to the even neighbour: .5 becomes 0, while 1.5 and 2.5 both become 2.
        Assert.Equal(new(0, 2, 2), Extender.Round(new(.5f, 1.5f, 2.5f), 0));
        // The way of 10 is first cut to 4, and half of that is 2. Cutting after halving would give
        // 4.
        Assert.Equal(new(2, 0, 0), Extender.MoveLerpClamp(default, new(10, 0, 0), .5f, 4));
        // 20 lies beyond the range 0 to 10. The first Remap goes on to 300, the second stops at
        // 200.
        Assert.Equal((300, 200), (Extender.Remap(20, 0, 10, 100, 200), ExtenderVector.ArcCast.Remap(20, 0, 10, 100, 200)));
    }

    /// <summary>
    /// Case, hyphen and "The" don't count. "rome" and "home" share three of four letters, hence 75,
    /// and one fully matching word is enough for 100.
    /// </summary>
    [Theory]
    [InlineData("The Fallen-City", "fallen city", 100)]
    [InlineData("rome", "home", 75)]
    [InlineData("rome", "old rome, at night", 100)]
    public void Names_are_alike_whole_or_by_a_word(string typed, string name, float percent) =>
        Assert.Equal(percent, Extender.CheckWordPerWords(typed, name, 70));

    [Fact]
    public void A_big_number_is_stored_as_text_and_nonsense_becomes_zero()
    {
        // Far beyond the range of a long; as text, no digit is lost on the way through JSON.
        const string huge = "\"-123456789012345678901234567890\"";
        Assert.Equal(huge, JsonSerializer.Serialize(JsonSerializer.Deserialize<SerializableBigInteger>(huge)));
        Assert.Equal(0, JsonSerializer.Deserialize<SerializableBigInteger>("\"many\"")!.BigInteger);
        Assert.Single(Faults());
    }
}
