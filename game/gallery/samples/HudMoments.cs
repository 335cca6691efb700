using Draskel.Engine;
using Draskel.Generation;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows the parts of the HUD that are about places and other players: pins, map, calls, perks and labels, in a raid of squads.</summary>
internal static class HudMoments
{
    [Scene("look/hud")]
    private static Node Build() => Showground.Of(Play, mode: "desert");

    private static IEnumerable<Wait> Play(TestRaidSetup stage)
    {
        stage.Halt();
        var game = GameManager.Instance!;
        var mate = game.GetPlayerViewsTeam()[0].Entity;
        var foes = TestRaidSetup.All<PlayerLink>().FindAll(other => !game.IsInSameTeamAsLocal(other));
        for (var i = 0; i < foes.Count; i++) stage.Move(foes[i], 40 + 2 * i, 40);
        stage.Move(mate, 3, 1);
        Q.FV.Ref<ArmorSlot>(mate).ArmorInventoryItem = ItemConfigs.Make(GameAssets.Find<ItemConfig>("vest"));
        stage.Move(foes[0], -4, 3);
        yield return Wait.Seconds(1);
        yield return Showground.Show("mate and rival in the picture");

        stage.Move(mate, -30, -4);
        stage.Move(foes[0], 14, -1);
        stage.DropPod(LootPointType.DropKeyCard, 12, 32, "keycard");
        stage.DropPod(LootPointType.Drop, 30, 10, "sniper");
        yield return Wait.Seconds(3.9f);
        yield return Showground.Show("a card flies into its pin");
        yield return Wait.Seconds(1.6f);
        yield return Showground.Show("pins of mate, rival and pods");

        SimulationEvents.Raise(new EventPlayerBarked { Source = mate, BarkType = BarkType.Help });
        var calls = HUDManager.Instance!.Node.InChildren<BarkingWidgetController>()!;
        calls.Show();
        yield return Wait.Seconds(.6f);
        yield return Showground.Show("calls");
        calls.Hide();

        // Lets the player go down while his mate still stands. With nobody left to help him, he would die at once.
        stage.Hurt(Q.Me, 50000, by: foes[0]);
        yield return Wait.Seconds(2);
        yield return Showground.Show("oneself is down");
        stage.HelpUp(Q.Me);
        yield return Wait.Seconds(2);

        MultiplayerManager.Send(new BarkCommand { Source = Q.Me, Type = BarkType.GroupUp });
        stage.Hurt(mate, 5000, by: foes[0]);
        yield return Wait.Seconds(.8f);
        yield return Showground.Show("a mate is down");

        stage.Open(stage.Exit);
        HUDManager.Instance.Map.DisplayTacticalMap(true);
        yield return Wait.Seconds(.5f);
        yield return Showground.Show("map");
        HUDManager.Instance.Map.DisplayTacticalMap(false);

        SimulationEvents.Raise(new EventScorePerkReach { TeamId = Q.FV.Ref<PlayerLink>(Q.Me).TeamId, SelectTierPeak = TierPerk.Tier2 });
        yield return Wait.Seconds(1);
        stage.Walk(1.2f, 0);
        Q.FV.Ref<WeaponSlot>(Q.Me).WeaponInventoryItem.Data.Weapon.CurrentAmmo = 0;
        yield return Wait.Seconds(.4f);
        yield return Showground.Show("perks, and an empty magazine");

        foreach (var perk in (string[])["perk_orbs_5", "perk_dog", "perk_drone"]) GameAssets.Find<PerkConfig>(perk).Activate(Q.FV, Q.Me);
        yield return Wait.Seconds(.5f);
        stage.Walk(3, -3);
        yield return Wait.Seconds(.7f);
        yield return Showground.Show("perks at work");

        var safe = stage.Put("box_safe", -3, 2, "rifle");
        yield return Wait.Seconds(.2f);
        stage.Use(safe);
        yield return Wait.Seconds(3);
        yield return Showground.Show("a safe opens");

        var modifier = GameAssets.Find<GameModifier>("mod_friendly");
        var announcements = HUDManager.Instance.AnnouncementDisplayer;
        announcements.ShowBigAnnouncement(modifier.DisplayName, modifier.Description, Engine.Themes.Icon.Warning);
        yield return Wait.Seconds(1);
        yield return Showground.Show("what is special about this raid");
    }
}
