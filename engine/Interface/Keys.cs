namespace Draskel.Engine;

public static class Keys
{
    // A key that is held strikes again after this long, and then so often.
    const double RepeatsAfter = .4, RepeatsEvery = .04;

    static readonly int count = Enum.GetValues<Key>().Length;
    static readonly bool[] held = new bool[count], before = new bool[count];
    static readonly double[] strikesAt = new double[count];

    /// Went down in this frame. While a text field has the focus all keys are its own, but for F1 to F12.
    public static bool Down(Key key) => held[(int)key] && !before[(int)key] && !IsTyped(key);
    public static bool Held(Key key) => held[(int)key] && !IsTyped(key);

    /// "Horizontal" or "Vertical": -1, 0 or 1 from the letter and arrow keys; 0 while a text field has the focus.
    public static float Axis(string name)
    {
        if (TextInput.HasKeys) return 0;
        return name switch
        {
            "Horizontal" => Way(Key.D, Key.Right) - Way(Key.A, Key.Left),
            "Vertical" => Way(Key.W, Key.Up) - Way(Key.S, Key.Down),
            _ => throw new ArgumentException($"There is no axis \"{name}\", only \"Horizontal\" and \"Vertical\"."),
        };
    }

    internal static bool IsDown(Key key) => held[(int)key];

    /// Went down, or repeats itself because it is held. For typing.
    internal static bool Strikes(Key key)
    {
        if (!held[(int)key]) return false;
        if (!before[(int)key]) return true;
        if (Clock.SinceStart < strikesAt[(int)key]) return false;
        strikesAt[(int)key] = Clock.SinceStart + RepeatsEvery;
        return true;
    }

    internal static void Read(WindowInput input)
    {
        held.CopyTo(before, 0);
        Array.Clear(held);
        foreach (var key in input.Keys)
        {
            held[(int)key] = true;
            if (!before[(int)key]) strikesAt[(int)key] = Clock.SinceStart + RepeatsAfter;
        }
    }

    internal static void Reset() => Array.Clear(held);

    static int Way(Key one, Key other) => held[(int)one] || held[(int)other] ? 1 : 0;

    static bool IsTyped(Key key) => TextInput.HasKeys && key is (< Key.F1 or > Key.F12);
}
