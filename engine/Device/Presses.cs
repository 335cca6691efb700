namespace Draskel.Engine;

/// Lets no press of a key fall between two frames: on a busy machine one may go down twice in a frame.
public sealed class Presses
{
    readonly List<Key> waiting = [], before = [];
    bool isEnterTaken;

    /// F11 fills the screen, and Alt with Enter as well, as elsewhere: that Enter must press nothing in the game, however long it is held.
    /// To be asked before they are sorted.
    public bool AskForOtherSize(HashSet<Key> keys, List<Key> struck)
    {
        var takesEnter = isEnterTaken || keys.Contains(Key.Alt) || struck.Contains(Key.Alt);
        isEnterTaken = takesEnter && keys.Remove(Key.Enter);
        var isAsked = takesEnter && struck.RemoveAll(static key => key == Key.Enter) > 0;
        return isAsked || struck.Contains(Key.F11);
    }

    /// Keys: those that are down now; afterwards, those that this frame hears of.
    /// Struck: what has gone down since the last frame, in order.
    /// Typing: a text field reads the letters, large ones with Shift. Those that wait would press a button when it is left: with F, "Play".
    /// So would an Enter that waits behind them.
    public void Sort(HashSet<Key> keys, List<Key> struck, bool isTyping = false)
    {
        if (isTyping && !keys.Contains(Key.Control) && !struck.Contains(Key.Control))
            struck.RemoveAll(static key => key is >= Key.A and <= Key.Z or Key.Shift);
        waiting.AddRange(struck);
        foreach (var key in waiting) keys.Remove(key);

        var heard = 0;
        while (heard < waiting.Count && IsNext(waiting[heard])) keys.Add(waiting[heard++]);
        waiting.RemoveRange(0, heard);
        before.Clear();
        before.AddRange(keys);

        // One that is struck again has to be up for a frame. What moves through a menu comes one by one:
        // "down, down, Enter" means the third row.
        bool IsNext(Key key) => !before.Contains(key) && !keys.Contains(key) && (heard == 0 || !IsStep(key) && !IsStep(waiting[heard - 1]));
    }

    static bool IsStep(Key key) => key is Key.Up or Key.Down or Key.Left or Key.Right or Key.Tab or Key.Enter or Key.Escape;
}
