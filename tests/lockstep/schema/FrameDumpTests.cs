/*
 * Checks the text in which frames are dumped and compared. Farm builds the same frame each time,
 * so a test can alter one of two and expect exactly its own changes to be listed. Each line names
 * the tick, the place and both values.
 */
namespace Draskel.Lockstep.Tests;

public sealed class FrameDumpTests
{
    [Fact]
    public void Every_difference_between_two_frames_is_named()
    {
        using var one = Farm();
        using var two = Farm();
        Assert.Empty(FrameDump.Differences(one.Frame, two.Frame));

        var frame = two.Frame;
        var (field, well) = (frame.EntityAt(0), frame.EntityAt(1));
        ref var changed = ref frame.Ref<Field>(field);
        // Five changes follow, each of another kind: a nested record, an entry in a heap list, a
        // global, the random generator's state and a missing component.
        changed.Latest.Rows++;
        frame.Heap.List(changed.Seedings)[1].Crop = Crop.Corn;
        frame.Global.Season = 3;
        frame.RNG.Next();
        frame.Remove<Well>(well);

        var lines = FrameDump.Differences(one.Frame, frame).ToArray();
        Assert.Contains("tick 1   Globals   Season   2 | 3", lines);
        Assert.Contains("tick 1   Field #0   Latest.Rows   0 | 1", lines);
        Assert.Contains("tick 1   Field #0   Seedings[1].Crop   Wheat | Corn", lines);
        Assert.Contains("tick 1   Well #1   there | missing", lines);
        Assert.Contains(lines, line => line.StartsWith("tick 1   Frame   Random"));
        // One line for each change, and nothing else may be reported.
        Assert.Equal(5, lines.Length);
    }

    [Fact]
    public void Text_names_entity_field_and_value()
    {
        using var farm = Farm();
        Assert.Contains("Well #1.1 Depth 14", FrameDump.Read(farm.Frame).Select(value => value.ToString()));
    }

    private static TestFrame Farm()
    {
        // The step comes before the farm is filled, which is why the lines speak of tick 1.
        var test = SmallGame.Frame().Step();
        var frame = test.Frame;
        frame.Global.Season = 2;
        var seedings = frame.Heap.Allocate<Seeding>();
        // The empty entry puts the wheat at [1], so a dump that lost the index would be noticed.
        frame.Heap.List(seedings).Add(default);
        frame.Heap.List(seedings).Add(new Seeding { Crop = Crop.Wheat });
        frame.Set(frame.Create(), new Field { Seedings = seedings });
        frame.Set(frame.Create(), new Well { Depth = 14 });
        return test;
    }
}
