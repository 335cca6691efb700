using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows all skills: the player's own track, and the trees of his stash and of the shop.</summary>
public sealed class SkillTreeScreen : UIScreen
{
    private const float TabWidth = 120, TabHeight = 64;

    private static readonly (UpgradeTree.TypeSkillTree Type, int Icon)[] Tabs =
    [
        (UpgradeTree.TypeSkillTree.Player, Icon.Person), (UpgradeTree.TypeSkillTree.StashPlayer, Icon.Box),
        (UpgradeTree.TypeSkillTree.Shop, Icon.Shop),
    ];

    private readonly SkillTreeUpgradeDetailsUI _details = new();
    private readonly List<TabControllerButton> _buttons = [];
    private readonly List<NotificationDotController> _dots = [];
    private SkillPanel? _shown;

    public override bool CanClose => true;
    public SkillTreeUI[] SkillTreeUIs { get; private set; } = [];
    public SkillTreeLinearUI[] SkillTreeLinearUIs { get; private set; } = [];
    public SkillTreeUpgradeDetailsUI Details => _details;

    /// <summary>The panel that the player is looking at.</summary>
    public SkillPanel? Shown => _shown;

    public static UiRect Build()
    {
        var screen = new SkillTreeScreen
        {
            Content = new("Content", At.Full()), TypeScreen = ScreenType.SkillTreeScreen, FillsWindow = true,
        };
        var room = MenuBackdrop.Build("Skills", screen.Hide, light: new(-300, 120));
        screen.SkillTreeLinearUIs = [new() { Type = UpgradeTree.TypeSkillTree.Player, DetailsUI = screen._details }];
        screen.SkillTreeUIs =
        [
            new() { Type = UpgradeTree.TypeSkillTree.StashPlayer, DetailsUI = screen._details },
            new() { Type = UpgradeTree.TypeSkillTree.Shop, DetailsUI = screen._details },
        ];
        for (var i = 0; i < Tabs.Length; i++) room.Add(screen.Tab(i));
        foreach (var panel in screen.Panels) room.Add(panel.Dress());
        room.Add(new UiRect("So far", At.BottomLeft(670, 188, SkillTotals.Width, SkillTotals.Height)) { new SkillTotals() });
        room.Add(screen._details.Dress());
        screen.Content.Add(room);
        return Frame("Skills", screen);
    }

    /// <summary>Builds the cards before the screen opens, since they take a moment.</summary>
    public override void InitScreen()
    {
        foreach (var panel in Panels) panel.Bind();
        foreach (var dot in _dots) dot.Initialize();
        UpdateDots();
    }

    public override void OnShow() => Tracking.TrackEvent("HQ_Skills_Opened");

    /// <summary>Hides the open panel, too. From then on, a skill that is finished waits until the player opens its panel again.</summary>
    public override void OnHide()
    {
        _details.HideDirectly();
        _shown?.Hide();
    }

    /// <summary>Opens the skills. A player who comes from his stash sees the stash's tree. Others see the tree in which a skill is ready, or the player's own
    /// track.</summary>
    public override void Show()
    {
        if (ScreenToDisplayWhenHide is { TypeScreen: ScreenType.StashScreen }) Show(UpgradeTree.TypeSkillTree.StashPlayer);
        else if (FindWaiting() is { } skill) Show(skill);
        else ShowPlayerSkillTree();
    }

    /// <summary>Opens the tree that holds this skill. If the skill is ready, it counts from now on.</summary>
    public void Show(TimedUpgrade skill)
    {
        var type = SkillTreeManager.Instance!.Skills.All.First(tree => tree.All.Contains(skill)).Type;
        if (type == UpgradeTree.TypeSkillTree.Player) ShowPlayerSkillTree();
        else Show(type);
    }

    /// <summary>Opens the stash's tree, or the shop's.</summary>
    public void Show(UpgradeTree.TypeSkillTree typeToDisplay)
    {
        Turn(GetUI(typeToDisplay));
        base.Show();
    }

    public void ShowLinear(UpgradeTree.TypeSkillTree typeToDisplay)
    {
        base.Show();
        Turn(GetUILinear(typeToDisplay));
    }

    public void ShowPlayerSkillTree() => ShowLinear(UpgradeTree.TypeSkillTree.Player);

    public SkillTreeUI? GetUI(UpgradeTree.TypeSkillTree type) => Find(SkillTreeUIs, type);
    public SkillTreeLinearUI? GetUILinear(UpgradeTree.TypeSkillTree type) => Find(SkillTreeLinearUIs, type);

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, UpdateDots);

    /// <summary>A skill that is ready. If there are several, the last one in <c>All</c> counts: the player's own track comes last there.</summary>
    private static TimedUpgrade? FindWaiting() =>
        SkillTreeManager.Instance?.Skills.All.SelectMany(static tree => tree.All).LastOrDefault(static skill => skill.Waits);

    private IEnumerable<SkillPanel> Panels => [.. SkillTreeLinearUIs, .. SkillTreeUIs];

    private static T? Find<T>(T[] panels, UpgradeTree.TypeSkillTree type) where T : SkillPanel
    {
        if (Array.Find(panels, panel => panel.Type == type) is { } found) return found;
        Log.Error($"SkillTreeUI not found ({type})");
        return null;
    }

    private UiRect Tab(int place)
    {
        var (type, icon) = Tabs[place];
        var button = new TabControllerButton { Icon = icon };
        var dot = new NotificationDotController { ShowCount = false };
        button.OnClick.Subscribe(this, _ => Turn(Panels.First(panel => panel.Type == type)));
        _buttons.Add(button);
        _dots.Add(dot);
        return new($"{type}", At.TopLeft(76 + (place + .5f) * TabWidth, -190 - TabHeight / 2, TabWidth - 8, TabHeight))
        {
            button,
            new UiRect("New", At.TopRight(-6, -4, 36, 32)) { new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Lifted }, dot },
        };
    }

    private void Turn(SkillPanel? panel)
    {
        if (panel == null) return;
        foreach (var other in Panels)
            if (other != panel && other.IsOpen) other.Hide();
        for (var i = 0; i < Tabs.Length; i++)
            _buttons[i].Style = Tabs[i].Type == panel.Type ? Engine.Widgets.ButtonStyle.Next : Engine.Widgets.ButtonStyle.Tool;
        if (_shown != panel || !panel.IsOpen) panel.Show();
        _shown = panel;
        UpdateDots();
    }

    /// <summary>Marks the tabs in which a skill is ready, or can be learnt now.</summary>
    private void UpdateDots()
    {
        if (SkillTreeManager.Instance is not { Skills: { } skills }) return;
        for (var i = 0; i < Tabs.Length; i++)
        {
            var tree = skills.All.First(tree => tree.Type == Tabs[i].Type);
            _dots[i].NotificationCount = tree.All.Any(static upgrade => upgrade.Waits || upgrade.CanUpgrade(out _)) ? 1 : 0;
        }
    }
}
