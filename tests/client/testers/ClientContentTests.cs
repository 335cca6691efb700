using System.Text.RegularExpressions;

namespace Draskel.Client.Tests;

public sealed class ClientContentTests : ClientTest
{
    /// <summary>Replaces the designers' start.json, in which the first raid may be one that is being tried out.</summary>
    private const string Start = """
        {
          "avoidFTUE": false, "outfit": "outfit_1", "starterItems": ["pistol_basic", "runner"],
          "raids": ["mode_desert", "mode_apo", "mode_rome"]
        }
        """;

    private readonly string _usual = Content.Folder, _folder = Directory.CreateTempSubdirectory("draskel-content-").FullName;

    [Fact]
    public void Everything_has_a_view_a_look_and_its_sounds() => Assert.Empty(new ClientContent(RuleContext.ReadContent()).Check());

    [Theory]
    [InlineData("itemViews", "\"pistol\": {", "\"pistl\": {", "pistl isn't known", "\"pistol\" has no row")]
    [InlineData("itemViews", "pistol.shot", "pistol.shto", "pistol.weapon.actionAudioClips[0] There is no sound")]
    [InlineData("itemViews", "\"view\": \"OutfitView\"", "\"view\": \"CoinView\"", ".view is \"CoinView\"")]
    [InlineData("itemViews", "\"name\": \"Pistol\"", "\"nam\": \"Pistol\"", "pistol.nam isn't known here. Did you mean \"name\"?")]
    [InlineData("enemyLooks", "\"figure\": \"sniper\"", "\"figure\": \"snipper\"", "enemy_sniper.figure names \"snipper\"")]
    [InlineData("enemyLooks", "\"size\": 0.95", "\"size\": 95", "enemy_zombie.size is 95. It has to be above 0 and at most 5")]
    [InlineData("enemyLooks", "\"like\": \"enemy_brute\"", "\"like\": \"enemy_brut\"", "Did you mean \"enemy_brute\"?")]
    [InlineData("enemyLooks", "\"like\": \"enemy_brute\"", "\"like\": \"boss_brute\"", "boss_brute has to be like another row, which isn't like this one itself")]
    [InlineData("perks", "\"name\": \"", "\"name\": \"龍", "The font has no \"龍\"")]
    [InlineData("ratings", "\"requiredElo\": 0", "\"requiredElo\": 10", "has to be 0 for the first rank")]
    [InlineData("GameSettings", "\"quality\": \"Legendary\"", "\"quality\": \"Epic\"", "has no row for Legendary")]
    [InlineData("perks", "\"perk_dog\"", "\"perk_cat\"", "perk_cat isn't known", "\"perk_dog\" has no row")]
    [InlineData("start", "mode_apo", "mode_appo", "raids names \"mode_appo\", which doesn't exist. Did you mean \"mode_apo\"?")]
    [InlineData("start", "mode_apo", "mode_arena", "names \"mode_arena\", which is Deathmatch")]
    [InlineData("itemViews", "\"name\": \"Pistol\"", "\"name\": \"Rifle\"", "is \"Rifle\", as ")]
    [InlineData("itemViews", "\"name\": \"Ring\"", "\"model\": \"rng\", \"name\": \"Ring\"", "isn't in art/. Draw it there, or name another one, such as \"watch\"")]
    [InlineData("enemyLooks", "\"name\": \"Stray\"", "\"name\": \"Runner\"", "is \"Runner\", as enemy_zombie's")]
    [InlineData("enemyLooks", "\"weapon\": \"e_pistol\"", "\"weapon\": \"e_claw\"", "enemy_pistol.weapon is \"e_claw\", and in content/entities he fights with e_pistol")]
    [InlineData("start", "\"mode_desert\", \"mode_apo\"", "\"mode_apo\", \"mode_desert\"", "raids has to begin with mode_desert, mode_apo")]
    [InlineData("start", "\"avoidFTUE\": false", "\"avoidFTUE\": true", "newcomers would be taught nothing")]
    [InlineData("enemyLooks", "\"boss_brute\": { \"like\"", "\"boss_brute\": { \"Like\"", "boss_brute.Like isn't known here. Did you mean \"like\"?")]
    [InlineData("start", "\"raids\"", "\"Raids\"", "Raids isn't known here. Did you mean \"raids\"?")]
    [InlineData("enemyLooks", "\"size\": 0.95", "\"size\": \"0.95\"", "enemy_zombie.size has to be a number.")]
    [InlineData("GameSettings", "\"quality\": \"Legendary\"", "\"quality\": \"Legendry\"", "quality has to be one of Common, Uncommon, Rare, Epic, Legendary, in quotes.")]
    [InlineData("start", "\"runner\"", "\"e_pistol\"", "names \"e_pistol\", which is for enemies")]
    [InlineData("start", "\"pistol_basic\", ", "", "has no weapon, and nobody sets out without one")]
    public void A_mistake_is_told_with_its_place_and_its_cure(string file, string right, string wrong, params string[] told)
    {
        foreach (var source in Directory.EnumerateFiles(Path.Combine(_usual, "client"), "*.json", SearchOption.AllDirectories))
        {
            var name = Path.GetFileNameWithoutExtension(source);
            var text = name == "start" ? Start : File.ReadAllText(source);
            if (name == file) text = new Regex(Regex.Escape(right)).Replace(text, wrong, 1);
            var copy = Path.Combine(_folder, Path.GetRelativePath(_usual, source));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.WriteAllText(copy, text);
        }
        Content.Folder = _folder;

        var problems = new ClientContent(RuleContext.ReadContent()).Check().Select(problem => $"{problem}").ToArray();

        Assert.Equal(told.Length, problems.Length);
        Assert.All(told, text => Assert.Contains(problems, problem => problem.Contains($"{file}.json") && problem.Contains(text)));
    }

    [Theory]
    [InlineData("missions/battle_pass.table.json", "Get a friend request accepted")]
    [InlineData("missions/normal.table.json", "Open 10 crates")]    // a popup shows the progress
    [InlineData("missions/story.table.json", "Open the Supply Drop")]
    [InlineData("modifiers/friendly/mod_friendly.json", "hurt each other")]
    [InlineData("missions/story.table.json", "Patrol ahead")]
    [InlineData("story/first_steps.json", "The rest can wait")]
    [InlineData("modes/mode_rome.json", "Rome")]
    [InlineData("client/itemViews.json", "Throwing Knife")]
    public void Words_that_find_no_room_are_told(string file, string words)
    {
        foreach (var source in Directory.EnumerateFiles(_usual, "*.json", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(_folder, Path.GetRelativePath(_usual, source));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(source, copy);
        }
        var path = Path.Combine(_folder, file);
        File.WriteAllText(path, File.ReadAllText(path).Replace(words, string.Join(", and ", Enumerable.Repeat(words, 6))));
        Content.Folder = _folder;

        var content = GameContent.Read(_folder, new DraskelGame(), typeof(PlayData).Assembly, typeof(RuleContext).Assembly);
        var problem = Assert.Single(new ClientContent(content).Check());
        Assert.Equal((file, true), (problem.File, problem.Text.Contains("is too long for its row")));
    }

    public override void Dispose()
    {
        Content.Folder = _usual;
        Directory.Delete(_folder, true);
        base.Dispose();
    }
}
