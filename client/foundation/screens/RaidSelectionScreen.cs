using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;

namespace Draskel.Client;

/// All raids to choose from.
public sealed class RaidSelectionScreen : UIScreen
{
    readonly Scroll scroll = new() { Horizontal = true, Vertical = false };
    RaidCard[] _selectedPlayDataDisplays = [];

    public IReadOnlyList<RaidCard> RaidCards => _selectedPlayDataDisplays;
    public override bool CanClose => true;

    public static UiRect Build(int count)
    {
        var panel = new UiRect("Panel", At.Middle(0, 0, 1388, 900)) { new Plate() };
        var screen = new RaidSelectionScreen { TypeScreen = ScreenType.SelectRaid, _content = panel, _overlay = new(), AnimationType = Animation.Slide };
        var cards = new UiRect("Cards", At.Size(1308, 0)) { new Grid { CellSize = new(RaidCard.Width, RaidCard.Height), Spacing = new(24, 24), Columns = 3 }, new Fitter() };
        screen._selectedPlayDataDisplays = new RaidCard[count];
        for (var i = 0; i < count; i++) cards.Add(RaidCard.Build($"Card {i}", out screen._selectedPlayDataDisplays[i]));

        var close = new JuicyButton { Icon = Icon.Cross, Style = ButtonStyle.Tool };
        close.Clicked.Subscribe(screen, screen.Hide);
        panel.Add(new UiRect("Title", At.TopLeft(340, -58, 600, 60)) { new Text { Value = "Where to?", Style = Theme.Title, Align = Corner.Left } });
        panel.Add(new UiRect("Close", At.TopRight(-60, -56, 72, 64)) { close });
        panel.Add(new UiRect("View", At.Full(40, 112, 40, 24)) { screen.scroll, cards });
        return Frame("Raids", screen);
    }

    public override void OnShow()
    {
        var worlds = GameManager.Instance!.PlayDataInfo;
        for (var i = 0; i < Math.Min(worlds.availablePlayDatas.Length, _selectedPlayDataDisplays.Length); i++)
            _selectedPlayDataDisplays[i].SetRaid(worlds.availablePlayDatas[i]);
        var current = Array.IndexOf(worlds.availablePlayDatas, worlds.currentPlayData);
        if (current >= 0) scroll.ScrollTo(_selectedPlayDataDisplays[current].Rectangle);
        RaidCard.OnRaidSelected.Subscribe(this, SelectRaid);
        if (Scenes.Find<SelectedPlayDataDisplay>() is { } display) display._notificationDotController.notificationCount = 0;
    }

    public override void OnHide() => RaidCard.OnRaidSelected.Unsubscribe(SelectRaid);

    public void SelectRaid(PlayData selectedPlayData)
    {
        SocialManager.Instance!.SelectRaid(selectedPlayData.id);
        Hide();
    }
}

/// The hardest raid that the player's rating allows.
public sealed class PlayScreen : UIScreen
{
    RaidCard raidCard = null!;

    public PlayData[] playDatas { get; init; } = [];
    public override bool CanClose => true;

    public static UiRect Build(PlayData[] playDatas)
    {
        var panel = new UiRect("Panel", At.Middle(0, 0, 520, 520)) { new Plate() };
        var screen = new PlayScreen { playDatas = playDatas, _content = panel, _overlay = new(), AnimationType = Animation.Slide, CurrencyDisplay = TypeCurrencyDisplay.None };
        panel.Add(new UiRect("Title", At.Top(0, -56, 460, 60)) { new Text { Value = "Ranked", Style = Theme.Title } });
        var card = RaidCard.Build("Card", out screen.raidCard);
        card.Place(At.Middle(0, -40, RaidCard.Width, RaidCard.Height));
        panel.Add(card);
        return Frame("Ranked", screen);
    }

    public override void OnShow()
    {
        Tracking.TrackEvent("SCREEN_Raid_Select_Displayed");
        SocialManager.OnELOChanged.Subscribe(this, Update);
        GameManager.OnStateChange.Subscribe(this, Leave);
        UpdateAvailablePlayDatas();
    }

    public override void OnHide()
    {
        SocialManager.OnELOChanged.Unsubscribe(Update);
        GameManager.OnStateChange.Unsubscribe(Leave);
    }

    public void UpdateAvailablePlayDatas()
    {
        // Among equals the last one counts.
        var best = playDatas.OrderBy(playData => playData.minimumElo).LastOrDefault(playData => playData.minimumElo <= SocialManager.Instance!.elo);
        if (best != null) raidCard.SetRaid(best);
    }

    void Update(int before, int after) => UpdateAvailablePlayDatas();

    void Leave(GameManager.State state)
    {
        if (state == GameManager.State.Game) Hide();
    }
}
