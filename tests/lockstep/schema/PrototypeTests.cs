/*
 * Checks how prototypes, the values a designer enters, become components in a frame. Start makes a
 * frame that writes its log lines to _errors, and Create turns a single component prototype into
 * an entity. Values that don't fit must not stop the creation: they are cut or dropped, and each
 * is reported by one line.
 */
namespace Draskel.Lockstep.Tests;

public sealed class PrototypeTests
{
    private readonly List<string> _errors = [];

    [Fact]
    public void Designers_values_become_the_frames()
    {
        using var test = Start();
        var entity = Create(test, new FieldPrototype
        {
            Crop = Crop.Corn, Slope = new(0, 90, 0), Name = "North", Latest = new() { Rows = 2 }, Owners = ["Bo"],
            Seedings = [new() { Rows = 3 }, new() { Rows = 1 }, new() { Rows = 2 }],
        });

        ref var field = ref test.Frame.Ref<Field>(entity);
        Assert.Equal((Crop.Corn, "North", "Bo", 2), (field.Crop, field.Name, field.Owners[0], field.Latest.Rows));
        Assert.Equal(FixedQuaternion.Euler(0, 90, 0), field.Slope);
        Assert.Equal([3, 1, 2], test.Frame.Heap.List(field.Seedings).Span.ToArray().Select(seeding => (int)seeding.Rows));
        // A dictionary that the prototype leaves out isn't allocated; its handle stays none.
        Assert.True(field.Harvests.IsNone);
        Assert.Empty(_errors);
    }

    /// <summary>
    /// Ids count from 1, and 0 means nobody, which is no error. Here the prototype stands alone, so
    /// 2 leads to none and is reported.
    /// </summary>
    [Theory]
    [InlineData(0, true, 0)]
    [InlineData(1, false, 0)]  // the entity itself
    [InlineData(2, true, 1)]
    public void Outside_a_map_a_prototype_can_name_only_its_own_entity(int id, bool none, int errors)
    {
        using var test = Start();
        var entity = Create(test, new FieldPrototype { Scarecrow = new(id) });
        Assert.Equal(none ? default : entity, test.Frame.Ref<Field>(entity).Scarecrow);
        Assert.Equal(errors, _errors.Count);
    }

    [Fact]
    public void Map_entities_can_name_later_ones()
    {
        var map = new MapAsset
        {
            Name = "farm",
            EntityPrototypes =
            [
                Prototype("a", new FieldPrototype { Scarecrow = new(2) }),
                Prototype("b", new FieldPrototype { Scarecrow = new(1) }), Prototype("c", new FieldPrototype { Scarecrow = new(4) }),
            ],
        };
        var assets = new AssetDatabase();
        assets.Add(map);
        using var test = Start(assets);
        // Choosing the map creates its entities at once: they are read below without a step.
        test.Frame.Map = map.Id;

        var links = new List<int>();
        foreach (var entity in test.Frame.Each<Field>()) links.Add(test.Frame.Ref<Field>(entity).Scarecrow.Index);
        // Id 2 is index 1, and id 1 is index 0. The last 0 is that of an empty handle, since there
        // is no fourth entity, so only the error tells the two zeros apart.
        Assert.Equal([1, 0, 0], links);
        Assert.Single(_errors);
    }

    /// <summary>
    /// The name has room for 31 chars. The second text has 30 digits and a character that takes two
    /// chars; a cut at 31 would split it, so 30 remain.
    /// </summary>
    [Theory]
    [InlineData("1234567890123456789012345678901234567890", 31)]
    [InlineData("123456789012345678901234567890\U0001F33D", 30)]  // no half characters
    public void Long_texts_are_cut_and_reported(string text, int kept)
    {
        using var test = Start();
        var entity = Create(test, new FieldPrototype { Name = text });
        Assert.Equal(text[..kept], test.Frame.Ref<Field>(entity).Name);
        Assert.Single(_errors);
    }

    [Fact]
    public void The_first_entry_of_a_key_wins_and_surplus_values_are_reported()
    {
        using var test = Start();
        var entity = Create(test, new FieldPrototype
        {
            Harvests = [new() { Key = new(1), Value = 5 }, new() { Key = new(1), Value = 6 }],
            Owners = ["Al", "Bo", "Cy"],
        });
        // Both keys are id 1, the entity itself, and the value 5 stays because it came first. The
        // two errors are the repeated key and "Cy", as Owners holds two names.
        var harvests = test.Frame.Heap.Dictionary(test.Frame.Ref<Field>(entity).Harvests);
        Assert.True(harvests.Count == 1 && harvests.TryGetValue(entity, out var harvest) && harvest == 5);
        Assert.Equal(2, _errors.Count);
    }

    /// <summary>
    /// The log's first argument is ignored, so lines of every kind count as errors here.
    /// </summary>
    private TestFrame Start(AssetDatabase? assets = null) =>
        new(new SmallGame(), new SmallConfig(), assets, [new MapEntitySystem()], log: (_, line) => _errors.Add(line));

    private static EntityPrototype Prototype(string name, params ComponentPrototype[] components) =>
        new() { Name = name, Components = components };

    private static EntityHandle Create(TestFrame test, ComponentPrototype component) => test.Frame.Create(Prototype("field", component));
}
