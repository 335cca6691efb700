/*
 * Builds the panel's row for one member of DebugOptions and links it to DebugOptions.Current by
 * reflection. The constructor picks a button or an editor, and the editor's builder leaves behind
 * in _refresh how its display is renewed. Input goes through the Value setter, which writes the
 * option and then announces the change. Refresh goes the other way and shows the option's present
 * value.
 */
using System.ComponentModel;
using System.Globalization;
using System.Reflection;
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>One option in the panel: a button for a method, and for a property an editor that suits its type.</summary>
internal sealed class DebugOptionRow
{
    private const float Step = 64, Field = 200;

    private readonly MemberInfo _member;
    /// <summary>
    /// Does nothing until an editor replaces it, so Refresh also works on the row of a method.
    /// </summary>
    private Action _refresh = static () => { };

    public DebugOptionRow(MemberInfo member)
    {
        // Has to come first, because Editor reads the member through Property.
        _member = member;
        var name = member.GetCustomAttribute<DisplayNameAttribute>()?.DisplayName ?? member.Name;
        var label = new Text { Value = name, Style = Theme.Body, Align = Corner.Left };
        Node = member is MethodInfo
            ? new(member.Name) { new Button { Caption = name, Clicked = { Run } } }
            : new(member.Name) { new Plate(PlateStyle.Field), new UiRect("Name", At.Full(20, 0, 20, 0)) { label }, Editor() };
        Node.Add(new FadeGroup { Interactable = DebugOptions.IsOnOffer(member) });
        Refresh();
    }

    public UiRect Node { get; }

    private PropertyInfo Property => (PropertyInfo)_member;
    private double Number => Convert.ToDouble(Value, CultureInfo.InvariantCulture);
    /// <summary>
    /// Floats get at most three decimals and a point in every culture: 0.12345 becomes "0.123", and
    /// 2 stays "2".
    /// </summary>
    private string Written => Value is float number ? number.ToString("0.###", CultureInfo.InvariantCulture) : $"{Value}";

    private object Value
    {
        get => Property.GetValue(DebugOptions.Current)!;
        set
        {
            // The value must have the property's exact type, since a boxed 5 doesn't equal a boxed
            // 5f. The change is announced even if nothing was written, as after an entry that
            // isn't a number.
            if (!value.Equals(Value)) Property.SetValue(DebugOptions.Current, value);
            DebugOptions.Current.OnPropertyChanged(_member.Name);
        }
    }

    public void Refresh() => _refresh();

    private void Run()
    {
        ((MethodInfo)_member).CreateDelegate<Action>(DebugOptions.Current)();
        // The method may have removed this row, for instance by closing the panel.
        if (Node.Alive()) DebugOptions.Current.OnPropertyChanged(_member.Name);
    }

    /// <summary>
    /// The order matters: a property without a setter is only shown, whatever its type. What is
    /// neither bool nor enum is treated as a number.
    /// </summary>
    private UiRect Editor() => !Property.CanWrite ? Shown()
        : Property.PropertyType == typeof(bool) ? Switch()
        : Property.PropertyType.IsEnum ? Choice()
        : Typed();

    private UiRect Shown()
    {
        var text = new Text { Style = Theme.Caption, Align = Corner.Right };
        _refresh = () => text.Value = Written;
        return new("Value", At.Full(200, 0, 20, 0)) { text };
    }

    private UiRect Switch()
    {
        var toggle = new Toggle { On = (bool)Value };
        toggle.Changed.Subscribe(toggle, on => Value = on);
        _refresh = () => toggle.On = (bool)Value;
        return new("Value", At.Full(0, 0, 12, 0)) { toggle };
    }

    private UiRect Choice()
    {
        var text = new Text { Style = Theme.Caption, Wraps = false };
        var all = Enum.GetValues(Property.PropertyType);
        _refresh = () => text.Value = Written;
        // Adding the length keeps the index from going negative, so the choice wraps round. With
        // three values, back from 0 gives (0 - 1 + 3) % 3 = 2, and on from 2 gives 0.
        return Stepper(text, Icon.ChevronLeft, Icon.ChevronRight,
            by => Value = all.GetValue((Array.IndexOf(all, Value) + by + all.Length) % all.Length)!);
    }

    private UiRect Typed()
    {
        var field = new TextInput();
        var step = _member.GetCustomAttribute<DebugOptions.IncrementAttribute>()?.Step ?? 1;
        // Text that isn't a finite number sets the present number again.
        field.EndEdit.Subscribe(field, text =>
            SetNumber(double.TryParse(text, CultureInfo.InvariantCulture, out var number) && double.IsFinite(number) ? number : Number));
        _refresh = () => field.Value = Written;
        return Stepper(field, Icon.Minus, Icon.Plus, by => SetNumber(Number + by * step));
    }

    private void SetNumber(double number)
    {
        var range = _member.GetCustomAttribute<DebugOptions.NumberRangeAttribute>() ?? new(int.MinValue, int.MaxValue);
        // Clamping comes before the conversion, which would throw on a number too large for the
        // type. For whole numbers ChangeType rounds halves to the even one: 2.5 becomes 2.
        Value = Convert.ChangeType(Math.Clamp(number, range.Min, range.Max), Property.PropertyType, CultureInfo.InvariantCulture);
    }

    /// <summary>
    /// The whole is 200 + 2 * 64 + 8 = 336 wide. The buttons pass -1 and 1, and the caller decides
    /// what a step means.
    /// </summary>
    private static UiRect Stepper(Graphic middle, int less, int more, Action<int> step) => new("Value", At.Right(-174, 0, Field + 2 * Step + 8, 60))
    {
        new UiRect("Less", At.Left(Step / 2, 0, Step, 60)) { new Button { Icon = less, Clicked = { () => step(-1) } } },
        new UiRect("Field", At.Size(Field, 56)) { middle },
        new UiRect("More", At.Right(-Step / 2, 0, Step, 60)) { new Button { Icon = more, Clicked = { () => step(1) } } },
    };
}
