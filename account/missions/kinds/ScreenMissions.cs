/*
 * Advances missions when the player opens or closes screens, or chooses a tab. Opening and closing
 * are separate deed types, so a mission about closing a screen gets nothing from its opening.
 * Worth then compares the screen or tab with the wanted one, which designers set in some classes
 * and the code fixes in others.
 */
namespace Draskel.Accounts;

public sealed class MissionOpenScreen : Mission<ScreenOpened>
{
    public required ScreenType TypeScreen { get; init; }

    protected override string UsualDescription => "Open Screen";

    protected override int Worth(ScreenOpened opened) => opened.Screen == TypeScreen ? 1 : 0;
}

public sealed class MissionCloseScreen : Mission<ScreenClosed>
{
    public required ScreenType TypeScreen { get; init; }

    protected override string UsualDescription => "Close Screen";

    protected override int Worth(ScreenClosed closed) => closed.Screen == TypeScreen ? 1 : 0;
}

public sealed class MissionCloseLoadout : Mission<ScreenClosed>
{
    protected override string UsualDescription => "Close the loadout";

    /// <summary>
    /// The loadout is matched as StashScreen; closing another screen is worth 0.
    /// </summary>
    protected override int Worth(ScreenClosed closed) => closed.Screen == ScreenType.StashScreen ? 1 : 0;
}

public sealed class MissionCloseShopUI : Mission<ScreenClosed>
{
    protected override string UsualDescription => "No Description";

    protected override int Worth(ScreenClosed closed) => closed.Screen == ScreenType.ShopScreen ? 1 : 0;
}

/// <summary>The player opens a tab of the stash.</summary>
public sealed class MissionOpenTab : Mission<TabChosen>
{
    public required ItemType TabType { get; init; }

    protected override string UsualDescription => "NO Description";

    public override void Check(CheckReport report)
    {
        base.Check(report);
        // Only reports the problem and leaves the value as it is: a target of 3 is reported, not
        // lowered to 1.
        if (TargetProgress != 1) report.Problem(nameof(TargetProgress), "has to be 1: the first click will do.");
    }

    protected override int Worth(TabChosen chosen) => chosen.Type == TabType ? 1 : 0;
}
