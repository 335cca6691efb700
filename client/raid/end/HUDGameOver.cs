using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The screen after the player's death or a lost match: what he has lost, and the experience that he has gained.</summary>
public sealed class HUDGameOver : EndScreen
{
    /// <summary>How wide the killer's name may be in its line among the results.</summary>
    private const float RoomForKiller = 940;

    private readonly List<InventoryItem> _items = [];
    private readonly Text _wayBack = new() { Value = "At home you can get back what you wore at the start", Style = Theme.Label, Wraps = false, HitTarget = false };
    private int _gold, _rating;

    public bool HasLoot { get; private set; }

    /// <summary>Says what or who has beaten the player. Empty: there is no name to show.</summary>
    public Text KillerText { get; } = HudParts.Label(Theme.Label);

    protected override string Title => "Game OVer Success";

    public static UiRect Build()
    {
        var screen = new HUDGameOver
        {
            Content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var gloom = new UiRect("Gloom", At.Full())
        {
            HudParts.Drawing(static (paint, area) => paint.Fill(area, 0, Theme.DeepDanger.Darker(.75f).Fade(.5f))),
        };
        var frame = screen.Dress(("You fell", "Match lost"), Theme.Danger, gloom, screen.Disconnect);
        screen.AddFigure(screen._wayBack, Icon.Box);
        screen.AddFigure(screen.KillerText, Icon.Skull);
        screen.AddDeeds();
        return frame;
    }

    public void SetInventoryItems(IEnumerable<InventoryItem> items)
    {
        _items.Clear();
        _items.AddRange(items);
    }

    public void SetGold(int gold) => _gold = gold;

    /// <summary>Sets how much rating the death has cost. That is none unless another player has caused it.</summary>
    public void SetRating(int change) => _rating = change;

    /// <summary>Shows which enemy or player has beaten this player. <c>isHelpless</c>: he was down when his last mate fell or left, and died at once, since
    /// nobody could help him up.</summary>
    public void SetKiller(string killer, bool isHelpless = false) => KillerText.Value = killer.Length == 0 ? ""
        : TextMeasure.Cut(Theme.Label, $"Beaten by {killer}", RoomForKiller, isHelpless ? ", with nobody left to help" : "");

    public override void OnShow()
    {
        if (!TryPresent("GameOver already display")) return;
        if (TutorialRaid.IsDue) ScreenLevelUp.Postpone();
        ScreenLoot.Node.Active = HasLoot = _gold > 0 || _items.Count > 0;
        if (HasLoot) ScreenLoot.Init(_items, _gold, isGameOver: true);
        EloText.Value = $"{_rating} ELO";
        EloText.Rectangle.Active = _rating != 0;
        KillerText.Rectangle.Active = KillerText.Value.Length > 0;
        _wayBack.Rectangle.Active = Mode.GameMode == GameMode.Raid && LoadoutRetrievalManager.Instance?.Loadouts.OfLastRaid is { IsRetrieved: false };
        KillText.Rectangle.Active = DamagesText.Rectangle.Active = DurationText.Rectangle.Active = !Mode.IsForLoot;
        TellDeeds(PlayerStatisticsManager.Instance?.LocalPlayersCurrentRaidStatistics ?? default);
        CheckWhatToStart();
    }

    /// <summary>Clears the losses: a lost deathmatch doesn't set any, and must not show those of an earlier raid.</summary>
    public override void OnHide()
    {
        base.OnHide();
        _items.Clear();
        _gold = 0;
        _rating = 0;
        KillerText.Value = "";
    }

    public void CheckWhatToStart()
    {
        BeginCounting();
        if (HasLoot) ScreenLoot.StartCollect(StartXpSequence);
        else StartXpSequence();
    }

    public void StartXpSequence()
    {
        BeginCounting();
        if (TutorialRaid.IsDue) DisplayContinue();
        else Run(CountXp(() =>
        {
            LevelManager.Instance!.CleanBonus();
            DisplayContinue();
        }));
    }

    public void Disconnect()
    {
        if (TutorialRaid.IsDue) TutorialRaid.Restart();
        else MultiplayerManager.Instance!.DisconnectAndReturnToLobby();
    }
}
