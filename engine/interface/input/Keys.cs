namespace Draskel.Engine;

public static class Keys
{
    // How long a key is held until it strikes again, and how long it takes from then on to the next strike. Seconds.
    private const double RepeatsAfter = .4, RepeatsEvery = .04;

    private static readonly int Count = Enum.GetValues<Key>().Length;
    private static readonly bool[] HeldKeys = new bool[Count], Before = new bool[Count], Used = new bool[Count];
    private static readonly double[] StrikesAt = new double[Count];
    private static readonly string[] Names = [.. Enum.GetValues<Key>().Select(static key => key switch
    {
        Key.Escape => "Esc",
        >= Key.D0 and <= Key.D9 => $"{key - Key.D0}",
        _ => $"{key}",
    })];
    private static IReadOnlyDictionary<Key, string> _printed = new Dictionary<Key, string>();

    /// <summary>Whether the key went down in this frame, and neither a button nor the focus ring has used it. While a text field has the focus, this is true
    /// for F1 to F12 only.</summary>
    public static bool Down(Key key) => Held(key) && !Before[(int)key];
    public static bool Held(Key key) => HeldKeys[(int)key] && !Used[(int)key] && !IsTyped(key);

    /// <summary>False while arrows and Tab steer something in the world: then they don't move the focus ring through the interface.</summary>
    public static bool MoveRing { get; set; } = true;

    /// <summary>The control in the focus ring. For keys, it is what the control under the cursor is for a mouse. Null: the ring is hidden, or has put itself on
    /// the first control of a screen without being asked to.</summary>
    public static Control? Pointed => FocusRing.Pointed;

    /// <summary>For a control that the player has chosen with the mouse: if he goes on with keys, the focus ring begins there.</summary>
    public static void GoOnFrom(Control control) => Canvas.Around(control.Node)!.Ringed = control;

    /// <summary>Moves the focus ring from a text field to <c>next</c> when the player is done with the field. Otherwise, the next letter that he types would go
    /// into the field again.</summary>
    public static void Leave(TextInput field, Control next)
    {
        GoOnFrom(next);
        if (FocusRing.Ringed == field) FocusRing.PutOn(next, stays: true);
    }

    /// <summary>The name that key caps show: what is printed on the player's own key, if that is known.</summary>
    public static string NameOf(Key key) => _printed.TryGetValue(key, out var name) ? name : Names[(int)key];

    /// <summary>"Horizontal" or "Vertical": -1, 0 or 1 from the letter and arrow keys; 0 while a text field has the focus.</summary>
    public static float Axis(string name)
    {
        return name switch
        {
            "Horizontal" => Way(Key.D, Key.Right) - Way(Key.A, Key.Left),
            "Vertical" => Way(Key.W, Key.Up) - Way(Key.S, Key.Down),
            _ => throw new ArgumentException($"There is no axis \"{name}\", only \"Horizontal\" and \"Vertical\"."),
        };
    }

    internal static bool IsDown(Key key) => HeldKeys[(int)key];

    /// <summary>Marks the press of a key as used: until the key is lifted, <c>Down</c> and <c>Held</c> are false for it.</summary>
    internal static void Use(Key key) => Used[(int)key] = true;
    internal static bool IsUsed(Key key) => Used[(int)key];

    /// <summary>Whether the key went down in this frame. Unlike <c>Down</c>, this also counts keys that a text field reads or a button has used.</summary>
    internal static bool Starts(Key key) => HeldKeys[(int)key] && !Before[(int)key];

    /// <summary>Whether the key went down in this frame, or repeats its press because it is held. Works for text fields, too.</summary>
    internal static bool Strikes(Key key)
    {
        if (!HeldKeys[(int)key]) return false;
        if (!Before[(int)key]) return true;
        if (Clock.SinceStart < StrikesAt[(int)key]) return false;
        StrikesAt[(int)key] = Clock.SinceStart + RepeatsEvery;
        return true;
    }

    /// <summary>Whether the player presses Control and the key with this letter. False with Alt: on many keyboards, Control and Alt together type a
    /// letter.</summary>
    internal static bool IsShortcut(string letter)
    {
        if (!IsDown(Key.Control) || IsDown(Key.Alt)) return false;
        for (var key = Key.A; key <= Key.Z; key++)
            if (NameOf(key) == letter) return Strikes(key);
        return false;
    }

    internal static void Read(WindowInput input)
    {
        _printed = input.Printed;
        HeldKeys.CopyTo(Before, 0);
        Array.Clear(HeldKeys);
        foreach (var key in input.Keys)
        {
            HeldKeys[(int)key] = true;
            if (!Before[(int)key]) StrikesAt[(int)key] = Clock.SinceStart + RepeatsAfter;
        }
        for (var i = 0; i < Count; i++) Used[i] &= HeldKeys[i];
    }

    internal static void Reset()
    {
        Array.Clear(HeldKeys);
        Array.Clear(Used);
        MoveRing = true;
    }

    private static int Way(Key one, Key other) => Held(one) || Held(other) ? 1 : 0;

    private static bool IsTyped(Key key) => TextInput.HasKeys && key is (< Key.F1 or > Key.F12);
}
