namespace Draskel.Client;

/// <summary>Shows what a building is for, and what it still needs. There is nothing to buy: the building opens by itself.</summary>
public sealed class BuildingPurchaseScreen : UIScreen
{
    private UiRect? _panel;
    private Building _building = null!;
    private Action? _onClose;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new BuildingPurchaseScreen { Content = new("Content", At.Full()), Overlay = new() { Darkens = false } };
        return Frame("Building", screen);
    }

    public static void Show(Building building, Action? onClose = null)
    {
        if (UIManager.Instance?.GetScreen<BuildingPurchaseScreen>() is not { } screen) return;
        screen.Setup(building, onClose);
        screen.Show();
    }

    public static void Explain(string id)
    {
        if (BuildingsManager.Instance?.Buildings.Here.FirstOrDefault(building => building.Id == id) is { } building) Show(building);
    }

    public void Setup(Building building, Action? onClose)
    {
        (_building, _onClose) = (building, onClose);
        _panel?.Destroy();
        Content.Add(_panel = BuildingPanel.Build(building.Name, "face/jess", "Jess", building.Description, Needs(), Leave));
    }

    public override void OnShow() { }
    public override void OnHide() { }

    private void Leave()
    {
        _onClose?.Invoke();
        Hide();
    }

    private BuildingPanel.Need[] Needs()
    {
        var level = $"Level {LevelManager.Instance!.CurrentLevelDisplay}";
        return
        [
            .. _building.UnlockRequirements.Where(static need => need is not RequirementProgressStory)
                .Select(need => new BuildingPanel.Need(need.GetDescription(), need.IsMet() ? "Done" : level, need.IsMet())),
            .. _building.StoryStep is { Length: > 0 } step ? [new BuildingPanel.Need(step, "", false)] : (BuildingPanel.Need[])[],
        ];
    }
}
