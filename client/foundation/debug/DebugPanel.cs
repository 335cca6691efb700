/*
 * Builds a full-screen list from the public instance members of DebugOptions that carry a Category
 * attribute, found by reflection, so a newly marked member gets its row without a change here.
 * Show puts one panel into the scene; Build groups the members, Line turns a method into a button
 * and a property into a labelled row, and Editor picks the control by the property's type. Number
 * fields and read-only texts are entered in values through Keep, and while the panel is enabled,
 * PropertyChanged writes them anew.
 */
using System.ComponentModel;
using System.Globalization;
using System.Reflection;
using Draskel.Engine.Themes;
using Draskel.Engine.Widgets;
using Component = Draskel.Engine.Component;

namespace Draskel.Client;

/// Shows all options for testers. It opens when the upper left corner is held.
public sealed class DebugPanel : Component
{
    const float Width = 900, RowHeight = 64;

    static Node? shown;

    readonly List<(string Property, Action Refresh)> values = [];

    public static void Show()
    {
        // Hide destroys the panel but leaves the reference in shown, so the test is whether the
        // node still lives, not whether it was ever set.
        if (shown.Alive()) return;
        var panel = new DebugPanel();
        Scenes.Add(shown = panel.Build());
    }

    public static void Hide() => shown.OrNone()?.Destroy();

    protected override void OnEnabled() => DebugOptions.Current.PropertyChanged += OnChanged;
    protected override void OnDisabled() => DebugOptions.Current.PropertyChanged -= OnChanged;

    void OnChanged(object? sender, PropertyChangedEventArgs e)
    {
        foreach (var (property, refresh) in values)
            if (property == e.PropertyName) refresh();
    }

    UiRect Build()
    {
        var rows = new UiRect("Rows", At.Size(Width - 40, 0)) { new Row { Vertical = true, Spacing = 8 }, new Fitter() };
        var members = typeof(DebugOptions).GetMembers(BindingFlags.Public | BindingFlags.Instance)
            .Where(member => member.GetCustomAttribute<CategoryAttribute>() != null)
            .GroupBy(member => member.GetCustomAttribute<CategoryAttribute>()!.Category);
        foreach (var group in members)
        {
            rows.Add(new UiRect(group.Key, At.Size(Width - 40, RowHeight)) { new Text { Value = group.Key, Style = Theme.Label } });
            // Members without a SortAttribute count as 0, so -1 puts a member before them and 5
            // after them; equal ones keep the order in which reflection gave them.
            foreach (var member in group.OrderBy(member => member.GetCustomAttribute<SortAttribute>()?.Priority ?? 0)) rows.Add(Line(member));
        }

        var close = new Button { Icon = Icon.Cross, Style = ButtonStyle.Tool };
        close.Clicked.Subscribe(this, Hide);
        return new UiRect("Debug options", At.Full())
        {
            new Canvas { SortingOrder = 450 }, this,
            new UiRect("Panel", At.Middle(0, 0, Width, 1000))
            {
                new Plate(),
                new UiRect("Title", At.TopLeft(340, -52, 600, 60)) { new Text { Value = "For testers", Style = Theme.Title, Align = Corner.Left } },
                new UiRect("Close", At.TopRight(-56, -52, 72, 64)) { close },
                new UiRect("View", At.Full(20, 100, 20, 20)) { new Scroll(), new ScrollBar(), rows },
            },
        };
    }

    UiRect Line(MemberInfo member)
    {
        var name = member.GetCustomAttribute<DisplayNameAttribute>()?.DisplayName ?? member.Name;
        var line = new UiRect(member.Name, At.Size(Width - 40, RowHeight));
        if (member is MethodInfo method)
        {
            var button = new Button { Caption = name };
            // Invoke passes no arguments, so a marked method must have no parameters.
            button.Clicked.Subscribe(this, () => method.Invoke(DebugOptions.Current, null));
            line.Add(button);
            return line;
        }

        // A marked member that isn't a method has to be a property: a Category on an event would
        // make this cast throw while the panel is being built.
        var property = (PropertyInfo)member;
        line.Add(new Plate(Ground.Field));
        line.Add(new UiRect("Name", At.Full(20, 0, 420, 0)) { new Text { Value = name, Style = Theme.Body, Align = Corner.Left } });
        line.Add(Editor(property));
        return line;
    }

    UiRect Editor(PropertyInfo property)
    {
        var options = DebugOptions.Current;
        if (property.PropertyType == typeof(bool))
        {
            var toggle = new Toggle { On = (bool)property.GetValue(options)! };
            toggle.Changed.Subscribe(this, on => property.SetValue(options, on));
            return new("Value", At.Full(0, 0, 12, 0)) { toggle };
        }

        if (!property.CanWrite)
        {
            var text = new Text { Style = Theme.Caption, Align = Corner.Right };
            Keep(property.Name, () => text.Value = $"{property.GetValue(options)}");
            return new("Value", At.Full(440, 0, 20, 0)) { text };
        }

        var field = new TextInput();
        Keep(property.Name, () => field.Value = Convert.ToString(property.GetValue(options), CultureInfo.InvariantCulture) ?? "");
        field.EndEdit.Subscribe(this, text =>
        {
            // The point is the decimal sign whatever the device's language. ChangeType rounds for
            // whole-number properties, so "7.6" sets an int to 8; text that isn't a number sets
            // nothing.
            if (double.TryParse(text, CultureInfo.InvariantCulture, out var number)) property.SetValue(options, Convert.ChangeType(number, property.PropertyType, CultureInfo.InvariantCulture));
            // Reads the property back, so that the field shows what is really held after rounding
            // or refused text.
            field.Value = Convert.ToString(property.GetValue(options), CultureInfo.InvariantCulture) ?? "";
        });
        return new("Value", At.Right(-170, 0, 320, 56)) { field };
    }

    void Keep(string property, Action refresh)
    {
        // The event tells only of later changes, so the first value has to be written here.
        refresh();
        values.Add((property, refresh));
    }
}
