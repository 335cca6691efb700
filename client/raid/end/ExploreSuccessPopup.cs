using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The screen after a success: the helicopter has left with the player, or his team has won its match.</summary>
public sealed class ExploreSuccessPopup : EndScreen
{
    private readonly KeptItemsPage _keepPage = new();
    private UiRect _keep = null!, _departure = null!;
    private IReadOnlyList<InventoryItem> _carried = [];

    protected override string Title => "Explore Success";

    public static UiRect Build()
    {
        var screen = new ExploreSuccessPopup
        {
            Content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var frame = screen.Dress(("Extracted!", "Match won"), Theme.Own, screen._departure = Departure.Build(), screen.Continue);
        screen.Content.Add(screen._keep = screen._keepPage.Dress().Inactive());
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
        _carried = items;
        _keep.Active = false;
        _departure.Active = ScreenLoot.Node.Active = Mode.IsForLoot;
        EloText.Value = $"+{Mode.WinScore} ELO";
        EloText.Rectangle.Active = Mode.WinScore != 0;
        TellDeeds(raid);
        ScreenLoot.Init(items, gold, isGameOver: false);
        BeginCounting();
        if (Mode.IsForLoot) ScreenLoot.StartCollect(StartXpSequence);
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
        if (_keep.Active || !_keepPage.Begin(_carried, ScreenLevelUp.Sum(), () => Run(MakeRoom())))
        {
            GameManager.Instance!.ExtractLocalPlayer();
            return;
        }
        MultiplayerManager.Instance?.LeaveRaid();
        FirstPage.Active = false;
        _keep.Active = true;
        BeginCounting();
    }

    protected override void Skip()
    {
        base.Skip();
        _keepPage.IsHurried = _keep.Active;
    }

    /// <summary>Asks the player what to do with items that have found no place in the stash. Then he goes home at once: this page may show what he has just scrapped.</summary>
    private IEnumerator<Wait> MakeRoom()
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
