namespace Draskel.Engine;

public static class Keys
{
    // How long a key is held until it strikes again, and how long it takes from then on to the next strike. Seconds.
    const double RepeatsAfter = .4, RepeatsEvery = .04;

    static readonly int count = Enum.GetValues<Key>().Length;
    static readonly bool[] held = new bool[count], before = new bool[count], used = new bool[count];
    static readonly double[] strikesAt = new double[count];
    static readonly string[] names = [.. Enum.GetValues<Key>().Select(static key => key switch
    {
        Key.Escape => "Esc",
        >= Key.D0 and <= Key.D9 => $"{key - Key.D0}",
        _ => $"{key}",
    })];
    static IReadOnlyDictionary<Key, string> printed = new Dictionary<Key, string>();

    /// <summary>Whether the key went down in this frame, and neither a button nor the focus ring has used it. While a text field has the focus, this is true
    /// for F1 to F12 only.</summary>
    public static bool Down(Key key) => Held(key) && !before[(int)key];
    public static bool Held(Key key) => held[(int)key] && !used[(int)key] && !IsTyped(key);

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
    public static string NameOf(Key key) => printed.TryGetValue(key, out var name) ? name : names[(int)key];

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

    internal static bool IsDown(Key key) => held[(int)key];

    /// <summary>Marks the press of a key as used: until the key is lifted, <c>Down</c> and <c>Held</c> are false for it.</summary>
    internal static void Use(Key key) => used[(int)key] = true;
    internal static bool IsUsed(Key key) => used[(int)key];

    /// <summary>Whether the key went down in this frame. Unlike <c>Down</c>, this also counts keys that a text field reads or a button has used.</summary>
    internal static bool Starts(Key key) => held[(int)key] && !before[(int)key];

    /// <summary>Whether the key went down in this frame, or repeats its press because it is held. Works for text fields, too.</summary>
    internal static bool Strikes(Key key)
    {
        if (!held[(int)key]) return false;
        if (!before[(int)key]) return true;
        if (Clock.SinceStart < strikesAt[(int)key]) return false;
        strikesAt[(int)key] = Clock.SinceStart + RepeatsEvery;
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
        printed = input.Printed;
        held.CopyTo(before, 0);
        Array.Clear(held);
        foreach (var key in input.Keys)
        {
            held[(int)key] = true;
            if (!before[(int)key]) strikesAt[(int)key] = Clock.SinceStart + RepeatsAfter;
        }
        for (var i = 0; i < count; i++) used[i] &= held[i];
    }

    internal static void Reset()
    {
        Array.Clear(held);
        Array.Clear(used);
        MoveRing = true;
    }

    static int Way(Key one, Key other) => Held(one) || Held(other) ? 1 : 0;

    static bool IsTyped(Key key) => TextInput.HasKeys && key is (< Key.F1 or > Key.F12);
}
