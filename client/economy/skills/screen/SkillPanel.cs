namespace Draskel.Client;

/// <summary>One tree or track on the screen: its cards side by side, in a list that goes sideways.</summary>
public abstract class SkillPanel : Component
{
    public const float Spacing = 60, PaddingLeft = 80, Height = 500;

    private readonly List<SkillTreeUpgradeUI> _upgradesUI = [];
    private UpgradeTree? _shown;

    protected ScrollArea List { get; } = new() { Horizontal = true, Vertical = false };
    protected ScrollRectFocus Focus { get; private set; } = null!;

    public required UpgradeTree.TypeSkillTree Type { get; init; }
    public required SkillTreeUpgradeDetailsUI DetailsUI { get; init; }

    /// <summary>The player is looking at the panel.</summary>
    public bool IsOpen { get; private set; }

    public IReadOnlyList<SkillTreeUpgradeUI> Cards => _upgradesUI;

    /// <summary>The first card whose skill isn't learnt yet.</summary>
    protected SkillTreeUpgradeUI? First => _upgradesUI.Find(static card => card.CurrentUpgrade.UpgradeLink.CurrentLevel <= 0);

    protected bool HasDetails => _upgradesUI.Exists(static card => card.IsChosen);

    protected abstract UpgradeTree? Current { get; }

    public UiRect Dress()
    {
        Focus = new() { ScrollRect = List };
        var place = new At(Corner.Left, Corner.Right, new(0, 30), new(0, Height));
        return new UiRect($"{Type}", place) { this, List, Focus, new UiRect("Nothing yet") }.Inactive();
    }

    /// <summary>Null: no card has this id.</summary>
    public SkillTreeUpgradeUI? GetUIUpgrade(string id) => _upgradesUI.Find(card => card.CurrentUpgrade.IdUpgrade == id);

    public void Show()
    {
        // Puts skills to use that were finished since the last visit. This comes first, so that the cards already show it.
        Current?.Open();
        Bind();

        // Updates the cards: they show what a skill does for the character, who may not have existed when they were built.
        foreach (var card in _upgradesUI) card.UpdateState();
        DetailsUI.HideDirectly();
        Node.Active = IsOpen = true;
        OnShown();
    }

    public void Hide()
    {
        Current?.Close();
        Node.Active = IsOpen = false;
    }

    /// <summary>Builds the cards again if the tree was replaced, which happens whenever a save is loaded.</summary>
    public void Bind()
    {
        if (Current is not { } tree || tree == _shown) return;
        _shown = tree;
        _upgradesUI.Clear();
        Node.DestroyChildren();
        Node.Add(BuildContent(tree));
    }

    public void UnlockALL() => Current?.UnlockAllUpgrades();

    protected SkillTreeUpgradeUI Card(TimedUpgrade upgrade)
    {
        var card = new SkillTreeUpgradeUI { CurrentUpgrade = upgrade };
        _upgradesUI.Add(card);
        return card;
    }

    /// <summary>Builds the content that the list moves.</summary>
    protected abstract UiRect BuildContent(UpgradeTree tree);

    protected virtual void OnShown() { }

    protected override void OnCreated() => SkillTreeUpgradeUI.OnUpgradeClicked.Subscribe(this, card =>
    {
        if (IsOpen && _upgradesUI.Contains(card)) DetailsUI.ShowBeside(card);
    });
}
