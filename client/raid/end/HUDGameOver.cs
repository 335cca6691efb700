using Draskel.Engine.Drawing;
using Draskel.Engine.Lettering;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>The screen after the player's death or a lost match: what he has lost, and the experience that he has gained.</summary>
public sealed class HUDGameOver : EndScreen
{
    /// <summary>How wide the killer's name may be in its line among the results.</summary>
    const float RoomForKiller = 940;

    readonly List<InventoryItem> _items = [];
    readonly Text wayBack = new() { Value = "What you wore can be bought back at home", Style = Theme.Label, Wraps = false, HitTarget = false };
    int _gold, rating;

    public bool hasLoot { get; private set; }

    /// <summary>Says what or who has beaten the player. Empty: there is no name to show.</summary>
    public Text _killerText { get; } = HudParts.Label(Theme.Label);

    protected override string Title => "Game OVer Success";

    public static UiRect Build()
    {
        var screen = new HUDGameOver
        {
            _content = new("Content", At.Full()), AllowOverlayClose = false, CurrencyDisplay = TypeCurrencyDisplay.None,
        };
        var gloom = new UiRect("Gloom", At.Full())
        {
            HudParts.Drawing(static (paint, area) => paint.Fill(area, 0, Theme.DeepDanger.Darker(.75f).Fade(.5f))),
        };
        var frame = screen.Dress(("You fell", "Match lost"), Theme.Danger, gloom, screen.Disconnect);
        screen.AddFigure(screen.wayBack, Icon.Box);
        screen.AddFigure(screen._killerText, Icon.Skull);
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
    public void SetRating(int change) => rating = change;

    /// <summary>Shows which enemy or player has beaten this player. <c>isHelpless</c>: he was down when his last mate fell or left, and died at once, since
    /// nobody could help him up.</summary>
    public void SetKiller(string killer, bool isHelpless = false) => _killerText.Value = killer.Length == 0 ? ""
        : TextMeasure.Cut(Theme.Label, $"Beaten by {killer}", RoomForKiller, isHelpless ? ", with nobody left to help" : "");

    public override void OnShow()
    {
        if (!TryPresent("GameOver already display")) return;
        if (TutorialRaid.IsDue) screenLevelUP.Postpone();
        _screenLoot.Node.Active = hasLoot = _gold > 0 || _items.Count > 0;
        if (hasLoot) _screenLoot.Init(_items, _gold, isGameOver: true);
        _eloText.Value = $"{rating} ELO";
        _eloText.Rectangle.Active = rating != 0;
        _killerText.Rectangle.Active = _killerText.Value.Length > 0;
        wayBack.Rectangle.Active = Mode.gameMode == GameMode.Raid && LoadoutRetrievalManager.Instance?.Loadouts.OfLastRaid is { IsRetrived: false };
        _killText.Rectangle.Active = _damagesText.Rectangle.Active = _durationText.Rectangle.Active = !Mode.IsForLoot;
        TellDeeds(PlayerStatisticsManager.Instance?.LocalPlayersCurrentRaidStatistics ?? default);
        CheckWhatToStart();
    }

    /// <summary>Clears the losses: a lost deathmatch doesn't set any, and must not show those of an earlier raid.</summary>
    public override void OnHide()
    {
        base.OnHide();
        _items.Clear();
        _gold = 0;
        rating = 0;
        _killerText.Value = "";
    }

    public void CheckWhatToStart()
    {
        BeginCounting();
        if (hasLoot) _screenLoot.StartCollect(StartXpSequence);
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
