namespace Draskel.Client;

/// <summary>All raids to choose from.</summary>
public sealed class RaidSelectionScreen : UIScreen
{
    private const int Columns = 3;

    /// <summary>How far the cards are apart. There is also some room around all of them, for their shadows.</summary>
    private const float Gap = 24;
    private const float Width = Columns * (RaidCard.Width + Gap) + Gap + 8;

    private readonly ScrollArea _scroll = new() { Clamped = true };
    private readonly List<RaidCard> _selectedPlayDataDisplays = [];

    public IReadOnlyList<RaidCard> RaidCards => _selectedPlayDataDisplays;
    public override bool CanClose => true;

    private static PlayData[] Offered => GameManager.Instance!.PlayDataInfo.AvailablePlayData;

    public static UiRect Build()
    {
        RaidSelectionScreen screen = null!;
        screen = new()
        {
            Content = Panels.Titled("Where to?", Width, 884, () => screen.Hide()), Overlay = new(),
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
            cards.Add(RaidCard.Build(raid.RaidId, out var card));
            _selectedPlayDataDisplays.Add(card);
        }
        var list = new UiRect("List", At.Size(Width - 8, rows * (RaidCard.Height + Gap))) { cards };
        Content.Add(new UiRect("View", At.Full(4, Panels.Top - Gap / 2, 4, 16)) { _scroll, new ScrollBar(), list });
    }

    public override void OnShow()
    {
        for (var i = 0; i < Offered.Length; i++) _selectedPlayDataDisplays[i].SetRaid(Offered[i]);
        var current = Array.IndexOf(Offered, GameManager.Instance!.PlayDataInfo.CurrentPlayData);
        if (current >= 0) _scroll.ScrollTo(_selectedPlayDataDisplays[current].Rectangle);
        RaidCard.OnRaidSelected.Subscribe(this, SelectRaid);
        if (Scenes.Find<SelectedPlayDataDisplay>() is { } display) display.NotificationDotController.NotificationCount = 0;
    }

    public override void OnHide() => RaidCard.OnRaidSelected.Unsubscribe(SelectRaid);

    public void SelectRaid(PlayData selectedPlayData)
    {
        SelectedPlayDataDisplay.Choose(selectedPlayData);
        Hide();
    }
}
