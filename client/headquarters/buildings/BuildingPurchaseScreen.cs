namespace Draskel.Client;

/// <summary>Shows what a building is for, and what it still needs. There is nothing to buy: the building opens by itself.</summary>
public sealed class BuildingPurchaseScreen : UIScreen
{
    UiRect? panel;
    Building building = null!;
    Action? onClose;

    public override bool CanClose => true;

    public static UiRect Build()
    {
        var screen = new BuildingPurchaseScreen { _content = new("Content", At.Full()), _overlay = new() { Darkens = false } };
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
        (this.building, this.onClose) = (building, onClose);
        panel?.Destroy();
        _content.Add(panel = BuildingPanel.Build(building.Name, "face/jess", "Jess", building.description, Needs(), Leave));
    }

    public override void OnShow() { }
    public override void OnHide() { }

    void Leave()
    {
        onClose?.Invoke();
        Hide();
    }

    BuildingPanel.Need[] Needs()
    {
        var level = $"Level {LevelManager.Instance!.CurrentLevelDisplay}";
        return
        [
            .. building.UnlockRequirements.Where(static need => need is not Requirement_ProgressStory)
                .Select(need => new BuildingPanel.Need(need.GetDescription(), need.IsMet() ? "Done" : level, need.IsMet())),
            .. building.StoryStep is { Length: > 0 } step ? [new BuildingPanel.Need(step, "", false)] : (BuildingPanel.Need[])[],
        ];
    }
}
