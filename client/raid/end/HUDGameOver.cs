using Draskel.Engine.Drawing;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// The player has died: what he has lost, and what he has learnt.
public sealed class HUDGameOver : EndScreen
{
    readonly List<InventoryItem> _items = [];
    int _gold;

    public bool hasLoot { get; private set; }
    public UiRect _nextButton { get; private set; } = null!;

    protected override string Title => "Game OVer Success";

    static bool HasRaidedBefore => PlayerStatisticsManager.Instance?.LocalPlayersGameStatistics.RaidStarted != 0;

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
        var frame = screen.Dress("You fell", Theme.Danger, gloom, screen.Disconnect);
        screen._nextButton = screen.AddButton("Next", screen.CheckWhatToStart);
        return frame;
    }

    public void SetInventoryItems(IEnumerable<InventoryItem> items)
    {
        _items.Clear();
        _items.AddRange(items);
    }

    public void SetGold(int gold) => _gold = gold;

    public override void OnShow()
    {
        if (!TryPresent("GameOver already display")) return;
        _items.AddRange(Pocket.GetPocketInventory() ?? []);
        _screenLoot.Node.Active = hasLoot = _gold > 0 || _items.Count > 0;
        if (hasLoot) _screenLoot.Init(_items, _gold, isGameOver: true);
        _eloText.Value = $"{Mode.loseScore}<sprite name=xp> ELO";
        _nextButton.PopIn();
    }

    /// A lost deathmatch is told of no losses, and must not show those of an earlier raid.
    public override void OnHide()
    {
        base.OnHide();
        _items.Clear();
        _gold = 0;
    }

    public void CheckWhatToStart()
    {
        _nextButton.Active = false;
        BeginCounting();
        if (hasLoot) _screenLoot.StartCollect(StartXpSequence);
        else StartXpSequence();
    }

    /// Who falls in his very first lesson keeps his experience for the second try.
    public void StartXpSequence()
    {
        BeginCounting();
        if (!HasRaidedBefore && GameManager.Instance!.ShouldPlayFTUERaid) DisplayContinue();
        else Run(CountXp(() =>
        {
            LevelManager.Instance!.CleanBonus();
            DisplayContinue();
        }));
    }

    public void Disconnect()
    {
        var sessions = MultiplayerManager.Instance!;
        if (HasRaidedBefore || PlayerDataManager.Instance!.PlayedFTUE)
        {
            sessions.DisconnectAndReturnToLobby();
            return;
        }
        sessions.ConnectToSessionGame(SocialManager.Instance!.Account.Id, 1);
        CameraManager.Instance?.SetCameraPriorityTo(CameraManager.CameraType.Main, null, .25f);
        if (IsOpen) Hide();
    }
}
