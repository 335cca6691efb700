using Draskel.Engine.Themes;

namespace Draskel.Client;

// Builds the raid's HUD, and says where each part of it stands.
public sealed partial class HUDManager
{
    private static UiRect BuildWipe() => new UiRect("Door wipe", At.Full(-400, 0, -400, 0))
    {
        new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Hud + 1, TakesHits = false },
        HudParts.Drawing(static (paint, area) =>
        {
            const float lean = 240, rim = 48;
            paint.Fill(area, 0, Theme.Accent, lean);
            paint.Fill(area.Inset(rim, -2, rim, -2), 0, Theme.Room, lean);
        }),
    }.Inactive();

    private static UiRect BuildLatencyMark() => new UiRect("High ping", At.TopRight(-490, -60, 44, 44))
    {
        HudParts.Drawing(static (paint, area) =>
        {
            // Draws at least a middling latency: the mark is only shown as a warning, so it must never be green.
            const int middling = 140;
            LatencyMark.Draw(paint, area, Math.Max(middling, MultiplayerManager.Instance?.Client?.RoundTripTime ?? 0));
        }),
    }.Inactive();

    private UiRect Vital(UiRect part)
    {
        var canvas = new Canvas { SortingOrder = SortingOrders.Screens + 1 };
        part.Add(canvas);
        _vitals.Add(canvas);
        return part;
    }

    private UiRect BuildRaid() => new("Raid HUD", At.Full())
    {
        new Canvas { SortingOrder = SortingOrders.Hud }, InRaidHUD,
        new UiRect("Behind the controls", At.Full())
        {
            new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Hud - 2, TakesHits = false },
            new FlashBangEffectDisplayer().Dress(), new DamageVignetteController().Dress(), new InvisibilityVignetteController().Dress(),
        },
        Vital(RaidTimer.Build(At.Top(0, -36, 200, 48))),
        GoalDisplay.Node,
        new InRaidGoldCounter().Dress(At.TopLeft(150, -44, 240, 44)),
        new InRaidLootCounter().Dress(At.TopLeft(150, -94, 240, 44)),
        new FoundInRaidWidgetController().Dress(At.TopLeft(302, -94, 44, 44)),
        new BackpackButton().Dress(At.TopLeft(380, -70, 90, 90)),
        new InGameLeaderboard().Dress(At.TopRight(-190, -90, 340, 150)),
        HighPing,
        HUDWeaponPreviewDisplayer.Build(At.Bottom(-360, 75, 200, 110)),
        MissionTrackerUI.Build(At.TopLeft(230, -530, MissionDisplayer.Width, MissionDisplayer.Height), isAtHome: false),
        Vital(AmmoDisplayer.Build(At.Bottom(0, 92, 480, 18))),
        Vital(HealthDisplayer.BuildOwn(At.Bottom(0, 50, 480, 32))),
        new ReviveAvailabilityNotice().Dress(At.Middle(0, -170, 100, 44)),
        ExitCompass.Build(),
        AnnouncementDisplayer.Node,
        HudLayout.Node,
        TransitionScreen,
    };
}
