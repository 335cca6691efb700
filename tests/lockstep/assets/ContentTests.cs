namespace Draskel.Lockstep.Tests;

public sealed class ContentTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("content").FullName;

    [Fact]
    public void Values_names_and_tables_are_read_without_loss()
    {
        Write("guns/rifle.json", """
            {
              // Designers may write comments.
              "Damage": 11.1, "Clip": 24, "Kind": "Long", "Uses": ["Aim", "Sprint"], "Hits": ["AllyHits", "Walls"], "Layer": "Props", "Offset": [0, 1, 0.6],
              "Shell": "shell", "Steps": [[1, "shell"], [2]], "Effect": { "Burn": { "Seconds": 3 } }
            }
            """);
        Write("guns/small/others.table.json", """
            { "pistol": { "Damage": 15, "Silent": true }, "long_pistol": { "Like": "pistol", "Clip": 3 } }
            """);
        Write("entities/shell.json", "{}");
        Write("notes/unread.json", "anything");

        var content = Read();

        Assert.Empty(content.Problems);
        var rifle = content.Assets.Find<Gun>("rifle")!;
        Assert.Equal((727449L, (short)24, GunKind.Long, Use.Aim | Use.Sprint), (rifle.Damage.Raw, rifle.Clip, rifle.Kind, rifle.Uses));
        Assert.Equal((0b101_1000, 11, new FixedVector3(0, 1, Fixed.Ratio(6, 10))), (rifle.Hits.Bits, rifle.Layer, rifle.Offset));
        Assert.Equal([new Step { Count = 1, Thing = AssetGuid.Of("shell") }, new Step { Count = 2 }], rifle.Steps);
        Assert.Equal(3, Assert.IsType<Burn>(rifle.Effect).Seconds);
        Assert.True(rifle.IsLoaded);

        var pistol = content.Assets.Find<Gun>("long_pistol")!;
        Assert.Equal((15, (short)3, true), (pistol.Damage.ToInt(), pistol.Clip, pistol.Silent));
        Assert.Equal(1, content.Assets.Find<Gun>("pistol")!.Clip);
    }

    [Fact]
    public void A_prototype_is_written_in_the_words_of_its_components()
    {
        Write("fields/corn.json", "{}");
        Write("entities/plain.json", """
            { "Field": { "Crop": "Corn", "Area": 2.5, "Scarecrow": "self", "Owners": ["Ada"], "Latest": { "Rows": 3, "Depth": 4 } }, "Well": { "Depth": 1 } }
            """);
        Write("entities/rich.json", """
            { "Like": "plain", "Field": { "Config": "corn", "Latest": { "Rows": 5 }, "Seedings": [{ "Rows": 8 }], "Slope": [0, 90, 0], "Name": "Home" } }
            """);

        var content = Read();

        Assert.Empty(content.Problems);
        using var test = new TestFrame(new SmallGame(), new SmallConfig(), content.Assets);
        var entity = test.Frame.Create(AssetGuid.Of("rich"));
        ref var field = ref test.Frame.Ref<Field>(entity);
        Assert.Equal((Crop.Corn, Fixed.Ratio(5, 2), entity, "Home"), (field.Crop, field.Area, field.Scarecrow, field.Name.ToString()));
        Assert.Equal((5, 4, AssetGuid.Of("corn")), (field.Latest.Rows, field.Latest.Depth, field.Config.Id));
        Assert.Equal(8, test.Frame.Heap.List(field.Seedings)[0].Rows);
        Assert.Equal(FixedQuaternion.Euler(0, 90, 0), field.Slope);
        Assert.Equal("Ada", field.Owners[0].ToString());
        Assert.Equal(1, test.Frame.Ref<Well>(entity).Depth);
    }

    [Theory]
    [InlineData("""{ "Damage": 1, "Clipp": 3 }""", """1  Clipp isn't a field of Gun. Did you mean "Clip"?""")]
    [InlineData("""{ "Clip": 3 }""", "1  Damage is missing. Add it.")]
    [InlineData("{ \"Damage\": 1,\n \"Damage\": 2 }", "2  Damage stands here twice. Remove one.")]
    [InlineData("""{ "Damage": "1" }""", "1  Damage has to be a number.")]
    [InlineData("""{ "Damage": 1e3 }""", "1  Damage is 1e3. Write it as a decimal number such as -12.5.")]
    [InlineData("""{ "Damage": 0 }""", "1  Damage is 0. It has to be above 0.")]
    [InlineData("""{ "Damage": 1, "Clip": 70000 }""", "1  Clip is 70000, which doesn't fit Int16.")]
    [InlineData("""{ "Damage": 1, "Clip": 1.5 }""", "1  Clip has to be a whole number.")]
    [InlineData("""{ "Damage": 1, "Clip": null }""", "1  Clip can't be null. Leave it out.")]
    [InlineData("""{ "Damage": 1, "Kind": "short" }""", """1  Kind is "short", which isn't known. Did you mean "Short"?""")]
    [InlineData("""{ "Damage": 1, "Kind": 1 }""", "1  Kind has to be a name in quotes. It can be Short, Long.")]
    [InlineData("""{ "Damage": 1, "Offset": [1, 2] }""", "1  Offset has 2 values. It has to be [X, Y, Z].")]
    [InlineData("""{ "Damage": 1, "Misses": [0, 101] }""", "1  Misses holds 101. It has to be 100 or less.")]
    [InlineData("""{ "Damage": 1, "Misses": [5, 2] }""", "1  Misses goes from 5 to 2. Write the smaller number first.")]
    [InlineData("""{ "Damage": 1, "ShotsMin": 3, "ShotsMax": 2 }""", "1  ShotsMin is 3, and ShotsMax only 2. Write the smaller number here.")]
    [InlineData("""{ "Damage": 1, "Steps": [[1], [true]] }""", "1  Steps[1].Count has to be a whole number.")]
    [InlineData("""{ "Damage": 1, "Shell": "shel" }""", """1  Shell names "shel", which doesn't exist. Did you mean "shell"?""")]
    [InlineData("""{ "Damage": 1, "Effect": "Bun" }""", """1  Effect isn't known here. Did you mean "Burn"?""")]
    [InlineData("""{ "Damage": 1, "Effect": { "Burn": { "Seconds": 90 } } }""", "1  Effect.Burn.Seconds is more than a minute.")]
    [InlineData("""{ "Damage": 1, "Effect": { "Burn": { "Seconds": -1 } } }""", "1  Effect.Burn can't be used: Nobody thought of that. Compare it with others of its kind.")]
    [InlineData("""{ "Damage": 1, "Calibre": 0 }""", "1  Calibre can't be used: Nobody thought of that. Compare it with others of its kind.")]
    [InlineData("""{ "Damage": 99 }""", "1  gun can't be used: Nobody thought of that. Compare it with others of its kind.")]
    [InlineData("""{ "Like": "gum" }""", """1  Like names "gum", which doesn't exist. Did you mean "gun"?""")]
    [InlineData("""{ "Like": "gun" }""", "1  Like has to name another Gun, which isn't like this one itself.")]
    [InlineData("{\n\"Damage\": 1,\n}", "3  Nothing follows the last comma before this bracket. *")]
    [InlineData("{\n\"Damage\": 1 1\n}", "2  The file isn't JSON from here on: *")]
    [InlineData("[]", "1  The file has to hold one object in braces.")]
    public void A_mistake_is_told_with_its_place_and_its_cure(string gun, string problem)
    {
        Write("guns/gun.json", gun);
        Write("entities/shell.json", "{}");

        var found = Assert.Single(Read().Problems).ToString();

        if (problem.EndsWith('*')) Assert.StartsWith("guns/gun.json:" + problem[..^1], found);
        else Assert.Equal("guns/gun.json:" + problem, found);
    }

    [Fact]
    public void What_others_are_like_is_checked_but_needs_no_more_than_they_share()
    {
        Write("guns/old.like.json", """{ "Clip": 3, "Silent": 1 }""");
        Write("guns/pistol.json", """{ "Like": "old", "Damage": 2 }""");
        Write("guns/rifle.json", """{ "Shell": "old", "Damage": 2 }""");

        var content = Read();

        Assert.Equal(["guns/old.like.json Silent", "guns/rifle.json Shell"], content.Problems.Select(problem => $"{problem.File} {problem.Field}"));
        Assert.Equal(3, content.Readable.Find<Gun>("pistol")!.Clip);
    }

    [Fact]
    public void What_is_wrong_in_a_pattern_is_told_there_once_for_all_who_are_like_it()
    {
        Write("guns/old.like.json", "{ \"Clip\": 3,\n \"Effect\": { \"Burn\": { \"Seconds\": 90 } } }");
        Write("guns/pistol.json", """{ "Like": "old", "Damage": 2 }""");
        Write("guns/rifle.json", """{ "Like": "old", "Damage": 2 }""");
        Write("guns/toy.json", """{ "Like": "old", "Damage": 2, "Effect": { "Burn": { "Seconds": 80 } } }""");

        Assert.Equal(
            ["guns/old.like.json:2  Effect.Burn.Seconds is more than a minute. So it is in pistol, rifle.",
                "guns/toy.json:1  Effect.Burn.Seconds is more than a minute."],
            Read().Problems.Select(problem => $"{problem}"));
    }

    [Fact]
    public void What_assets_take_from_another_one_is_told_there_alone()
    {
        Write("guns/a.json", """{ "Damage": 2, "Effect": { "Burn": { "Seconds": 90 } } }""");
        Write("guns/b.json", """{ "Like": "a", "Clip": 3 }""");
        Write("guns/c.json", """{ "Like": "b", "Effect": { "Burn": { "Seconds": 80 } } }""");
        Write("guns/d.json", """{ "Damage": "2", "Effect": { "Burn": { "Seconds": 90 } } }""");
        Write("guns/e.json", """{ "Like": "d", "Clip": 3 }""");

        Assert.Equal(["guns/a.json Effect.Burn.Seconds", "guns/c.json Effect.Burn.Seconds", "guns/d.json Damage"],
            Read().Problems.Select(problem => $"{problem.File} {problem.Field}"));
    }

    [Fact]
    public void A_copied_file_is_told_once()
    {
        Write("guns/all.table.json", """{ "a": { "Damage": 1 }, "b": { "Damage": 1 } }""");
        Write("guns/copy.table.json", """{ "a": { "Damage": 1 }, "b": { "Damage": 1 } }""");
        Assert.Contains("\"a\" and 1 more are also names of assets in guns/all.table.json", Assert.Single(Read().Problems).Text);
    }

    [Fact]
    public void Two_that_are_like_each_other_are_told()
    {
        Write("guns/a.json", """{ "Like": "b", "Damage": 2 }""");
        Write("guns/b.json", """{ "Like": "a", "Damage": 2 }""");
        Assert.Equal(["guns/a.json", "guns/b.json"], Read().Problems.Select(problem => problem.File));
    }

    [Fact]
    public void A_misspelt_word_of_a_machine_is_told_with_its_line()
    {
        Write("machines/m.json", """
            {
              "Initial": "A",
              "Any": ["always -> C"],
              "States": [{ "Name": "A", "States": [{ "Name": "B", "Tick": [
                "Note(Number=1)",
                "Notes(Number=2)"] }] }]
            }
            """);

        Assert.Equal(["3 Any[0]", "6 States[0].States[0].Tick[1]"], Read().Problems.Select(problem => $"{problem.Line} {problem.Field}"));
    }

    [Fact]
    public void An_agent_has_all_values_that_its_machine_reads()
    {
        Write("machines/m.json", """
            { "Initial": "A", "States": [{ "Name": "A", "Next": ["Ask(Number=1, Answer=$Yes) -> A", "Ask(Number=2, Answer=$No) -> A"] }] }
            """);
        Write("agents/calm.json", """{ "Values": { "Yes": "1" } }""");
        Write("agents/free.json", """{ "Values": {} }""");
        Write("entities/walker.json", """{ "Walker": { "Machine": { "Root": "m", "Config": "calm" } } }""");

        Assert.Equal(
            ["""agents/calm.json:1  Values has no "No", and m takes Answer of Ask from it. Add true or false.""",
                """agents/calm.json:1  Values.Yes doesn't fit m: Answer of Ask takes true or false, not "1"."""],
            Read().Problems.Select(problem => $"{problem}").Order());
    }

    [Fact]
    public void A_file_in_another_encoding_is_told_and_all_else_in_it_is_checked()
    {
        var path = Path.Combine(Directory.CreateDirectory(Path.Combine(_folder, "guns")).FullName, "gun.json");
        File.WriteAllBytes(path, [.. "{ \"Damage\": 0,\n \"Shell\": \"caf"u8, 0xE9, .. "\" }"u8]);

        Assert.Equal(["1 Damage", "2 ", "2 Shell"], Read().Problems.Select(problem => $"{problem.Line} {problem.Field}").Order());
    }

    [Fact]
    public void All_mistakes_of_all_files_are_told_at_once()
    {
        Write("fields/cut.json", "{ \"Colour\": {");
        Write("guns/a.json", "{ \"Kind\": \"Wide\",\n \"Clip\": true,\n \"Colour\": [{}, {}] }");
        Write("guns/b.json", """{ "Like": "a", "Silent": 1 }""");
        Write("guns/c.table.json", "{ \"b\": { \"Damage\": 1 },\n \"c\": { \"Clip\": 1 } }");
        Write("entities/d.json", """{ "Wel": {}, "Well": { "Depth": "1" }, "Field": { "Config": "c" } }""");

        Assert.Equal(
            ["a:1 Damage", "a:1 Kind", "a:2 Clip", "a:3 Colour", "b:1 Silent", "c:1 ", "c:1 ",
                "c:1 Colour", "c:2 Damage", "d:1 Field.Config", "d:1 Wel", "d:1 Well.Depth"],
            Read().Problems.Select(problem => $"{Path.GetFileName(problem.File)[0]}:{problem.Line} {problem.Field}").Order());
    }

    [Fact]
    public void Nobody_plays_with_half_of_the_data()
    {
        Write("guns/good.json", """{ "Damage": 1 }""");
        Write("guns/bad.json", """{ "Damag": 1 }""");

        var content = Read();

        Assert.NotNull(content.Readable.Find<Gun>("good"));
        Assert.Contains("guns/bad.json:1", Assert.Throws<InvalidDataException>(() => content.Assets).Message);
    }

    [Theory]
    [InlineData("guns/gun.table - Copy.json", "guns/gun.table - Copy.json  The file's name ends in \".table - Copy.json\". It has to be .json")]
    [InlineData("guns/gun.json.txt", null)]
    [InlineData("guns/gun.table.JSON", null)]
    public void A_file_with_a_wrong_ending_isn_t_passed_over_in_silence(string file, string? problem)
    {
        Write(file, "{}");
        var content = Read();
        if (problem == null) Assert.Equal([file], content.Misnamed);
        else Assert.StartsWith(problem, Assert.Single(content.Problems).ToString());
    }

    [Fact]
    public void An_asset_needs_a_name_of_its_own()
    {
        var assets = new AssetDatabase();
        Assert.Equal([true, false, false], ((string[])["field", "field", ""]).Select(name => assets.Add(new MapAsset { Name = name })));
        Assert.Single(assets.All);
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);

    private GameContent Read() => GameContent.Read(_folder, new SmallGame());

    private void Write(string file, string text)
    {
        var path = Path.Combine(_folder, file);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }

    public enum GunKind { Short, Long }

    [Flags]
    public enum Use { Aim = 1, Walk = 2, Sprint = 4 }

    [AssetFolder("guns")]
    public sealed class Gun : Asset
    {
        [Allowed(Above = "0")]
        public required Fixed Damage;
        public short Clip = 1;
        public int ShotsMin, ShotsMax;
        [Allowed(0, 100, IsRange = true)] public FixedVector2 Misses;
        public GunKind Kind;
        public Use Uses;
        public LayerMask Hits;
        public int Layer;
        public FixedVector3 Offset;
        public AssetGuid Shell;
        public Step[] Steps = [];
        public Effect? Effect;
        public bool Silent { get; init; }
        public bool IsLoaded { get; private set; }

        /// <summary>Throws as soon as it is read from a file.</summary>
        public int Calibre { get => 0; init => throw new ArithmeticException("Nobody thought of that."); }

        public override void Loaded(AssetDatabase assets) => IsLoaded = Damage < 99 ? true : throw new ArithmeticException("Nobody thought of that.");
    }

    public record struct Step
    {
        public int Count;
        public AssetGuid? Thing;
    }

    public abstract class Effect;

    public sealed class Burn : Effect, IChecked
    {
        public int Seconds;

        public void Check(CheckReport report)
        {
            if (Seconds < 0) throw new ArithmeticException("Nobody thought of that.");
            if (Seconds > 60) report.Problem(nameof(Seconds), "is more than a minute.");
        }
    }
}
