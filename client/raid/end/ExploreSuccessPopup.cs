using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// The helicopter has left with the player.
public sealed class ExploreSuccessPopup : EndScreen
{
    public Text _killText { get; } = HudParts.Label(Theme.Label);
    public Text _damagesText { get; } = HudParts.Label(Theme.Label);
    public Text _durationText { get; } = HudParts.Label(Theme.Label);

    protected override string Title => "Explore Success";

    public static UiRect Build()
    {
        var screen = new ExploreSuccessPopup
        {
            _content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var frame = screen.Dress("Extracted!", Theme.Own, Departure.Build(), screen.Continue);
        screen.AddFigure(screen._durationText, Icon.Clock);
        screen.AddFigure(screen._damagesText, Icon.Crosshairs);
        screen.AddFigure(screen._killText, Icon.Skull);
        return frame;
    }

    public override void OnShow()
    {
        if (!TryPresent("Show multipletime SuccessScreen")) return;
        var gold = Q.IsRunning && Q.FP.TryGet(Q.Me, out PlayerLink link) ? link.Gold : 0;
        Present(PlayerDataManager.Instance?.CarriedOut ?? [], gold, PlayerStatisticsManager.Instance?.LocalPlayersCurrentRaidStatistics ?? default);
    }

    /// Fills both pages, and begins to count.
    public void Present(IEnumerable<InventoryItem> items, int gold, PlayerStatisticsManager.PlayerStatistics raid)
    {
        var duration = TimeSpan.FromSeconds(raid.Duration);
        _eloText.Value = $"+{Mode.winScore}<sprite name=xp> ELO";
        (_killText.Value, _damagesText.Value) = ($"{raid.Kills}", $"{raid.DamageDealt}");
        _durationText.Value = $"{duration.Minutes:D2}:{duration.Seconds:D2}";
        _screenLoot.Init(items, gold, isGameOver: false);
        BeginCounting();
        _screenLoot.StartCollect(StartXpSequence);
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
    }

    public void Continue() => GameManager.Instance!.ExtractLocalPlayer();
}
