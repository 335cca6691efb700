using System.ComponentModel;
using System.Reflection;
using System.Text.RegularExpressions;
using Draskel.Engine.Widgets;
using Component = Draskel.Engine.Component;

namespace Draskel.Client;

/// <summary>Shows all options for testers, a tab for each group.</summary>
public sealed class DebugPanel : Component
{
    private const float Width = 1500, Height = 952, Inner = Width - 2 * Panels.Margin, Gap = 12, RowHeight = 68;
    private const string Others = "<b>OTHERS</b>";

    private static readonly string[] Groups =
    [
        DebugOptions.CheatCategory, DebugOptions.DebugCategory, DebugOptions.ConfigCategory, DebugOptions.QuickPlayCategory,
        DebugOptions.SpawnCategory, DebugOptions.CategorySave, Others,
    ];

    private static Node? _shown;
    private static int _lastTab;

    private readonly List<DebugOptionRow> _rows = [];
    private TabController _tabs = null!;

    public static bool IsShown => _shown.Alive();

    public static void Show()
    {
        if (!IsShown) Scenes.Add(_shown = new DebugPanel().Build());
    }

    public static void Hide() => _shown.OrNone()?.Destroy();

    public static void Toggle()
    {
        if (IsShown) Hide();
        else Show();
    }

    protected override void OnEnabled() => DebugOptions.Current.PropertyChanged += OnChanged;
    protected override void OnDisabled() => DebugOptions.Current.PropertyChanged -= OnChanged;

    protected override void OnStarted()
    {
        _tabs.OnTabChange.Subscribe(this, tab => _lastTab = Array.FindIndex(_tabs.TabButtonPairs, pair => pair.Tab == tab));
        _tabs.SelectTab(_lastTab);
    }

    /// <summary>Refreshes all rows: one option often changes another.</summary>
    private void OnChanged(object? sender, PropertyChangedEventArgs e) => _rows.ForEach(row => row.Refresh());

    private UiRect Build()
    {
        var panel = Panels.Titled("For testers", Width, Height, Hide);
        var buttons = new UiRect("Tabs", At.Top(0, -Panels.Top - 32, Inner, 64)) { new Row { Spacing = Gap } };
        panel.Add(buttons);
        _tabs = new() { TabButtonPairs = [.. Groups.Select(group => AddTab(group, buttons, panel))] };
        var ground = new UiRect("Ground", At.Full()) { new Plate(PlateStyle.Dim), new Button { Clicked = { Hide }, TakesRing = false } };
        return new("Debug options", At.Full())
        {
            new Canvas { SortingOrder = SortingOrders.Tools, IsScreen = true }, this, _tabs, ground, panel,
        };
    }

    private TabController.TabButtonPair AddTab(string group, UiRect buttons, UiRect panel)
    {
        // The button's caption is the group's name without its colour, which couldn't be read on the orange of the chosen tab.
        var button = new TabControllerButton { Caption = Regex.Replace(group, "<.*?>", ""), Style = ButtonStyle.Tool };
        buttons.Add(new UiRect(button.Caption, At.Size((Inner + Gap) / Groups.Length - Gap, 64)) { button });

        var tab = new Tab();
        var page = new UiRect($"{button.Caption} options", At.Full(Panels.Margin, Panels.Top + 88, Panels.Margin, Panels.Margin))
        {
            tab, new Grid { CellSize = new((Inner - Gap) / 2, RowHeight), Spacing = new(Gap, 6), Columns = 2 },
        };
        foreach (var member in MembersOf(group))
        {
            // An option whose `Sort` is a multiple of 100 begins a new line. So a number stands beside the button that uses it.
            if (PriorityOf(member) is > 0 and var priority && priority % 100 == 0 && page.Children.Count % 2 == 1) page.Add(new UiRect());
            _rows.Add(new(member));
            page.Add(_rows[^1].Node);
        }
        panel.Add(page);
        return new(button, tab);
    }

    private static IEnumerable<MemberInfo> MembersOf(string group) => typeof(DebugOptions)
        .GetMembers(BindingFlags.Public | BindingFlags.Instance | BindingFlags.DeclaredOnly)
        .Where(member => member is PropertyInfo || member is MethodInfo { IsSpecialName: false } method && method.GetParameters() is [])
        .Where(member => (member.GetCustomAttribute<CategoryAttribute>()?.Category ?? Others) == group)
        .OrderBy(member => (PriorityOf(member), member is MethodInfo));

    private static int PriorityOf(MemberInfo member) => member.GetCustomAttribute<DebugOptions.SortAttribute>()?.Priority ?? 0;
}
