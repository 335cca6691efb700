namespace Draskel.Client;

/// <summary>All raids to choose from.</summary>
public sealed class RaidSelectionScreen : UIScreen
{
    const int Columns = 3;

    /// <summary>How far the cards are apart. There is also some room around all of them, for their shadows.</summary>
    const float Gap = 24;
    const float Width = Columns * (RaidCard.Width + Gap) + Gap + 8;

    readonly ScrollArea scroll = new() { Clamped = true };
    readonly List<RaidCard> _selectedPlayDataDisplays = [];

    public IReadOnlyList<RaidCard> RaidCards => _selectedPlayDataDisplays;
    public override bool CanClose => true;

    static PlayData[] Offered => GameManager.Instance!.PlayDataInfo.availablePlayDatas;

    public static UiRect Build()
    {
        RaidSelectionScreen screen = null!;
        screen = new()
        {
            _content = Panels.Titled("Where to?", Width, 884, () => screen.Hide()), _overlay = new(),
            TypeScreen = ScreenType.SelectRaid, AnimationType = Animation.Slide,
        };
        return Frame("Raids", screen);
    }

    public override void InitScreen()
    {
        var rows = (Offered.Length + Columns - 1) / Columns;
        var cards = new UiRect("Cards", At.Full(Gap, Gap / 2, Gap, Gap / 2))
        {
            new Grid { CellSize = new(RaidCard.Width, RaidCard.Height), Spacing = new(Gap), Columns = Columns },
        };
        foreach (var raid in Offered)
        {
            cards.Add(RaidCard.Build(raid.id, out var card));
            _selectedPlayDataDisplays.Add(card);
        }
        var list = new UiRect("List", At.Size(Width - 8, rows * (RaidCard.Height + Gap))) { cards };
        _content.Add(new UiRect("View", At.Full(4, Panels.Top - Gap / 2, 4, 16)) { scroll, new ScrollBar(), list });
    }

    public override void OnShow()
    {
        for (var i = 0; i < Offered.Length; i++) _selectedPlayDataDisplays[i].SetRaid(Offered[i]);
        var current = Array.IndexOf(Offered, GameManager.Instance!.PlayDataInfo.currentPlayData);
        if (current >= 0) scroll.ScrollTo(_selectedPlayDataDisplays[current].Rectangle);
        RaidCard.OnRaidSelected.Subscribe(this, SelectRaid);
        if (Scenes.Find<SelectedPlayDataDisplay>() is { } display) display._notificationDotController.notificationCount = 0;
    }

    public override void OnHide() => RaidCard.OnRaidSelected.Unsubscribe(SelectRaid);

    public void SelectRaid(PlayData selectedPlayData)
    {
        SelectedPlayDataDisplay.Choose(selectedPlayData);
        Hide();
    }
}
