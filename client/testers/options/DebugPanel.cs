using System.ComponentModel;
using System.Reflection;
using System.Text.RegularExpressions;
using Draskel.Engine.Widgets;
using Component = Draskel.Engine.Component;

namespace Draskel.Client;

/// <summary>Shows all options for testers, a tab for each group.</summary>
public sealed class DebugPanel : Component
{
    const float Width = 1500, Height = 952, Inner = Width - 2 * Panels.Margin, Gap = 12, RowHeight = 68;
    const string Others = "<b>OTHERS</b>";

    static readonly string[] groups =
    [
        DebugOptions.CheatCategory, DebugOptions.DebugCategory, DebugOptions.ConfigCategory, DebugOptions.QuickPlayCategory,
        DebugOptions.SpawnCategory, DebugOptions.CategorySave, Others,
    ];

    static Node? shown;
    static int lastTab;

    readonly List<DebugOptionRow> rows = [];
    TabController tabs = null!;

    public static bool IsShown => shown.Alive();

    public static void Show()
    {
        if (!IsShown) Scenes.Add(shown = new DebugPanel().Build());
    }

    public static void Hide() => shown.OrNone()?.Destroy();

    public static void Toggle()
    {
        if (IsShown) Hide();
        else Show();
    }

    protected override void OnEnabled() => DebugOptions.Current.PropertyChanged += OnChanged;
    protected override void OnDisabled() => DebugOptions.Current.PropertyChanged -= OnChanged;

    protected override void OnStarted()
    {
        tabs.OnTabChange.Subscribe(this, tab => lastTab = Array.FindIndex(tabs.TabButtonPairs, pair => pair.Tab == tab));
        tabs.SelectTab(lastTab);
    }

    /// <summary>Refreshes all rows: one option often changes another.</summary>
    void OnChanged(object? sender, PropertyChangedEventArgs e) => rows.ForEach(row => row.Refresh());

    UiRect Build()
    {
        var panel = Panels.Titled("For testers", Width, Height, Hide);
        var buttons = new UiRect("Tabs", At.Top(0, -Panels.Top - 32, Inner, 64)) { new Row { Spacing = Gap } };
        panel.Add(buttons);
        tabs = new() { TabButtonPairs = [.. groups.Select(group => AddTab(group, buttons, panel))] };
        var ground = new UiRect("Ground", At.Full()) { new Plate(Ground.Dim), new Button { Clicked = { Hide }, TakesRing = false } };
        return new("Debug options", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Tools, IsScreen = true }, this, tabs, ground, panel,
        };
    }

    TabController.TabButtonPair AddTab(string group, UiRect buttons, UiRect panel)
    {
        // The button's caption is the group's name without its colour, which couldn't be read on the orange of the chosen tab.
        var button = new TabControllerButton { Caption = Regex.Replace(group, "<.*?>", ""), Style = ButtonStyle.Tool };
        buttons.Add(new UiRect(button.Caption, At.Size((Inner + Gap) / groups.Length - Gap, 64)) { button });

        var tab = new Tab();
        var page = new UiRect($"{button.Caption} options", At.Full(Panels.Margin, Panels.Top + 88, Panels.Margin, Panels.Margin))
        {
            tab, new Grid { CellSize = new((Inner - Gap) / 2, RowHeight), Spacing = new(Gap, 6), Columns = 2 },
        };
        foreach (var member in MembersOf(group))
        {
            // An option whose `Sort` is a multiple of 100 begins a new line. So a number stands beside the button that uses it.
            if (PriorityOf(member) is > 0 and var priority && priority % 100 == 0 && page.Children.Count % 2 == 1) page.Add(new UiRect());
            rows.Add(new(member));
            page.Add(rows[^1].Node);
        }
        panel.Add(page);
        return new(button, tab);
    }

    static IEnumerable<MemberInfo> MembersOf(string group) => typeof(DebugOptions)
        .GetMembers(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        .Where(member => member is PropertyInfo || member is MethodInfo { IsSpecialName: false } method && method.GetParameters() is [])
        .Where(member => (member.GetCustomAttribute<CategoryAttribute>()?.Category ?? Others) == group)
        .OrderBy(member => (PriorityOf(member), member is MethodInfo));

    static int PriorityOf(MemberInfo member) => member.GetCustomAttribute<DebugOptions.SortAttribute>()?.Priority ?? 0;
}
