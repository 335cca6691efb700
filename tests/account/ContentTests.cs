using System.Reflection;
using System.Text.Json.Nodes;

namespace Draskel.Accounts.Tests;

public sealed class ContentTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("draskel-content-").FullName;

    [Fact]
    public void Everything_that_players_own_and_achieve_is_described_without_a_mistake()
    {
        var content = RuleContext.ReadContent();
        Assert.Empty(content.Problems);
        Assert.Empty(ContentRules.Check(content));
    }

    /// <summary>Designers look for a number in the data, and don't know the class that has its default. So the data has to name each number that the whole game
    /// shares.</summary>
    [Fact]
    public void Numbers_that_the_whole_game_shares_stand_in_its_content()
    {
        var missing =
            from type in new[] { typeof(DraskelGame), typeof(PlayData), typeof(RuleContext) }.SelectMany(type => type.Assembly.GetTypes())
            let name = type.GetCustomAttribute<AssetFolderAttribute>()?.Folder
            where name != null && !name.Contains('/')
            let folder = Path.Combine(GameContent.Folder, name)
            where Directory.Exists(folder)
            let files = Directory.GetFiles(folder, "*.json", SearchOption.AllDirectories)
            from file in files
            where file.EndsWith(".like.json", StringComparison.Ordinal) || (files.Length == 1 && !file.EndsWith(".table.json", StringComparison.Ordinal))
            let written = JsonNode.Parse(File.ReadAllText(file))!.AsObject()
            from field in type.GetProperties()
            where field.IsDefined(typeof(AllowedAttribute)) && !written.ContainsKey(field.Name)
            select $"{Path.GetFileName(file)}: {field.Name}";
        Assert.Empty(missing);
    }

    [Theory]
    [InlineData("modes/mode_apo.json", "\"id\": \"apo\"", "\"id\": \"desert\"", "is \"desert\", as in mode_desert")]
    [InlineData("enemy-tables/enemy-tables.table.json", "[\"enemy_pistol\", 20]", "[\"barrel\", 20]", "names \"barrel\", which is no enemy")]
    [InlineData("loot-tables/loot-tables.table.json", "[\"Uncommon\", 22]", "[\"Common\", 22]", "names something twice")]
    [InlineData("balancing/balancing.json", "\"rarity\": \"Common\", \"PriceShop\"", "\"rarity\": \"Rare\", \"PriceShop\"", "has no row for Common")]
    [InlineData("currencies/currencies.table.json", "\"resourceType\": \"Scraps\"", "\"resourceType\": \"Gold\"", "resourceType is Scraps")]
    [InlineData("skill-tracks/skills_player.json", "\"Value\": -15", "\"Value\": 15", "below 0, as it shortens a time")]
    [InlineData("skill-tracks/skills_player.json", "\"SkillTreeUpgrade_Health\"", "\"SkillTreeUpgrade_CrawlSpeed\"", "which no rule reads")]
    [InlineData("modes/mode_raid.like.json", "\"totalTeams\": 4", "\"totalTeams\": 9", "has 8 spawns for 9 teams. Add 1 there")]
    [InlineData("missions/normal.table.json", "\"Description\": \"Open 10 crates\", ", "", "has no Description")]
    [InlineData("missions/story.table.json", "\"Description\": \"Open your loadout\", ", "", "is missing. Say what to do")]
    [InlineData("weapons/cones/cones.table.json", "\"CriticalHitChances\": 8", "\"CriticalHitChances\": 0.08", "is 0.08. It is in percent")]
    [InlineData("machines/machine_brute.json", "chancePercentage=65", "chancePercentage=650", "is 650. It has to be 100 or less")]
    [InlineData("machines/machine_brute.json", "\"UpdateAttackTimer(SlamTimes)\",", "", "SlamAttack needs UpdateAttackTimer beside it")]
    [InlineData("machines/machine_brute.json", "-> Charge\"", "-> Chase\"", "is never begun. Write a way that ends in \"-> Charge\"")]
    [InlineData("machines/machine_brute.json", "AnticipationDuration=1.66", "AnticipationDuration=1660", "is 1660. It has to be 30 or less")]
    [InlineData("machines/machine_brute.json", "\"IsTargetUnderRange(Range=11) -> Charge\"",
        "\"always -> Chase\", \"IsTargetUnderRange(Range=11) -> Charge\"", "nothing after \"always\" is ever tried")]
    [InlineData("machines/machine_enemy.json", "(3,7)", "(7,3)", "is (7,3). Write the smaller number first")]
    [InlineData("machines/machine_juggernaut.json", "Min=0, Max=10", "Min=10, Max=0", "Min of PickRandomAttackIndex is 10, and Max only 0")]
    [InlineData("machines/machine_brute.json", "IsTargetUnderRange(Range=3.4)", "IsTargetUnderRange", "IsTargetUnderRange needs Range")]
    [InlineData("agents/bots.table.json", "\"StartingWeaponRarityBounds\": \"(1,2)\"", "\"StartingWepaonRarityBounds\": \"(1,2)\"", "which needs \"StartingWeaponRarityBounds\"")]
    [InlineData("weapons/guns/players.table.json", "[\"PlayerHits\", \"Walls\"]", "[\"Walls\"]", "would hit nobody")]
    [InlineData("entities/characters.table.json", "\"player\": {", "\"player\": { \"Health\": { \"MaxValue\": 20 },", "kills a healthy player with one hit")]
    [InlineData("levels/levels.json", "{ \"level\": 5, \"xp\": 1000 },", "", "has level 6 where level 5 has to stand")]
    [InlineData("passives/bonuses/bonuses.table.json", "\"BonusMoveSpeedPercentage\": 8", "\"BonusMoveSpeedPercentage\": 0.08", "is 0.08. It is in percent")]
    [InlineData("perks/dogs/perk_dog.json", "\"Tier2\"", "\"Tier1\"", "which no other perk has")]
    [InlineData("skill-trees/skills_shop.json", "\"Name\": \"Seeker\"", "\"Name\": \"\"", "is empty. Write something.")]
    [InlineData("maps/lobby.map.json", "\"HQ_Shop\"", "\"HQ_Shp\"", "no map has a point HQ_Shop")]
    [InlineData("modes/mode_apo.json", "[\"apo\"]", "[\"arena\"]", "which has no loot")]
    [InlineData("modes/mode_raid.like.json", "\"presenceTimeMin\": 240", "\"presenceTimeMin\": 900", "who come after 900 seconds, and the raid ends after 600")]
    [InlineData("battle-passes/battle-passes.table.json", "[2099, 1, 1]", "[2099, 2, 30]", "is a day that its month hasn't got")]
    [InlineData("battle-passes/battle-passes.table.json", "[2099, 1, 1]", "[2099, 13, 1]", "is 13. It has to be 12 or less")]
    [InlineData("missions/battle_pass.table.json", "\"Description\": \"Defeat 20 enemies\", ", "", "has no Description")]
    [InlineData("missions/normal.table.json", "GiveResourceGold 30", "GiveResourceGold -30", "amount has to be a whole number from 0 on")]
    [InlineData("client/start.json", ", \"mode_rome\"", "", "is named nowhere, so it never comes up. Name it in client/start.json")]
    [InlineData("mission-lists/lists.table.json", ", \"daily_items\"", "", "Name it in mission-lists/lists.table.json")]
    [InlineData("entities/enemies.table.json", "\"enemy_zombie\":", "\"enemy_whom_nobody_names\": { \"Like\": \"enemy_zombie\" }, \"enemy_zombie\":", "Name it in enemy-tables/")]
    [InlineData("missions/story.table.json", "targets\", \"TargetProgress\": 2", "targets\", \"TargetProgress\": 3", "is 3, and intro has only 2")]
    [InlineData("missions/story.table.json", "\"TargetProgress\": 5", "\"TargetProgress\": 7", "is 7, and intro has only 6")]
    [InlineData("missions/story.table.json", ", \"Gates.Open yard\"", "", "never opens the gate \"yard\"")]
    [InlineData("maps/intro.map.json", "\"size\":[24,2,3]", "\"size\":[16,2,3]", "players can walk past it")]
    [InlineData("missions/normal.table.json", "\"TargetProgress\": 25", "\"TargetProgress\": 52", "is 52, and players read \"Defeat 25 enemies\"")]
    [InlineData("balancing/balancing.json", "\"PriceShop\": 150, ", "", "is missing. Add it.")]
    [InlineData("balancing/balancing.json", "\"MaxPriceForRewarded\": 550", "\"MaxPriceForRewarded\": 300", "Newcomers have no gems")]
    [InlineData("gameplay/gameplay.json", "\"HighestItemLevel\": 5", "\"HighestItemLevel\": 3", "sells 5 levels for Common, and raids count 3")]
    [InlineData("weapons/guns/players.table.json", "\"SizeX\": 4", "\"SizeX\": 5", "it could never lie there")]
    [InlineData("entities/enemies.table.json", "{ \"WeaponInventoryItem\": { \"Config\": \"e_pistol\", \"StackSize\": 1 } }",
        "{}", "which shoots or strikes, and nothing to do it with")]
    [InlineData("modes/mode_desert_ftue.json", "[[\"barrel\", 35], [\"mine\", 15], [\"station\", 20], [\"map_turret\", 10], [\"cash_machine\", 20]]",
        "[]", "neither devices nor pots of gold")]
    [InlineData("modes/mode_raid.like.json", "\"spawnRangeMax\": 21", "\"spawnRangeMax\": 0", "is 0, and the least is 14")]
    [InlineData("loot-tables/loot-tables.table.json", "[\"PASSIVE\", 10]", "[\"HEALTH\", 10]", "names HEALTH, of which nothing can be found")]
    [InlineData("modes/mode_apo.json", "\"Title\": \"Fallen city\"", "\"Title\": \"Desert\"", "players couldn't tell them apart")]
    [InlineData("items/trinkets/trinkets.table.json", "\"ring\": {", "\"ring\": { \"ItemType\": \"Armor\",", "ItemType isn't for writing")]
    [InlineData("items/trinkets/trinkets.table.json", "\"ring\": {", "\"ring\": { \"ResourceType\": \"Metal\",", "is Metal, which nobody pays with")]
    [InlineData("item-lists/items.json", "\"GoldConfig\"", "\"OnlyIn\": { \"crwn\": [\"desert\"] }, \"GoldConfig\"", "is no item. Did you mean \"crown\"?")]
    [InlineData("item-lists/items.json", "\"GoldConfig\"", "\"OnlyIn\": { \"crown\": [\"mode_desert\"] }, \"GoldConfig\"", "names \"mode_desert\", which is no raid's id")]
    [InlineData("weapons/cones/cones.table.json", "\"WeaponType\": \"Melee\", ", "\"WeaponType\": \"Melee\", \"IsDroppable\": false, ", "nothing names it: nobody ever gets it")]
    [InlineData("entities/enemies.table.json", "\"Config\": \"e_pistol\"", "\"Config\": \"e_claw\"", "e_claw reaches only 1.4: nobody comes so near")]
    [InlineData("entities/enemies.table.json", "\"machine_brawler\", \"Config\": \"enemy_fodder_ai\"",
        "\"machine_swarm\", \"Config\": \"enemy_fodder_ai\"", "which never uses e_claw")]
    [InlineData("modes/mode_apo.json", "[\"apo\"]", "[\"desert\"]", "is played in no raid")]
    [InlineData("battle-passes/battle-passes.table.json", "\"Item\": \"smg\"", "\"Item\": \"e_pistol\"", "which is for enemies")]
    [InlineData("gameplay/gameplay.json", "\"pistol_basic\", \"pistol\"", "\"e_pistol\", \"pistol\"", "which is for enemies")]
    [InlineData("bounties/bounties.table.json", "\"enemy_brute_config\": { \"cost\": 10",
        "\"enemy_brute_config\": { \"cost\": 1000", "is 1000, and no raid's enemyBudget is above")]
    [InlineData("buildings/HQ_Shop.json", "\"levelNeeded\": 2", "\"levelNeeded\": 200", "is 200, and levels/ lists 20")]
    [InlineData("missions/normal.table.json", "\"TrackUI\": false, \"OnEventMissionCompleted\": [\"Tutorial.GiveResourceGold 60\"]", "\"TrackUI\": false", "pays nothing")]
    [InlineData("entities/projectiles.table.json", "\"TravelSpeed\": 52", "\"TravelSpeed\": 0", "it would stand still")]
    [InlineData("quick-actions/throwables/throwables.table.json", "\"ProjectilePrefab\": \"grenade_shell\",", "", "nothing would be thrown")]
    [InlineData("passives/dasher-boots/dasher_boots.json", "ON_KILL", "ON_DAMAGED", "has ON_DAMAGED, of which it never hears")]
    [InlineData("shop/shop.json", "[\"Items\", [\"QuickActionItem\"], 6]", "[\"Items\", [\"Heal\"], 6]", "of which nothing can be sold")]
    [InlineData("products/products.table.json", "[\"HardCurrency\", 10]", "[\"Gold\", 10]", "is in Gold, which it brings")]
    [InlineData("perks/dogs/perk_dog.json", "\"DogPrefab\": \"dog\"", "\"DogPrefab\": \"barrel\"", "has to name a prototype with a Dog")]
    [InlineData("battle-passes/battle-passes.table.json", "\"Title\": \"Spring season\", \"StartDate\": [2026, 4, 1]",
        "\"Title\": \"Spring season\", \"StartDate\": [2026, 4, 6]", "EndDate leaves 5 days without a season, until season_2026_2 begins")]
    [InlineData("items/trinkets/trinkets.table.json", "\"ResourceAmount\": 40", "\"ResourceAmount\": 60", "would pay whoever buys it")]
    [InlineData("products/products.table.json", "\"resource\": \"Gold\", \"amount\": 200, \"priceType\": \"Resource\", \"price\": [\"HardCurrency\", 10]",
        "\"resource\": \"Gold\", \"amount\": 200, \"priceType\": \"Resource\", \"price\": [\"Scraps\", 10]", "a way to earn without end")]
    [InlineData("balancing/balancing.json", "\"Common\", \"PriceShop\": 120, \"ScrapValue\": 3",
        "\"Common\", \"PriceShop\": 120, \"ScrapValue\": 30", "would pay whoever buys and scraps it")]
    [InlineData("products/products.table.json", "\"priceType\": \"Resource\", \"price\": [\"HardCurrency\", 10]", "\"priceType\": \"Free\"", "players could take it without end")]
    [InlineData("entities/characters.table.json", "\"MaxCharges\": 2, \"DelayBeforeDeath\"", "\"RecoveryRadius\": 2, \"DelayBeforeDeath\"", "would change nothing")]
    [InlineData("executions/execution.json", "\"Title\"", "\"VictimPlaybackSpeed\": 2, \"Title\"", "would change nothing")]
    public void What_files_don_t_agree_on_is_told(string file, string right, string wrong, string told)
    {
        CopyAll();
        Change(file, right, wrong);
        Assert.Contains(Problems(), problem => $"{problem}".Contains(told));
    }

    /// <summary>A mistake is reported once, at the place where it stands. Other assets may copy it by <c>Like</c>, or use it by a word of
    /// <c>Words</c>.</summary>
    [Theory]
    [InlineData("battle-passes/battle-passes.table.json", "\"XPNeeded\": 250", "\"XPNeeded\": 50", "ListStep[2].XPNeeded")]
    [InlineData("battle-passes/battle-passes.table.json", "\"FreeReward\": { \"Item\": \"bandage\" }", "\"FreeReward\": {}", "ListStep[1].FreeReward.Item")]
    [InlineData("battle-passes/battle-passes.table.json", "\"XPNeeded\": 450", "\"XPNeeded\": \"450\"", "ListStep[3].XPNeeded")]
    [InlineData("entities/enemies.table.json", "\"machine_brute\"", "\"machine_brut\"", "HFSMAgent.State.Root")]
    [InlineData("machines/machine_body.json", "RotateTowardMove", "RotateTowardsMove", "Words.Face")]
    [InlineData("entities/containers.table.json", "\"InitWidth\": 4, \"InitHeight\": 4", "\"InitWidth\": 1, \"InitHeight\": 1", "Inventory.InitWidth")]
    [InlineData("mission-lists/lists.table.json", "\"daily_kills\"", "\"daily_kills\", \"normal_kills\"", "Missions[1]")]
    public void One_mistake_is_told_once(string file, string right, string wrong, string field)
    {
        CopyAll();
        Change(file, right, wrong);
        var problem = Assert.Single(Problems());
        Assert.Equal((file, field), (problem.File, problem.Field));
    }

    /// <summary>A file that can't be read causes dozens of other problems, which are gone once it is mended.</summary>
    [Theory]
    [InlineData("weapons/guns/players.table.json", "\"SizeX\": 4", "\"SizeX\": 4,,", "The file isn't JSON from here on")]
    [InlineData("weapons/guns/players.table.json.txt", "", "", "Its name has to end in .json")]
    [InlineData("weapons/guns/players.json", "", "", "Call it players.table.json.")]
    public void A_file_that_can_t_be_read_is_told_alone(string name, string right, string wrong, string told)
    {
        CopyAll();
        const string usual = "weapons/guns/players.table.json";
        if (right != "") Change(usual, right, wrong);
        File.Move(Path.Combine(_folder, usual), Path.Combine(_folder, name));
        var problem = Assert.Single(ContentProblemReport.Sift(Problems()));
        Assert.Equal((name, true), (problem.File, problem.Text.Contains(told)));
    }

    [Theory]
    [InlineData("mission", "Did you mean \"missions\"?")]
    [InlineData("trinkets", " items/trinkets")]
    public void A_file_in_an_unknown_folder_is_told(string folder, string meant)
    {
        CopyAll();
        Directory.CreateDirectory(Path.Combine(_folder, folder));
        File.WriteAllText(Path.Combine(_folder, folder, "more.table.json"), "{}");
        var problem = Assert.Single(Problems());
        Assert.Equal(($"{folder}/more.table.json", true), (problem.File, problem.Text.Contains(meant)));
    }

    /// <summary>What designers copy from the guide has to work.</summary>
    [Fact]
    public void The_guides_examples_hold_no_mistake()
    {
        CopyAll();
        var guide = File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "adding.md"));

        // The game's own data may already have rows that were copied from the guide.
        foreach (var name in new[] { "court", "Court", "enemy_ghost", "vase", "normal_dashes" }) guide = guide.Replace(name, $"{name}_2");
        File.WriteAllText(Path.Combine(_folder, "maps/court_2.map.json"), Example("court_2.map.json", "```json", "```"));
        File.WriteAllText(Path.Combine(_folder, "modes/mode_court_2.json"), Example("mode_court_2.json", ": `", "`"));
        Change("client/start.json", "\"mode_apo\"", "\"mode_apo\", \"mode_court_2\"");
        AddRow("entities/enemies.table.json", Example("entities/enemies.table.json", ": `", "`"));
        Change("enemy-tables/enemy-tables.table.json", "[\"enemy_pistol\", 20]", "[\"enemy_pistol\", 20], [\"enemy_ghost_2\", 20]");
        AddRow("items/trinkets/trinkets.table.json", Example("trinkets.table.json", ": `", "`"));
        AddRow("missions/normal.table.json", Example("missions/normal.table.json", ": `", "`"));
        Change("mission-lists/lists.table.json", "\"normal_out\"", "\"normal_out\", \"normal_dashes_2\"");
        AssertNoProblems();

        File.WriteAllText(Path.Combine(_folder, "maps/court_2.map.json"), Example("The same map with boxes", "```json", "```"));
        Change("modes/mode_court_2.json", "\"numberOfContainers\": 0", "\"numberOfContainers\": 2");
        AssertNoProblems();

        void AssertNoProblems()
        {
            var problems = Problems();
            Assert.True(problems.Count == 0, $"docs/adding.md shows examples that the designers' data has outgrown. Write others there: {string.Join("\n", problems)}");
        }

        string Example(string before, string begin, string end)
        {
            var from = guide.IndexOf(begin, guide.IndexOf(before, StringComparison.Ordinal), StringComparison.Ordinal) + begin.Length;
            return guide[from..guide.IndexOf(end, from, StringComparison.Ordinal)];
        }
    }

    private IReadOnlyList<ContentProblem> Problems()
    {
        var content = GameContent.Read(_folder, new DraskelGame(), typeof(PlayData).Assembly, typeof(RuleContext).Assembly);
        return [.. content.Problems, .. ContentRules.Check(content)];
    }

    private void CopyAll()
    {
        foreach (var source in Directory.EnumerateFiles(GameContent.Folder, "*.json", SearchOption.AllDirectories))
        {
            var copy = Path.Combine(_folder, Path.GetRelativePath(GameContent.Folder, source));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(source, copy);
        }
    }

    private void Change(string file, string right, string wrong)
    {
        var text = File.ReadAllText(Path.Combine(_folder, file));
        Assert.True(text.Contains(right), $"content/{file} doesn't hold {right} any more. This test makes a mistake there: give it words that stand there now.");
        File.WriteAllText(Path.Combine(_folder, file), text.Replace(right, wrong));
    }

    private void AddRow(string table, string row)
    {
        var path = Path.Combine(_folder, table);
        File.WriteAllText(path, $"{{ {row}, {File.ReadAllText(path).TrimStart()[1..]}");
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
