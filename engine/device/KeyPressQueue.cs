namespace Draskel.Engine;

/// <summary>Hands presses of keys to the game, some of them a few frames late, so that none is lost: at a low frame rate a key may go down twice within one
/// frame.</summary>
public sealed class KeyPressQueue
{
    private readonly List<Key> _waiting = [], _before = [];
    private bool _isEnterTaken;

    /// <summary>Whether the player has pressed F11, or Alt and Enter, to switch between a window and the full screen. Call this before <c>Sort</c>: it removes
    /// that Enter from the keys for as long as it is held, so that it presses nothing in the game.</summary>
    public bool TakeFullScreenKeys(HashSet<Key> keys, List<Key> struck)
    {
        var takesEnter = _isEnterTaken || keys.Contains(Key.Alt) || struck.Contains(Key.Alt);
        _isEnterTaken = takesEnter && keys.Remove(Key.Enter);
        var isAsked = takesEnter && struck.RemoveAll(static key => key == Key.Enter) > 0;
        return isAsked || struck.Contains(Key.F11);
    }

    /// <summary><c>keys</c>: the keys that are down now; afterwards, those that are down for this frame. <c>struck</c>: the keys that have gone down since the
    /// last frame, in order. <c>isTyping</c>: a text field reads the letters, so their presses are dropped here. If they waited for a later frame, they would
    /// press buttons once the player has left the field, as F presses "Play".</summary>
    public void Sort(HashSet<Key> keys, List<Key> struck, bool isTyping = false)
    {
        if (isTyping && !keys.Contains(Key.Control) && !struck.Contains(Key.Control))
            struck.RemoveAll(static key => key is >= Key.A and <= Key.Z or Key.Shift);
        _waiting.AddRange(struck);
        foreach (var key in _waiting) keys.Remove(key);

        var heard = 0;
        while (heard < _waiting.Count && IsNext(_waiting[heard])) keys.Add(_waiting[heard++]);
        _waiting.RemoveRange(0, heard);
        _before.Clear();
        _before.AddRange(keys);

        // A key that is struck again has to be up for a frame first. Keys that move through a menu come one by one:
        // "down, down, Enter" means the third row.
        bool IsNext(Key key)
        {
            if (_before.Contains(key) || keys.Contains(key)) return false;
            return heard == 0 || !IsStep(key) && !IsStep(_waiting[heard - 1]);
        }
    }

    private static bool IsStep(Key key) => key is Key.Up or Key.Down or Key.Left or Key.Right or Key.Tab or Key.Enter or Key.Escape;
}
