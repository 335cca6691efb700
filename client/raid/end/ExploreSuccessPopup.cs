using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The screen after a success: the helicopter has left with the player, or his team has won its match.</summary>
public sealed class ExploreSuccessPopup : EndScreen
{
    readonly KeptItemsPage keepPage = new();
    UiRect keep = null!, departure = null!;
    IReadOnlyList<InventoryItem> carried = [];

    protected override string Title => "Explore Success";

    public static UiRect Build()
    {
        var screen = new ExploreSuccessPopup
        {
            _content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var frame = screen.Dress(("Extracted!", "Match won"), Theme.Own, screen.departure = Departure.Build(), screen.Continue);
        screen._content.Add(screen.keep = screen.keepPage.Dress().Inactive());
        screen.FinalButton.SetLast();
        screen.AddDeeds();
        return frame;
    }

    public override void OnShow()
    {
        if (!TryPresent("Show multipletime SuccessScreen")) return;
        var raid = RaidEndManager.Instance?.Last;
        Present(raid?.CarriedOut ?? [], raid?.Fate.Gold ?? 0, PlayerStatisticsManager.Instance?.LocalPlayersCurrentRaidStatistics ?? default);
    }

    /// <summary>Shows the loot and the experience from the raid, and lets their numbers count up.</summary>
    public void Present(IReadOnlyList<InventoryItem> items, int gold, PlayerStatisticsManager.PlayerStatistics raid)
    {
        carried = items;
        keep.Active = false;
        departure.Active = _screenLoot.Node.Active = Mode.IsForLoot;
        _eloText.Value = $"+{Mode.winScore} ELO";
        _eloText.Rectangle.Active = Mode.winScore != 0;
        TellDeeds(raid);
        _screenLoot.Init(items, gold, isGameOver: false);
        BeginCounting();
        if (Mode.IsForLoot) _screenLoot.StartCollect(StartXpSequence);
        else StartXpSequence();
    }

    public void StartXpSequence()
    {
        BeginCounting();
        Run(CountXp(DisplayContinue));
    }

    public override void DisplayContinue()
    {
        base.DisplayContinue();
        LevelManager.Instance!.CleanBonus();

        // The lesson begins only when everything is counted: a new level would interrupt it.
        FTUEDialogueMissionManager.Instance?.TryHelpEndScreen();
    }

    /// <summary>Leads the player first to the page with what he keeps, then home.</summary>
    public void Continue()
    {
        FrameOutput.Dissolve(MotionTimes.Panel);
        if (keep.Active || !keepPage.Begin(carried, screenLevelUP.Sum(), () => Run(MakeRoom())))
        {
            GameManager.Instance!.ExtractLocalPlayer();
            return;
        }
        MultiplayerManager.Instance?.LeaveRaid();
        firstPage.Active = false;
        keep.Active = true;
        BeginCounting();
    }

    protected override void Skip()
    {
        base.Skip();
        keepPage.IsHurried = keep.Active;
    }

    /// <summary>Asks the player what to do with items that have found no place in the stash. Then he goes home at once: this page may show what he has just scrapped.</summary>
    IEnumerator<Wait> MakeRoom()
    {
        PlayerDataManager.Instance?.Stash.TryMakeRoom();
        yield return Wait.Frame;
        if (UIManager.Instance?.GetScreen(ScreenType.StashScreen) is { IsOpen: true } stash)
        {
            yield return Wait.Until(() => !stash.IsOpen);
            GameManager.Instance!.ExtractLocalPlayer();
        }
        else base.DisplayContinue();
    }
}
