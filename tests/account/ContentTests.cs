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
            where field.IsDefined(typeof(AllowedAttribute)) && !written.ContainsKey(FieldNames.KeyOf(field.Name))
            select $"{Path.GetFileName(file)}: {FieldNames.KeyOf(field.Name)}";
        Assert.Empty(missing);
    }

    [Theory]
    [InlineData("modes/mode_apo.json", "\"raidId\": \"apo\"", "\"raidId\": \"desert\"", "is \"desert\", as in mode_desert")]
    [InlineData("modes/mode_apo.json", "\"raidId\": \"apo\", ", "", "raidId is missing. Add it.")]
    [InlineData("modes/mode_apo.json", "\"like\": \"mode_raid\"", "\"like\": \"mode_rad\"", "Did you mean \"mode_raid\"?")]
    [InlineData("enemy-tables/enemy-tables.table.json", "[\"enemy_pistol\", 20]", "[\"barrel\", 20]", "names \"barrel\", which is no enemy")]
    [InlineData("loot-tables/loot-tables.table.json", "[\"Uncommon\", 22]", "[\"Common\", 22]", "names something twice")]
    [InlineData("balancing/balancing.json", "\"rarity\": \"Common\", \"priceShop\"", "\"rarity\": \"Rare\", \"priceShop\"", "has no row for Common")]
    [InlineData("currencies/currencies.table.json", "\"resourceType\": \"Scraps\"", "\"resourceType\": \"Gold\"", "resourceType is Scraps")]
    [InlineData("skill-tracks/skills_player.json", "\"value\": -15", "\"value\": 15", "below 0, as it shortens a time")]
    [InlineData("skill-tracks/skills_player.json", "\"SkillTreeUpgradeHealth\"", "\"SkillTreeUpgradeCrawlSpeed\"", "which no rule reads")]
    [InlineData("modes/mode_raid.like.json", "\"totalTeams\": 4", "\"totalTeams\": 9", "has 8 spawns for 9 teams. Add 1 there")]
    [InlineData("missions/normal.table.json", "\"description\": \"Open 10 crates\", ", "", "has no description")]
    [InlineData("missions/story.table.json", "\"description\": \"Open your loadout\", ", "", "is missing. Say what to do")]
    [InlineData("weapons/cones/cones.table.json", "\"criticalHitChances\": 8", "\"criticalHitChances\": 0.08", "is 0.08. It is in percent")]
    [InlineData("machines/machine_brute.json", "ChancePercentage=65", "ChancePercentage=650", "is 650. It has to be 100 or less")]
    [InlineData("machines/machine_brute.json", "\"UpdateAttackTimer(SlamTimes)\",", "", "SlamAttack needs UpdateAttackTimer beside it")]
    [InlineData("machines/machine_brute.json", "-> Charge\"", "-> Chase\"", "is never begun. Write a way that ends in \"-> Charge\"")]
    [InlineData("machines/machine_brute.json", "AnticipationDuration=1.66", "AnticipationDuration=1660", "is 1660. It has to be 30 or less")]
    [InlineData("machines/machine_brute.json", "SlamAttack(SlamTimes,", "SlamAttack(Duration=0.2, RemissionDuration=1.2,", "Write SlamAttack(AnticipationDuration=...)")]
    [InlineData("machines/machine_brute.json", "\"IsTargetUnderRange(Range=11) -> Charge\"",
        "\"always -> Chase\", \"IsTargetUnderRange(Range=11) -> Charge\"", "nothing after \"always\" is ever tried")]
    [InlineData("machines/machine_enemy.json", "(3,7)", "(7,3)", "is (7,3). Write the smaller number first")]
    [InlineData("machines/machine_juggernaut.json", "Min=0, Max=10", "Min=10, Max=0", "Min of PickRandomAttackIndex is 10, and Max only 0")]
    [InlineData("machines/machine_brute.json", "IsTargetUnderRange(Range=3.4)", "IsTargetUnderRange", "IsTargetUnderRange needs Range")]
    [InlineData("agents/bots.table.json", "\"StartingWeaponRarityBounds\": \"(1,2)\"", "\"StartingWepaonRarityBounds\": \"(1,2)\"", "which needs \"StartingWeaponRarityBounds\"")]
    [InlineData("weapons/guns/players.table.json", "[\"PlayerHits\", \"Walls\"]", "[\"Walls\"]", "would hit nobody")]
    [InlineData("entities/characters.table.json", "\"unlisted\": true, \"Char", "\"unlisted\": true, \"Health\": { \"maxValue\": 20 }, \"Char", "kills a healthy player with one hit")]
    [InlineData("levels/levels.json", "{ \"level\": 5, \"xp\": 1000 },", "", "has level 6 where level 5 has to stand")]
    [InlineData("passives/bonuses/bonuses.table.json", "\"bonusMoveSpeedPercentage\": 8", "\"bonusMoveSpeedPercentage\": 0.08", "is 0.08. It is in percent")]
    [InlineData("perks/dogs/perk_dog.json", "\"Tier2\"", "\"Tier1\"", "which no other perk has")]
    [InlineData("skill-trees/skills_shop.json", "\"name\": \"Seeker\"", "\"name\": \"\"", "is empty. Write something.")]
    [InlineData("maps/lobby.map.json", "\"HQ_Shop\"", "\"HQ_Shp\"", "no map has a point HQ_Shop")]
    [InlineData("modes/mode_apo.json", "[\"apo\"]", "[\"arena\"]", "which has no loot")]
    [InlineData("modes/mode_raid.like.json", "\"presenceTimeMin\": 240", "\"presenceTimeMin\": 900", "who come after 900 seconds, and the raid ends after 600")]
    [InlineData("battle-passes/battle-passes.table.json", "[2099, 1, 1]", "[2099, 2, 30]", "is a day that its month hasn't got")]
    [InlineData("battle-passes/battle-passes.table.json", "[2099, 1, 1]", "[2099, 13, 1]", "is 13. It has to be 12 or less")]
    [InlineData("missions/battle_pass.table.json", "\"description\": \"Defeat 20 enemies\", ", "", "has no description")]
    [InlineData("missions/normal.table.json", "GiveResourceGold 30", "GiveResourceGold -30", "amount has to be a whole number from 0 on")]
    [InlineData("client/start.json", ", \"mode_rome\"", "", "is named nowhere, so it never comes up. Name it in client/start.json")]
    [InlineData("mission-lists/lists.table.json", ", \"daily_items\"", "", "Name it in mission-lists/lists.table.json")]
    [InlineData("entities/enemies.table.json", "\"enemy_zombie\":", "\"enemy_whom_nobody_names\": { \"like\": \"enemy_zombie\" }, \"enemy_zombie\":", "Name it in enemy-tables/")]
    [InlineData("missions/story.table.json", "targets\", \"targetProgress\": 2", "targets\", \"targetProgress\": 3", "is 3, and intro has only 2")]
    [InlineData("missions/story.table.json", "\"targetProgress\": 5", "\"targetProgress\": 7", "is 7, and intro has only 6")]
    [InlineData("missions/story.table.json", ", \"Gates.Open yard\"", "", "never opens the gate \"yard\"")]
    [InlineData("maps/intro.map.json", "\"size\":[24,2,3]", "\"size\":[16,2,3]", "players can walk past it")]
    [InlineData("missions/normal.table.json", "\"targetProgress\": 25", "\"targetProgress\": 52", "is 52, and players read \"Defeat 25 enemies\"")]
    [InlineData("balancing/balancing.json", "\"priceShop\": 150, ", "", "is missing. Add it.")]
    [InlineData("balancing/balancing.json", "\"maxPriceForRewarded\": 550", "\"maxPriceForRewarded\": 300", "Newcomers have no gems")]
    [InlineData("gameplay/gameplay.json", "\"highestItemLevel\": 5", "\"highestItemLevel\": 3", "sells 5 levels for Common, and raids count 3")]
    [InlineData("weapons/guns/players.table.json", "\"sizeX\": 4", "\"sizeX\": 5", "it could never lie there")]
    [InlineData("entities/enemies.table.json", "{ \"weaponInventoryItem\": { \"config\": \"e_pistol\", \"stackSize\": 1 } }",
        "{}", "which shoots or strikes, and nothing to do it with")]
    [InlineData("modes/mode_desert_ftue.json", "[[\"barrel\", 35], [\"mine\", 15], [\"station\", 20], [\"map_turret\", 10], [\"cash_machine\", 20]]",
        "[]", "neither devices nor pots of gold")]
    [InlineData("modes/mode_raid.like.json", "\"spawnRangeMax\": 21", "\"spawnRangeMax\": 0", "is 0, and the least is 14")]
    [InlineData("loot-tables/loot-tables.table.json", "[\"Passive\", 10]", "[\"Health\", 10]", "names Health, of which nothing can be found")]
    [InlineData("modes/mode_apo.json", "\"title\": \"Fallen city\"", "\"title\": \"Desert\"", "players couldn't tell them apart")]
    [InlineData("items/trinkets/trinkets.table.json", "\"ring\": {", "\"ring\": { \"itemType\": \"Armor\",", "itemType isn't for writing")]
    [InlineData("items/trinkets/trinkets.table.json", "\"ring\": {", "\"ring\": { \"resourceType\": \"Metal\",", "is Metal, which nobody pays with")]
    [InlineData("item-lists/items.json", "\"goldConfig\"", "\"onlyIn\": { \"crwn\": [\"desert\"] }, \"goldConfig\"", "is no item. Did you mean \"crown\"?")]
    [InlineData("item-lists/items.json", "\"goldConfig\"", "\"onlyIn\": { \"crown\": [\"mode_desert\"] }, \"goldConfig\"", "names \"mode_desert\", which is no raid's id")]
    [InlineData("weapons/cones/cones.table.json", "\"weaponType\": \"Melee\", ", "\"weaponType\": \"Melee\", \"isDroppable\": false, ", "nothing names it: nobody ever gets it")]
    [InlineData("entities/enemies.table.json", "\"config\": \"e_pistol\"", "\"config\": \"e_claw\"", "e_claw reaches only 1.4: nobody comes so near")]
    [InlineData("entities/enemies.table.json", "\"machine_brawler\", \"config\": \"enemy_fodder_ai\"",
        "\"machine_swarm\", \"config\": \"enemy_fodder_ai\"", "which never uses e_claw")]
    [InlineData("modes/mode_apo.json", "[\"apo\"]", "[\"desert\"]", "is played in no raid")]
    [InlineData("battle-passes/battle-passes.table.json", "\"item\": \"smg\"", "\"item\": \"e_pistol\"", "which is for enemies")]
    [InlineData("gameplay/gameplay.json", "\"pistol_basic\", \"pistol\"", "\"e_pistol\", \"pistol\"", "which is for enemies")]
    [InlineData("bounties/bounties.table.json", "\"enemy_brute_config\": { \"cost\": 10",
        "\"enemy_brute_config\": { \"cost\": 1000", "is 1000, and no raid's enemyBudget is above")]
    [InlineData("buildings/HQ_Shop.json", "\"levelNeeded\": 2", "\"levelNeeded\": 200", "is 200, and levels/ lists 20")]
    [InlineData("missions/normal.table.json", "\"trackUI\": false, \"onEventMissionCompleted\": [\"Tutorial.GiveResourceGold 60\"]", "\"trackUI\": false", "pays nothing")]
    [InlineData("entities/projectiles.table.json", "\"travelSpeed\": 52", "\"travelSpeed\": 0", "it would stand still")]
    [InlineData("quick-actions/throwables/throwables.table.json", "\"projectilePrefab\": \"grenade_shell\",", "", "nothing would be thrown")]
    [InlineData("passives/dasher-boots/dasher_boots.json", "OnKill", "OnDamaged", "has OnDamaged, of which it never hears")]
    [InlineData("shop/shop.json", "[\"Items\", [\"QuickActionItem\"], 6]", "[\"Items\", [\"Heal\"], 6]", "of which nothing can be sold")]
    [InlineData("products/products.table.json", "[\"HardCurrency\", 10]", "[\"Gold\", 10]", "is in Gold, which it brings")]
    [InlineData("perks/dogs/perk_dog.json", "\"dogPrefab\": \"dog\"", "\"dogPrefab\": \"barrel\"", "has to name a prototype with a Dog")]
    [InlineData("battle-passes/battle-passes.table.json", "\"title\": \"Spring season\", \"startDate\": [2026, 4, 1]",
        "\"title\": \"Spring season\", \"startDate\": [2026, 4, 6]", "endDate leaves 5 days without a season, until season_2026_2 begins")]
    [InlineData("items/trinkets/trinkets.table.json", "\"resourceAmount\": 40", "\"resourceAmount\": 60", "would pay whoever buys it")]
    [InlineData("products/products.table.json", "\"resource\": \"Gold\", \"amount\": 200, \"priceType\": \"Resource\", \"price\": [\"HardCurrency\", 10]",
        "\"resource\": \"Gold\", \"amount\": 200, \"priceType\": \"Resource\", \"price\": [\"Scraps\", 10]", "a way to earn without end")]
    [InlineData("balancing/balancing.json", "\"Common\", \"priceShop\": 120, \"scrapValue\": 3",
        "\"Common\", \"priceShop\": 120, \"scrapValue\": 30", "would pay whoever buys and scraps it")]
    [InlineData("products/products.table.json", "\"priceType\": \"Resource\", \"price\": [\"HardCurrency\", 10]", "\"priceType\": \"Free\"", "players could take it without end")]
    [InlineData("entities/characters.table.json", "\"maxCharges\": 2, \"delayBeforeDeath\"", "\"recoveryRadius\": 2, \"delayBeforeDeath\"", "would change nothing")]
    [InlineData("executions/execution.json", "\"title\"", "\"victimPlaybackSpeed\": 2, \"title\"", "would change nothing")]
    public void What_files_don_t_agree_on_is_told(string file, string right, string wrong, string told)
    {
        SteadyContent.CopyTo(_folder);
        Change(file, right, wrong);
        Assert.Contains(Problems(), problem => $"{problem}".Contains(told));
    }

    /// <summary>A mistake is reported once, at the place where it stands. Other assets may copy it by <c>Like</c>, or use it by a word of
    /// <c>Words</c>.</summary>
    [Theory]
    [InlineData("battle-passes/battle-passes.table.json", "\"xpNeeded\": 250", "\"xpNeeded\": 50", "listStep[2].xpNeeded")]
    [InlineData("battle-passes/battle-passes.table.json", "\"freeReward\": { \"item\": \"bandage\" }", "\"freeReward\": {}", "listStep[1].freeReward.item")]
    [InlineData("battle-passes/battle-passes.table.json", "\"xpNeeded\": 450", "\"xpNeeded\": \"450\"", "listStep[3].xpNeeded")]
    [InlineData("entities/enemies.table.json", "\"machine_brute\"", "\"machine_brut\"", "HFSMAgent.state.root")]
    [InlineData("machines/machine_body.json", "RotateTowardMove", "RotateTowardsMove", "words.Face")]
    [InlineData("entities/containers.table.json", "\"initWidth\": 4, \"initHeight\": 4", "\"initWidth\": 1, \"initHeight\": 1", "Inventory.initWidth")]
    [InlineData("mission-lists/lists.table.json", "\"daily_kills\"", "\"daily_kills\", \"normal_kills\"", "missions[1]")]
    [InlineData("weapons/guns/players.table.json", "\"like\": \"shotgun\"", "\"like\": \"shotgum\"", "like")]
    [InlineData("levels/levels.json", "\"xpLevels\"", "\"xpLevel\"", "xpLevel")]    // other files' checks read it
    public void One_mistake_is_told_once(string file, string right, string wrong, string field)
    {
        SteadyContent.CopyTo(_folder);
        Change(file, right, wrong);
        var problem = Assert.Single(Problems());
        Assert.Equal((file, field), (problem.File, problem.Field));
    }

    /// <summary>A file that can't be read causes dozens of other problems, which are gone once it is mended.</summary>
    [Theory]
    [InlineData("weapons/guns/players.table.json", "\"sizeX\": 4", "\"sizeX\": 4,,", "The file isn't JSON from here on")]
    [InlineData("weapons/guns/players.table.json.txt", "", "", "Its name has to end in .json")]
    [InlineData("weapons/guns/players.json", "", "", "Call it players.table.json.")]
    public void A_file_that_can_t_be_read_is_told_alone(string name, string right, string wrong, string told)
    {
        SteadyContent.CopyTo(_folder);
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
        SteadyContent.CopyTo(_folder);
        Directory.CreateDirectory(Path.Combine(_folder, folder));
        File.WriteAllText(Path.Combine(_folder, folder, "more.table.json"), "{}");
        var problem = Assert.Single(Problems());
        Assert.Equal(($"{folder}/more.table.json", true), (problem.File, problem.Text.Contains(meant)));
    }

    /// <summary>What designers copy from the guide has to work.</summary>
    [Fact]
    public void The_guides_examples_hold_no_mistake()
    {
        SteadyContent.CopyTo(_folder);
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
