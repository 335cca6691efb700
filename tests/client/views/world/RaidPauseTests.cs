using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>A player who is alone in his raid opens the settings in the middle of everything.</summary>
public sealed class RaidPauseTests : StagedTest
{
    [Fact]
    public void What_is_seen_of_a_raid_waits_with_it_while_menus_go_on()
    {
        var (smoke, enemy) = (Put("smoke_cloud", 3, 3), Put("enemy_pistol", -3, 3));
        var (place, body) = (NodeOf(smoke).Position, NodeOf(enemy));
        Stage.Kill(enemy);
        HUDManager.Instance!.AnnouncementDisplayer.ShowBigAnnouncement("Rain", "It gets wet.");
        Seconds(1);
        UIManager.Instance!.ShowPopup<SettingsScreen>();
        Seconds(20);
        var settings = UIManager.Instance.GetScreen<SettingsScreen>()!;
        Assert.Equal((true, default), (settings.IsOpen, settings.Content.Anchored));
        Assert.Equal("cloud, body, news", Seen());

        settings.Hide();
        Seconds(1);
        Assert.Equal("cloud, body, news", Seen());
        Seconds(8);
        Assert.Equal("", Seen());

        string Seen() => string.Join(", ", new (string Name, bool IsThere)[]
        {
            ("cloud", Scenes.FindAll<ParticleEffect>().Any(effect => effect.IsAlive && Vector3.Distance(effect.Node.Position, place) < 1)),
            ("body", body.Alive() && body.ActiveInTree), ("news", HUDManager.Instance!.AnnouncementDisplayer.IsCallingOut),
        }.Where(thing => thing.IsThere).Select(thing => thing.Name));
    }
}
