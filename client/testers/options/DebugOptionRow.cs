using System.ComponentModel;
using System.Globalization;
using System.Reflection;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>One option in the panel: a button for a method, and for a property an editor that suits its type.</summary>
sealed class DebugOptionRow
{
    const float Step = 64, Field = 200;

    readonly MemberInfo member;
    Action refresh = static () => { };

    public DebugOptionRow(MemberInfo member)
    {
        this.member = member;
        var name = member.GetCustomAttribute<DisplayNameAttribute>()?.DisplayName ?? member.Name;
        var label = new Text { Value = name, Style = Theme.Body, Align = Corner.Left };
        Node = member is MethodInfo
            ? new(member.Name) { new Button { Caption = name, Clicked = { Run } } }
            : new(member.Name) { new Plate(Ground.Field), new UiRect("Name", At.Full(20, 0, 20, 0)) { label }, Editor() };
        Node.Add(new FadeGroup { Interactable = DebugOptions.IsOnOffer(member) });
        Refresh();
    }

    public UiRect Node { get; }

    PropertyInfo Property => (PropertyInfo)member;
    double Number => Convert.ToDouble(Value, CultureInfo.InvariantCulture);
    string Written => Value is float number ? number.ToString("0.###", CultureInfo.InvariantCulture) : $"{Value}";

    object Value
    {
        get => Property.GetValue(DebugOptions.Current)!;
        set
        {
            if (!value.Equals(Value)) Property.SetValue(DebugOptions.Current, value);
            DebugOptions.Current.OnPropertyChanged(member.Name);
        }
    }

    public void Refresh() => refresh();

    void Run()
    {
        ((MethodInfo)member).CreateDelegate<Action>(DebugOptions.Current)();
        if (Node.Alive()) DebugOptions.Current.OnPropertyChanged(member.Name);
    }

    UiRect Editor() => !Property.CanWrite ? Shown()
        : Property.PropertyType == typeof(bool) ? Switch()
        : Property.PropertyType.IsEnum ? Choice()
        : Typed();

    UiRect Shown()
    {
        var text = new Text { Style = Theme.Caption, Align = Corner.Right };
        refresh = () => text.Value = Written;
        return new("Value", At.Full(200, 0, 20, 0)) { text };
    }

    UiRect Switch()
    {
        var toggle = new Toggle { On = (bool)Value };
        toggle.Changed.Subscribe(toggle, on => Value = on);
        refresh = () => toggle.On = (bool)Value;
        return new("Value", At.Full(0, 0, 12, 0)) { toggle };
    }

    UiRect Choice()
    {
        var text = new Text { Style = Theme.Caption, Wraps = false };
        var all = Enum.GetValues(Property.PropertyType);
        refresh = () => text.Value = Written;
        return Stepper(text, Icon.ChevronLeft, Icon.ChevronRight,
            by => Value = all.GetValue((Array.IndexOf(all, Value) + by + all.Length) % all.Length)!);
    }

    UiRect Typed()
    {
        var field = new TextInput();
        var step = member.GetCustomAttribute<DebugOptions.IncrementAttribute>()?.Step ?? 1;
        field.EndEdit.Subscribe(field, text =>
            SetNumber(double.TryParse(text, CultureInfo.InvariantCulture, out var number) && double.IsFinite(number) ? number : Number));
        refresh = () => field.Value = Written;
        return Stepper(field, Icon.Minus, Icon.Plus, by => SetNumber(Number + by * step));
    }

    void SetNumber(double number)
    {
        var range = member.GetCustomAttribute<DebugOptions.NumberRangeAttribute>() ?? new(int.MinValue, int.MaxValue);
        Value = Convert.ChangeType(Math.Clamp(number, range.Min, range.Max), Property.PropertyType, CultureInfo.InvariantCulture);
    }

    static UiRect Stepper(Graphic middle, int less, int more, Action<int> step) => new("Value", At.Right(-174, 0, Field + 2 * Step + 8, 60))
    {
        new UiRect("Less", At.Left(Step / 2, 0, Step, 60)) { new Button { Icon = less, Clicked = { () => step(-1) } } },
        new UiRect("Field", At.Size(Field, 56)) { middle },
        new UiRect("More", At.Right(-Step / 2, 0, Step, 60)) { new Button { Icon = more, Clicked = { () => step(1) } } },
    };
}
