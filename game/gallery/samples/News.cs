using Draskel.Engine;
using Draskel.Engine.Themes;
using Draskel.Simulation;
using static Draskel.Client.Gallery.Samples.Showground;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Texts of a raid at moments when they could cover each other or be overlooked.</summary>
internal static class News
{
    [Scene("look/news")]
    private static Node Build() => Of(Play);

    private static IEnumerable<Wait> Play(TestRaidSetup stage)
    {
        stage.Put("box_solo", 1.2f, .6f, "grenade");
        yield return Wait.Seconds(1.5f);
        yield return Show("a box with a long name");

        stage.Clear();
        var fallen = stage.Put("enemy_fodder", 1.5f, 1);
        for (var i = 0; i < 8; i++) Drop(stage, i % 2 == 0 ? "dasher_boots" : "sniper", 1 + i % 3 * .5f, 1 + i / 3 * .5f);
        stage.Kill(fallen);
        yield return Wait.Seconds(1.5f);
        yield return Show("much on the ground");

        stage.Clear();
        var news = HUDManager.Instance!.AnnouncementDisplayer;
        Q.FV.Events.ScoreReach(Q.FV.Ref<PlayerLink>(Q.Me).TeamId, TypeScoreStreak.DropPod);
        foreach (var map in TestRaidSetup.All<GameMap>())
            Q.FV.MapConfigOf(map)!.SpawnLoot(Q.FV, stage.At(14, 14), default, isMulti: false, LootPointType.Drop, "8 kills reward");
        news.ShowBigAnnouncement("Extraction open", "Call it from the zone.", Icon.Helicopter);
        yield return Wait.Seconds(1);
        yield return Show("a supply drop and a ribbon");

        news.CleanAnnouncement();
        DialogueManager.Instance!.DisplayDialogue(new() { Text = "Extraction is open. Call it when you are ready to hold the ground." }, skipPrevious: true);
        news.ShowBigAnnouncement("Extraction open", "Call it from the zone.", Icon.Helicopter);
        news.AnnouncementUI.DisplayFeedInfo(AnnouncementFeedUI.TypeFeedInfo.SupplyDrop, ["Supply Drop, 26 m north-east", "8 kills reward: yours"]);
        news.AnnouncementUI.DisplayFeedInfo(AnnouncementFeedUI.TypeFeedInfo.AllyDown, ["Kaya is down!"]);
        news.KillFeedUI.DisplayFeedInfo(AnnouncementFeedUI.TypeFeedInfo.Killed, ["Mara", "Okoro"]);
        news.ShowNotification("Your squad has earned a perk", "Take one of the two beside you");
        UIManager.Notify(null, "Leo is now online", "You can invite them at home.", null);
        yield return Wait.Seconds(1.5f);
        yield return Show("all at once");

        Q.FV.Ref<LastStand>(Q.Me).CurrentCharges = 1;
        stage.Kill(Q.Me, stage.Put("enemy_pistol", 8, 0));
        yield return Wait.Seconds(1);
        yield return Show("down");
        yield return Wait.Until(static () => UIManager.Instance!.GetScreen<HUDGameOver>()!.IsOpen);
        yield return Wait.Seconds(3);
        yield return Show("fallen");
    }

    /// <summary>Shows the way home from a raid in 24 pictures, eight for each second, to check that nothing is seen before it is complete.</summary>
    [Scene("look/homecoming")]
    private static Node Homecoming() => Of(static _ => ComeHome());

    private static IEnumerable<Wait> ComeHome()
    {
        MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
        for (var i = 0; i < 24; i++)
        {
            yield return Show($"after {i * .125f:0.000} s");
            yield return Wait.Seconds(.125f);
        }
    }

    private static void Drop(TestRaidSetup stage, string item, float x, float z)
    {
        var pickable = stage.Put("pickable", x, z);
        Q.FV.Ref<Pickable>(pickable).InventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>(item));
    }
}
