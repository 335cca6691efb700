namespace Draskel.Engine;

public static class Keys
{
    // A key that is held strikes again after this long, and then so often.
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

    /// Went down in this frame, and no button has heard it.
    /// While a text field has the focus all keys are its own, but for F1 to F12.
    public static bool Down(Key key) => Held(key) && !before[(int)key];
    public static bool Held(Key key) => held[(int)key] && !used[(int)key] && !IsTyped(key);

    /// Off while arrows and Tab steer something in the world: they move no ring through the interface then.
    public static bool MoveRing { get; set; } = true;

    /// What the player has led the ring to: for keys this is what lies under the mouse for others.
    public static Control? Pointed => FocusRing.Pointed;

    /// For what the mouse has chosen: whoever goes on with keys finds the ring there.
    public static void GoOnFrom(Control control) => Canvas.Around(control.Node)!.Ringed = control;

    /// What was typed there is done: the next letter is a key again.
    public static void Leave(TextInput field, Control next)
    {
        GoOnFrom(next);
        if (FocusRing.Ringed == field) FocusRing.PutOn(next, stays: true);
    }

    /// As key caps show it, and as it is printed on the player's own key.
    public static string NameOf(Key key) => printed.TryGetValue(key, out var name) ? name : names[(int)key];

    /// "Horizontal" or "Vertical": -1, 0 or 1 from the letter and arrow keys; 0 while a text field has the focus.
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

    /// The press has done its work: until it is lifted, nobody else hears of the key.
    internal static void Use(Key key) => used[(int)key] = true;
    internal static bool IsUsed(Key key) => used[(int)key];

    /// Went down in this frame. For typing, like the next one.
    internal static bool Starts(Key key) => held[(int)key] && !before[(int)key];

    /// Went down, or repeats itself because it is held.
    internal static bool Strikes(Key key)
    {
        if (!held[(int)key]) return false;
        if (!before[(int)key]) return true;
        if (Clock.SinceStart < strikesAt[(int)key]) return false;
        strikesAt[(int)key] = Clock.SinceStart + RepeatsEvery;
        return true;
    }

    /// Control and the key on which this letter is printed. Together with Alt it types a letter on many keyboards.
    internal static bool Orders(string letter)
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
