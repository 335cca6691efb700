using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>Shows all skills: the player's own track, and the trees of his stash and of the shop.</summary>
public sealed class SkillTreeScreen : UIScreen
{
    const float TabWidth = 120, TabHeight = 64;

    static readonly (UpgradeTree.TypeSkillTree Type, int Icon)[] tabs =
    [
        (UpgradeTree.TypeSkillTree.Player, Icon.Person), (UpgradeTree.TypeSkillTree.StashPlayer, Icon.Box),
        (UpgradeTree.TypeSkillTree.Shop, Icon.Shop),
    ];

    readonly SkillTreeUpgradeDetailsUI details = new();
    readonly List<TabControllerButton> buttons = [];
    readonly List<NotificationDotController> dots = [];
    SkillPanel? shown;

    public override bool CanClose => true;
    public SkillTreeUI[] SkillTreeUIs { get; private set; } = [];
    public SkillTreeLinearUI[] SkillTreeLinearUIs { get; private set; } = [];
    public SkillTreeUpgradeDetailsUI Details => details;

    /// <summary>The panel that the player is looking at.</summary>
    public SkillPanel? Shown => shown;

    public static UiRect Build()
    {
        var screen = new SkillTreeScreen
        {
            _content = new("Content", At.Full()), TypeScreen = ScreenType.SkillTreeScreen, FillsWindow = true,
        };
        var room = MenuBackdrop.Build("Skills", screen.Hide, light: new(-300, 120));
        screen.SkillTreeLinearUIs = [new() { Type = UpgradeTree.TypeSkillTree.Player, _detailsUI = screen.details }];
        screen.SkillTreeUIs =
        [
            new() { Type = UpgradeTree.TypeSkillTree.StashPlayer, _detailsUI = screen.details },
            new() { Type = UpgradeTree.TypeSkillTree.Shop, _detailsUI = screen.details },
        ];
        for (var i = 0; i < tabs.Length; i++) room.Add(screen.Tab(i));
        foreach (var panel in screen.Panels) room.Add(panel.Dress());
        room.Add(new UiRect("So far", At.BottomLeft(670, 188, SkillTotals.Width, SkillTotals.Height)) { new SkillTotals() });
        room.Add(screen.details.Dress());
        screen._content.Add(room);
        return Frame("Skills", screen);
    }

    /// <summary>Builds the cards before the screen opens, since they take a moment.</summary>
    public override void InitScreen()
    {
        foreach (var panel in Panels) panel.Bind();
        foreach (var dot in dots) dot.Initialize();
        UpdateDots();
    }

    public override void OnShow() => Tracking.TrackEvent("HQ_Skills_Opened");

    /// <summary>Hides the open panel, too. From then on, a skill that is finished waits until the player opens its panel again.</summary>
    public override void OnHide()
    {
        details.HideDirectly();
        shown?.Hide();
    }

    /// <summary>Opens the skills. A player who comes from his stash sees the stash's tree. Others see the tree in which a skill is ready, or the player's own
    /// track.</summary>
    public override void Show()
    {
        if (ScreenToDisplayWhenHide is { TypeScreen: ScreenType.StashScreen }) Show(UpgradeTree.TypeSkillTree.StashPlayer);
        else if (FindWaiting() is { Type: not UpgradeTree.TypeSkillTree.Player and var type }) Show(type);
        else ShowPlayerSkilltree();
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

    public void ShowPlayerSkilltree() => ShowLinear(UpgradeTree.TypeSkillTree.Player);

    public SkillTreeUI? GetUI(UpgradeTree.TypeSkillTree type) => Find(SkillTreeUIs, type);
    public SkillTreeLinearUI? GetUILinear(UpgradeTree.TypeSkillTree type) => Find(SkillTreeLinearUIs, type);

    protected override void OnCreated() => SkillTreeManager.OnChanged.Subscribe(this, UpdateDots);

    /// <summary>A tree in which a skill is ready. If there are several, the last one in <c>All</c> counts: the player's own track comes last there.</summary>
    static UpgradeTree? FindWaiting() => SkillTreeManager.Instance?.Skills.All.LastOrDefault(static tree => tree.All.Any(static upgrade => upgrade.Waits));

    IEnumerable<SkillPanel> Panels => [.. SkillTreeLinearUIs, .. SkillTreeUIs];

    static T? Find<T>(T[] panels, UpgradeTree.TypeSkillTree type) where T : SkillPanel
    {
        if (Array.Find(panels, panel => panel.Type == type) is { } found) return found;
        Log.Error($"SkillTreeUI not found ({type})");
        return null;
    }

    UiRect Tab(int place)
    {
        var (type, icon) = tabs[place];
        var button = new TabControllerButton { Icon = icon };
        var dot = new NotificationDotController { showCount = false };
        button.OnClick.Subscribe(this, _ => Turn(Panels.First(panel => panel.Type == type)));
        buttons.Add(button);
        dots.Add(dot);
        return new($"{type}", At.TopLeft(76 + (place + .5f) * TabWidth, -190 - TabHeight / 2, TabWidth - 8, TabHeight))
        {
            button,
            new UiRect("New", At.TopRight(-6, -4, 36, 32)) { new Canvas { OverrideSorting = true, SortingOrder = SortingOrders.Lifted }, dot },
        };
    }

    void Turn(SkillPanel? panel)
    {
        if (panel == null) return;
        foreach (var other in Panels)
            if (other != panel && other.IsOpen) other.Hide();
        for (var i = 0; i < tabs.Length; i++)
            buttons[i].Style = tabs[i].Type == panel.Type ? Engine.Widgets.ButtonStyle.Next : Engine.Widgets.ButtonStyle.Tool;
        if (shown != panel || !panel.IsOpen) panel.Show();
        shown = panel;
        UpdateDots();
    }

    /// <summary>Marks the tabs in which a skill is ready, or can be learnt now.</summary>
    void UpdateDots()
    {
        if (SkillTreeManager.Instance is not { Skills: { } skills }) return;
        for (var i = 0; i < tabs.Length; i++)
        {
            var tree = skills.All.First(tree => tree.Type == tabs[i].Type);
            dots[i].notificationCount = tree.All.Any(static upgrade => upgrade.Waits || upgrade.CanUpgrade(out _)) ? 1 : 0;
        }
    }
}
