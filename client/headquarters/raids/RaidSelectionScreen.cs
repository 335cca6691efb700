namespace Draskel.Client;

/// All raids to choose from.
public sealed class RaidSelectionScreen : UIScreen
{
    const int Columns = 3;

    /// Also around the cards, for their shadows.
    const float Gap = 24;
    const float Width = Columns * (RaidCard.Width + Gap) + Gap + 8;

    readonly Scroll scroll = new() { Clamped = true };
    RaidCard[] _selectedPlayDataDisplays = [];

    public IReadOnlyList<RaidCard> RaidCards => _selectedPlayDataDisplays;
    public override bool CanClose => true;

    public static UiRect Build(int count)
    {
        RaidSelectionScreen screen = null!;
        screen = new()
        {
            _content = Panels.Titled("Where to?", Width, 884, () => screen.Hide()), _overlay = new(),
            TypeScreen = ScreenType.SelectRaid, AnimationType = Animation.Slide, _selectedPlayDataDisplays = new RaidCard[count],
        };
        var rows = (count + Columns - 1) / Columns;
        var cards = new UiRect("Cards", At.Full(Gap, Gap / 2, Gap, Gap / 2))
        {
            new Grid { CellSize = new(RaidCard.Width, RaidCard.Height), Spacing = new(Gap), Columns = Columns },
        };
        for (var i = 0; i < count; i++) cards.Add(RaidCard.Build($"Card {i}", out screen._selectedPlayDataDisplays[i]));
        var list = new UiRect("List", At.Size(Width - 8, rows * (RaidCard.Height + Gap))) { cards };
        screen._content.Add(new UiRect("View", At.Full(4, Panels.Top - Gap / 2, 4, 16)) { screen.scroll, new ScrollBar(), list });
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
