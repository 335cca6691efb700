namespace Draskel.Accounts;

/// <summary>Finds mistakes that no single file of the designers' data shows: missing data, items that nobody can get, prices that can be exploited.</summary>
public static class ContentRules
{
    public static IReadOnlyList<ContentProblem> Check(GameContent content)
    {
        var problems = FindMissing(content.Readable);
        problems.AddRange(content.Misnamed.Select(file =>
            new ContentProblem(file, 0, "", "Nothing reads this file. Its name has to end in .json, or in .table.json for a table.")
            {
                HidesOthers = true,
            }));
        problems.AddRange(content.Unread.Where(static file => !file.StartsWith("client/", StringComparison.Ordinal)).Select(file =>
            new ContentProblem(file, 0, "", $"Nothing reads this file: its folder belongs to no kind of data.{content.SuggestFolder(file)} Move it to others of its kind.")
            {
                HidesOthers = true,
            }));
        if (problems.Count > 0 || content.Problems.Count > 0) return problems;

        return
        [
            .. new ArbitrageCheck(content, new(content.Readable)).Find(),
            .. content.FindForgotten(),
            .. FindUnobtainable(content),
            .. FindUnplayed(content),
            .. FindPassable(content),
            .. FindUnaffordable(content),
        ];
    }

    /// <summary>Finds maps that no raid has in its <c>MapPool</c>. To search all files for a map's name wouldn't do: raids and biomes often have the same name
    /// as a map.</summary>
    private static IEnumerable<ContentProblem> FindUnplayed(GameContent content) =>
        from map in content.Readable.All.OfType<MapDefinition>()
        where !content.IsUnlisted(map)
        where !content.Readable.All.OfType<PlayData>().Any(raid => raid.MapPool.Any(played => played.Id == map.Id))
        select content.ProblemOf(map, "", map.Name, "is played in no raid. Name it in the mapPool of one in modes/, or write \"unlisted\": true in it if it has to wait.");

    /// <summary>Finds items that no player can ever get, since no box holds them and no other file names them. Clothes, dogs and drones aren't
    /// checked.</summary>
    private static IEnumerable<ContentProblem> FindUnobtainable(GameContent content) =>
        from item in content.Readable.All.OfType<ItemConfig>()
        where item is not (OutfitConfig or DogConfig or DroneConfig)
        where !item.IsDroppable && !content.IsNamed(item)
        let cure = item.IsFree ? "\"isDroppable\": true, \"isFree\": false" : "\"isDroppable\": true"
        select content.ProblemOf(item, "\"isDroppable\"", $"{item.Name}.{nameof(item.IsDroppable)}",
            $"is false, maybe since it is like another item, and nothing names it: nobody ever gets it. Write {cure} in it.");

    /// <summary>Finds areas of a map that start a mission, but that players can walk past. They would miss the mission, and may be stuck without it.</summary>
    private static IEnumerable<ContentProblem> FindPassable(GameContent content) =>
        from story in content.Readable.All.OfType<StoryScript>()
        from map in content.Readable.All.OfType<MapDefinition>()
        from begin in story.Triggers.GetValueOrDefault(map.Name, []).OfType<TriggerMission>()
        where begin.TypeTrigger == TriggerAction.TriggerKind.OnVolumeEnter
        from place in map.Triggers
        where place.Name == begin.Volume && map.CanBePassed(place)
        select content.ProblemOf(map, $"\"{place.Name}\"", $"{nameof(map.Triggers)}.{place.Name}",
            "begins a mission, and players can walk past it on their way to the exit. Make it as wide as that way.");

    /// <summary>Finds prices at which a new player can't get back a lost kit by watching an advertisement. He has no gems yet, and is promised that he can get
    /// it back.</summary>
    private static IEnumerable<ContentProblem> FindUnaffordable(GameContent content) =>
        from prices in content.Readable.All.OfType<BalancingSettings>()
        let free = prices.MaxPriceForRewarded
        where free < prices.CommonKit
        select content.ProblemOf(prices, $"\"{nameof(prices.MaxPriceForRewarded)}\"", nameof(prices.MaxPriceForRewarded),
            $"is {free}, and a full kit of common things costs {prices.CommonKit}. Newcomers have no gems to buy theirs back: write that or more.");

    private static List<ContentProblem> FindMissing(AssetDatabase assets)
    {
        var problems = new List<ContentProblem>();
        NeedOne<BalancingSettings>("balancing");
        NeedOne<DialogueData>("speakers");
        NeedOne<GameplaySettings>("gameplay");
        NeedOne<ItemDatabase>("item-lists");
        NeedOne<LevelData>("levels");
        NeedOne<ShopTable>("shop");
        NeedOne<StoryScript>("story");
        foreach (var money in new[] { ResourceType.Gold, ResourceType.HardCurrency, ResourceType.Scraps })
        {
            if (assets.All.OfType<ResourceData>().Count(data => data.ResourceType == money) != 1)
                problems.Add(new("currencies", 0, "", $"This folder needs one row whose resourceType is {money}."));
        }

        return problems;

        void NeedOne<T>(string folder) where T : Asset
        {
            var count = assets.All.OfType<T>().Count();
            if (count != 1) problems.Add(new(folder, 0, "", $"This folder holds {count} of {typeof(T).Name}, and the game takes one."));
        }
    }
}
