namespace Draskel.Client;

/// One tree or track on the screen: its cards side by side, in a list that goes sideways.
public abstract class SkillPanel : Component
{
    public const float Spacing = 60, PaddingLeft = 80, Height = 500;

    readonly List<SkillTreeUpgradeUI> _upgradesUI = [];
    UpgradeTree? shown;

    protected Scroll List { get; } = new() { Horizontal = true, Vertical = false };
    protected ScrollRect_Focus Focus { get; private set; } = null!;

    public required UpgradeTree.TypeSkillTree Type { get; init; }
    public required SkillTreeUpgradeDetailsUI _detailsUI { get; init; }

    /// The player is looking at it.
    public bool IsOpen { get; private set; }

    public IReadOnlyList<SkillTreeUpgradeUI> Cards => _upgradesUI;

    /// The first that isn't learnt yet.
    protected SkillTreeUpgradeUI? First => _upgradesUI.Find(static card => card.CurrentUpgrade.UpgradeLink.CurrentLevel <= 0);

    protected bool HasDetails => _upgradesUI.Exists(static card => card.IsChosen);

    protected abstract UpgradeTree? Current { get; }

    public UiRect Dress()
    {
        Focus = new() { scrollRect = List };
        var place = new At(Corner.Left, Corner.Right, new(0, 30), new(0, Height));
        return new UiRect($"{Type}", place) { this, List, Focus, new UiRect("Nothing yet") }.Inactive();
    }

    /// None for an id that no card has.
    public SkillTreeUpgradeUI? GetUIUpgrade(string id) => _upgradesUI.Find(card => card.CurrentUpgrade.IDUpgrade == id);

    public void Show()
    {
        // What was built meanwhile counts before anybody watches for news.
        Current?.Open();
        Bind();

        // They tell what a skill makes of the character, who wasn't there when they last looked.
        foreach (var card in _upgradesUI) card.UpdateState();
        _detailsUI.HideDirectly();
        Node.Active = IsOpen = true;
        OnShown();
    }

    public void Hide()
    {
        Current?.Close();
        Node.Active = IsOpen = false;
    }

    /// After each load there is another tree.
    public void Bind()
    {
        if (Current is not { } tree || tree == shown) return;
        shown = tree;
        _upgradesUI.Clear();
        Node.DestroyChildren();
        Node.Add(Lay(tree));
    }

    public void UnlockALL() => Current?.UnlockAllUpgrades();

    protected SkillTreeUpgradeUI Card(TimedUpgrade upgrade)
    {
        var card = new SkillTreeUpgradeUI { CurrentUpgrade = upgrade };
        _upgradesUI.Add(card);
        return card;
    }

    /// What the list moves.
    protected abstract UiRect Lay(UpgradeTree tree);

    protected virtual void OnShown() { }

    protected override void OnCreated() => SkillTreeUpgradeUI.OnUpgradeClicked.Subscribe(this, card =>
    {
        if (IsOpen && _upgradesUI.Contains(card)) _detailsUI.ShowBeside(card);
    });
}
