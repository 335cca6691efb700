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
              "damage": 11.1, "clip": 24, "kind": "Long", "uses": ["Aim", "Sprint"], "hits": ["AllyHits", "Walls"], "layer": "Props", "offset": [0, 1, 0.6],
              "shell": "shell", "steps": [[1, "shell"], [2]], "effect": { "Burn": { "seconds": 3 } }
            }
            """);
        Write("guns/small/others.table.json", """
            { "pistol": { "damage": 15, "silent": true }, "long_pistol": { "like": "pistol", "clip": 3 } }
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
            { "Field": { "crop": "Corn", "area": 2.5, "scarecrow": "self", "owners": ["Ada"], "latest": { "rows": 3, "depth": 4 } }, "Well": { "depth": 1 } }
            """);
        Write("entities/rich.json", """
            { "like": "plain", "Field": { "config": "corn", "latest": { "rows": 5 }, "seedings": [{ "rows": 8 }], "slope": [0, 90, 0], "name": "Home" } }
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
    [InlineData("""{ "damage": 1, "clipp": 3 }""", """1  clipp isn't a field of Gun. Did you mean "clip"?""")]
    [InlineData("""{ "clip": 3 }""", "1  damage is missing. Add it.")]
    [InlineData("{ \"damage\": 1,\n \"damage\": 2 }", "2  damage stands here twice. Remove one.")]
    [InlineData("""{ "damage": "1" }""", "1  damage has to be a number.")]
    [InlineData("""{ "damage": 1e3 }""", "1  damage is 1e3. Write it as a decimal number such as -12.5.")]
    [InlineData("""{ "damage": 0 }""", "1  damage is 0. It has to be above 0.")]
    [InlineData("""{ "damage": 1, "clip": 70000 }""", "1  clip is 70000, which doesn't fit Int16.")]
    [InlineData("""{ "damage": 1, "clip": 1.5 }""", "1  clip has to be a whole number.")]
    [InlineData("""{ "damage": 1, "clip": null }""", "1  clip can't be null. Leave it out.")]
    [InlineData("""{ "damage": 1, "kind": "short" }""", """1  kind is "short", which isn't known. Did you mean "Short"?""")]
    [InlineData("""{ "damage": 1, "kind": 1 }""", "1  kind has to be a name in quotes. It can be Short, Long.")]
    [InlineData("""{ "damage": 1, "offset": [1, 2] }""", "1  offset has 2 values. It has to be [x, y, z].")]
    [InlineData("""{ "damage": 1, "misses": [0, 101] }""", "1  misses holds 101. It has to be 100 or less.")]
    [InlineData("""{ "damage": 1, "misses": [5, 2] }""", "1  misses goes from 5 to 2. Write the smaller number first.")]
    [InlineData("""{ "damage": 1, "shotsMin": 3, "shotsMax": 2 }""", "1  shotsMin is 3, and shotsMax only 2. Write the smaller number here.")]
    [InlineData("""{ "damage": 1, "steps": [[1], [true]] }""", "1  steps[1].count has to be a whole number.")]
    [InlineData("""{ "damage": 1, "shell": "shel" }""", """1  shell names "shel", which doesn't exist. Did you mean "shell"?""")]
    [InlineData("""{ "damage": 1, "effect": "Bun" }""", """1  effect isn't known here. Did you mean "Burn"?""")]
    [InlineData("""{ "damage": 1, "effect": { "Burn": { "seconds": 90 } } }""", "1  effect.Burn.seconds is more than a minute.")]
    [InlineData("""{ "damage": 1, "effect": { "Burn": { "seconds": -1 } } }""", "1  effect.Burn can't be used: Nobody thought of that. Compare it with others of its kind.")]
    [InlineData("""{ "damage": 1, "calibre": 0 }""", "1  calibre can't be used: Nobody thought of that. Compare it with others of its kind.")]
    [InlineData("""{ "damage": 99 }""", "1  gun can't be used: Nobody thought of that. Compare it with others of its kind.")]
    [InlineData("""{ "like": "gum" }""", """1  like names "gum", which doesn't exist. Did you mean "gun"?""")]
    [InlineData("""{ "like": "gun" }""", "1  like has to name another Gun, which isn't like this one itself.")]
    [InlineData("{\n\"damage\": 1,\n}", "3  Nothing follows the last comma before this bracket. *")]
    [InlineData("{\n\"damage\": 1 1\n}", "2  The file isn't JSON from here on: *")]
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
        Write("guns/old.like.json", """{ "clip": 3, "silent": 1 }""");
        Write("guns/pistol.json", """{ "like": "old", "damage": 2 }""");
        Write("guns/rifle.json", """{ "shell": "old", "damage": 2 }""");

        var content = Read();

        Assert.Equal(["guns/old.like.json silent", "guns/rifle.json shell"], content.Problems.Select(problem => $"{problem.File} {problem.Field}"));
        Assert.Equal(3, content.Readable.Find<Gun>("pistol")!.Clip);
    }

    [Fact]
    public void What_is_wrong_in_a_pattern_is_told_there_once_for_all_who_are_like_it()
    {
        Write("guns/old.like.json", "{ \"clip\": 3,\n \"effect\": { \"Burn\": { \"seconds\": 90 } } }");
        Write("guns/pistol.json", """{ "like": "old", "damage": 2 }""");
        Write("guns/rifle.json", """{ "like": "old", "damage": 2 }""");
        Write("guns/toy.json", """{ "like": "old", "damage": 2, "effect": { "Burn": { "seconds": 80 } } }""");

        Assert.Equal(
            ["guns/old.like.json:2  effect.Burn.seconds is more than a minute. So it is in pistol, rifle.",
                "guns/toy.json:1  effect.Burn.seconds is more than a minute."],
            Read().Problems.Select(problem => $"{problem}"));
    }

    [Fact]
    public void What_assets_take_from_another_one_is_told_there_alone()
    {
        Write("guns/a.json", """{ "damage": 2, "effect": { "Burn": { "seconds": 90 } } }""");
        Write("guns/b.json", """{ "like": "a", "clip": 3 }""");
        Write("guns/c.json", """{ "like": "b", "effect": { "Burn": { "seconds": 80 } } }""");
        Assert.Equal(["guns/a.json effect.Burn.seconds", "guns/c.json effect.Burn.seconds"], Read().Problems.Select(problem => $"{problem.File} {problem.Field}"));

        // What can't be read comes first: checks of other assets could blame those for it.
        Write("guns/d.json", """{ "damage": "2", "effect": { "Burn": { "seconds": 90 } } }""");
        Write("guns/e.json", """{ "like": "d", "clip": 3 }""");
        Assert.Equal(["guns/d.json damage"], Read().Problems.Select(problem => $"{problem.File} {problem.Field}"));
    }

    [Fact]
    public void A_copied_file_is_told_once()
    {
        Write("guns/all.table.json", """{ "a": { "damage": 1 }, "b": { "damage": 1 } }""");
        Write("guns/copy.table.json", """{ "a": { "damage": 1 }, "b": { "damage": 1 } }""");
        Assert.Contains("\"a\" and 1 more are also names of assets in guns/all.table.json", Assert.Single(Read().Problems).Text);
    }

    [Fact]
    public void Two_that_are_like_each_other_are_told()
    {
        Write("guns/a.json", """{ "like": "b", "damage": 2 }""");
        Write("guns/b.json", """{ "like": "a", "damage": 2 }""");
        Assert.Equal(["guns/a.json", "guns/b.json"], Read().Problems.Select(problem => problem.File));
    }

    [Fact]
    public void A_misspelt_word_of_a_machine_is_told_with_its_line()
    {
        Write("machines/m.json", """
            {
              "initial": "A",
              "any": ["always -> C"],
              "states": [{ "name": "A", "states": [{ "name": "B", "tick": [
                "Note(Number=1)",
                "Notes(Number=2)"] }] }]
            }
            """);

        Assert.Equal(["3 any[0]", "6 states[0].states[0].tick[1]"], Read().Problems.Select(problem => $"{problem.Line} {problem.Field}"));
    }

    [Fact]
    public void An_agent_has_all_values_that_its_machine_reads()
    {
        Write("machines/m.json", """
            { "initial": "A", "states": [{ "name": "A", "next": ["Ask(Number=1, Answer=$Yes) -> A", "Ask(Number=2, Answer=$No) -> A"] }] }
            """);
        Write("agents/calm.json", """{ "values": { "Yes": "1" } }""");
        Write("agents/free.json", """{ "values": {} }""");
        Write("entities/walker.json", """{ "Walker": { "machine": { "root": "m", "config": "calm" } } }""");

        Assert.Equal(
            ["""agents/calm.json:1  values has no "No", and m takes Answer of Ask from it. Add true or false.""",
                """agents/calm.json:1  values.Yes doesn't fit m: Answer of Ask takes true or false, not "1"."""],
            Read().Problems.Select(problem => $"{problem}").Order());
    }

    [Fact]
    public void A_file_in_another_encoding_is_told_and_all_else_in_it_is_checked()
    {
        var path = Path.Combine(Directory.CreateDirectory(Path.Combine(_folder, "guns")).FullName, "gun.json");
        File.WriteAllBytes(path, [.. "{ \"damage\": 0,\n \"shell\": \"caf"u8, 0xE9, .. "\" }"u8]);

        Assert.Equal(["1 damage", "2 ", "2 shell"], Read().Problems.Select(problem => $"{problem.Line} {problem.Field}").Order());
    }

    [Fact]
    public void All_mistakes_of_all_files_are_told_at_once()
    {
        Write("fields/cut.json", "{ \"colour\": {");
        Write("guns/a.json", "{ \"kind\": \"Wide\",\n \"clip\": true,\n \"colour\": [{}, {}] }");
        Write("guns/b.json", """{ "like": "a", "silent": 1 }""");
        Write("guns/c.table.json", "{ \"b\": { \"damage\": 1 },\n \"c\": { \"clip\": 1 } }");
        Write("entities/d.json", """{ "Wel": {}, "Well": { "depth": "1" }, "Field": { "config": "c" } }""");

        Assert.Equal(
            ["a:1 damage", "a:1 kind", "a:2 clip", "a:3 colour", "b:1 silent", "c:1 ", "c:1 ",
                "c:1 colour", "c:2 damage", "d:1 Field.config", "d:1 Wel", "d:1 Well.depth"],
            Read().Problems.Select(problem => $"{Path.GetFileName(problem.File)[0]}:{problem.Line} {problem.Field}").Order());
    }

    [Fact]
    public void Nobody_plays_with_half_of_the_data()
    {
        Write("guns/good.json", """{ "damage": 1 }""");
        Write("guns/bad.json", """{ "damag": 1 }""");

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

    /// <summary>A player has copied a new version over an older one, which had a file more. With other rules than the server's, he couldn't play.</summary>
    [Fact]
    public void A_file_that_only_an_older_version_had_changes_nothing()
    {
        Write("entities/shell.json", "{}");
        var rules = Read().Assets.Hash;
        Write("entities/well.json", "{}");
        Write("files.list", @"entities\shell.json");
        Assert.Equal(rules, Read().Assets.Hash);
    }

    /// <summary>A designer on Windows has made a file, and friends got it by Git, which has changed its line ends. They must be able to play together.</summary>
    [Fact]
    public void Line_ends_make_no_other_rules()
    {
        Write("entities/shell.json", "{\r\n}\r\n");
        var rules = Read().Assets.Hash;
        Write("entities/shell.json", "{\n}\n");
        Assert.Equal(rules, Read().Assets.Hash);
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
