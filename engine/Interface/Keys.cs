namespace Draskel.Engine;

public static class Keys
{
    /// Went down in this frame.
    public static bool Down(Key key) => false;
    public static bool Held(Key key) => false;

    /// "Horizontal" or "Vertical": -1, 0 or 1 from the letter and arrow keys; 0 while a text field has the focus.
    public static float Axis(string name) => 0;

    internal static void Read(Input input) { }
}
