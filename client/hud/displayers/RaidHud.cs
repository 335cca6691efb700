/*
 * Builds the raid's fixed HUD and paints its gauges straight from the simulation. Build creates
 * one RaidHud, hands its methods to Painted widgets as callbacks and then adds the RaidFeed. The
 * painters that need a component of the player draw nothing while no session runs or the component
 * is absent, whereas the gold and loot counters fall back to 0. Between paints, the health bar's
 * ghost carries state: OnFrame ages it, and Health restarts it when the share falls.
 */
using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Draskel.Engine.Widgets.Raid;

namespace Draskel.Client;

/// All that is always on screen in a raid.
public sealed class RaidHud : Manager<RaidHud>
{
    // A bar that falls leaves a ghost behind for a while.
    float healthBefore = 1, ghostAge;
    /// <summary>
    /// The share at the last paint. When the new one is lower, this becomes the height from which
    /// the ghost starts.
    /// </summary>
    float lastHealth = 1;

    /// <summary>
    /// Goal refills this buffer on each call. Its length also limits how many streaks get a marker.
    /// </summary>
    static readonly GoalMarker[] markers = new GoalMarker[3];

    public static Node Build(Group group)
    {
        var hud = new RaidHud();
        var rect = new UiRect("Raid HUD", At.Full())
        {
            new Canvas { TakesHits = false }, group, hud,
            new UiRect("Clock", At.Top(0, -36, 200, 48)) { new Painted(hud.Clock) { HitTarget = false } },
            new UiRect("Goal", At.Top(0, -96, 560, 24)) { new Painted(hud.Goal) { HitTarget = false } },
            Boussole.Build(),
            new UiRect("Gold", At.TopLeft(150, -44, 240, 44)) { new Painted((paint, area) => Count(paint, area, Icon.Coins, Theme.Gold, hud.Gold)) { HitTarget = false } },
            new UiRect("Loot", At.TopLeft(150, -94, 240, 44)) { new Painted((paint, area) => Count(paint, area, Icon.Box, Theme.Own, hud.Items)) { HitTarget = false } },
            new UiRect("Health", At.Bottom(0, 50, 480, 32)) { new Painted(hud.Health) { HitTarget = false } },
            new UiRect("Ammo", At.Bottom(0, 92, 480, 18)) { new Painted(hud.Ammo) { HitTarget = false } },
            new UiRect("Weapon", At.Bottom(-360, 76, 200, 110)) { new Painted(hud.Weapon) { HitTarget = false } },
            new UiRect("Dash", At.BottomRight(-480, 130, 120, 120)) { new Painted(hud.Dash) { HitTarget = false } },
        };
        RaidFeed.AddTo(rect);
        return rect;
    }

    int Gold => Q.IsRunning && Q.FP.TryGet(Q.Me, out PlayerLink link) ? link.Gold : 0;
    /// <summary>
    /// Counts the entries of the inventory list, not the slots they take up.
    /// </summary>
    int Items => Q.IsRunning && Q.FP.Has<Inventory>(Q.Me) ? Q.FP.Heap.List(Q.FP.Ref<Inventory>(Q.Me).InventoryItems).Count : 0;

    protected override void OnFrame()
    {
        // The full name is needed because the method Clock hides the class of that name in here.
        // Health, Dash and Weapon need their Simulation prefix for the same reason.
        ghostAge += Draskel.Engine.Clock.Delta;
    }

    void Clock(Painter paint, Rect area)
    {
        if (GlobalAccessor.TryGetRaidTimer(out var seconds)) RaidClock.Draw(paint, area, seconds);
    }

    /// Kills of the team, and what they bring.
    void Goal(Painter paint, Rect area)
    {
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out PlayerLink link)) return;
        var (streaks, score) = (GameManager.Instance!.PlayData.ScoreStreakActions, 0);
        foreach (ref var team in Q.FP.Heap.List(Q.FP.Global.Teams))
            if (team.ID == link.TeamID) score = team.Score;
        // The index from the end below would throw on an empty array.
        if (streaks.Length == 0) return;

        // The last streak sets the full length of the gauge, so the array is expected to end with
        // the highest score. Scores of 10, 25 and 50 put the markers at .2, .5 and 1.
        var goal = streaks[^1].Score;
        var count = Math.Min(markers.Length, streaks.Length);
        for (var i = 0; i < count; i++)
        {
            // An extraction streak gets the helicopter wherever it stands. Of the others, the last
            // one marked gets the key card and the rest the airdrop.
            var isExit = GameAssets.All.Find<ScoreStreakConfig>(streaks[i].Action.Id) is ScoreStreakConfig_Extract;
            markers[i] = new(streaks[i].Score / (float)goal, isExit ? Icon.Helicopter : i == count - 1 ? Icon.KeyCard : Icon.Airdrop);
        }
        // The score is capped, so a team past the goal shows a full gauge.
        GoalGauge.Draw(paint, area, Math.Min(score, goal), goal, markers.AsSpan(0, count));
    }

    void Health(Painter paint, Rect area)
    {
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out Simulation.Health health)) return;
        // Armour adds health, which is lost first. It is shown on its own.
        var plates = Q.FP.TryGet(Q.Me, out ArmorSlot slot) && slot.ArmorInventoryItem.Config.Find(Q.FP) is ArmorConfig armor
            ? armor.GetArmor(slot.ArmorInventoryItem.Data.Armor) : 0;
        // With a maximum of 150 that includes 50 of armour, most is 100. A current value of 120
        // then splits into 20 of armour and a share of 1; a value of 80 gives no armour and a
        // share of .8. The lower limit of 1 keeps the division below valid.
        var most = Math.Max(1, health.GetMaxHealth(Q.FP, Q.Me) - plates);
        var whole = Math.Max(0, health.CurrentValue - most);
        var share = (health.CurrentValue - whole) / (float)most;
        // Losing only armour leaves the share at 1 and starts no ghost. Another hit restarts the
        // ghost from the share just before it, and healing merely updates lastHealth.
        if (share < lastHealth) (healthBefore, ghostAge) = (lastHealth, 0);
        lastHealth = share;
        HealthBar.Draw(paint, area, health.CurrentValue - whole, most, whole, plates, Bar.Ghost(healthBefore, share, ghostAge), Draskel.Engine.Clock.Time);
    }

    void Ammo(Painter paint, Rect area)
    {
        // A weapon without a magazine gets no bar.
        if (HeldWeapon(out var config, out var weapon) && config.ClipSize > 0) AmmoBar.Draw(paint, area, weapon.CurrentAmmo, config.ClipSize);
    }

    void Weapon(Painter paint, Rect area)
    {
        if (HeldWeapon(out var config, out _)) paint.Picture(config.ID, area);
    }

    void Dash(Painter paint, Rect area)
    {
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out Simulation.Dash dash)) return;
        var whole = dash.GetCurrentCooldownDash(Q.FP, Q.Me).ToFloat();
        // One charge in hand shows the button as ready, even while another is recharging. With
        // none, 1 left of 4 gives .75. A cooldown length of zero counts as ready and is not
        // divided by.
        var ready = dash.CurrentCharges > 0 || whole <= 0 ? 1 : 1 - dash.TimeCooldownDash.ToFloat() / whole;
        CooldownButton.Draw(paint, area.Centre, 60, Icon.Dash, "Space", ready);
    }

    /// <summary>
    /// On false, config is null despite its type, so callers must test the result before they use
    /// it.
    /// </summary>
    static bool HeldWeapon(out WeaponConfig config, out Simulation.Weapon weapon)
    {
        (config, weapon) = (null!, default);
        if (!Q.IsRunning || !Q.FP.TryGet(Q.Me, out WeaponSlot slot) || slot.WeaponInventoryItem.Config.Find(Q.FP) is not WeaponConfig found) return false;
        (config, weapon) = (found, slot.WeaponInventoryItem.Data.Weapon);
        return true;
    }

    static void Count(Painter paint, Rect area, int icon, Color color, int value)
    {
        var coin = new Vector2(area.X + 22, area.Centre.Y);
        // The glass comes first, because the disc, icon and number are painted over it.
        paint.Glass(area, area.Height / 2);
        paint.Disc(coin, 18, color.Fade(.22f));
        paint.Icon(icon, Theme.SmallIcon, coin, color);
        paint.Text(Theme.Label, $"{value:N0}", new Vector2(area.X + 54, area.Centre.Y), Theme.Text);
    }
}
