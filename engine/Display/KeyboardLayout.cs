using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// What is printed on the player's keys. The game knows keys by their place, named as on an English keyboard:
/// whoever walks with W A S D there has Z Q S D under the same fingers in France.
static unsafe partial class KeyboardLayout
{
    const string User = "user32.dll";
    const uint CoreKeyboard = 0x100, PlaceToKey = 1, KeyToLetter = 2, AccentAlone = 0x80000000;

    /// The X server counts keys from here.
    const int FirstOfServer = 8;

    /// The letters of each row, and the number of the first one's place.
    static readonly (int First, string Letters)[] rows = [(16, "QWERTYUIOP"), (30, "ASDFGHJKL"), (44, "ZXCVBNM")];

    /// Only those that aren't named as they are printed.
    public static void Read(Dictionary<Key, string> printed)
    {
        printed.Clear();
        try
        {
            if (OperatingSystem.IsWindows())
                Fill(printed, static place => MapVirtualKey(MapVirtualKey((uint)place, PlaceToKey), KeyToLetter) & ~AccentAlone);
            else if (OperatingSystem.IsLinux()) AskServer(printed);
        }
        catch (Exception e) when (e is DllNotFoundException or EntryPointNotFoundException)
        {
            // Then they are called as on an English one.
        }
    }

    /// Over a line of its own, as an older one remembers the keyboard that was there before.
    static void AskServer(Dictionary<Key, string> printed)
    {
        var display = X11.Open();
        if (display == 0) return;
        var state = stackalloc byte[32];
        var group = XkbGetState(display, CoreKeyboard, state) == 0 ? state[0] : 0;
        Fill(printed, place => (uint)XkbKeycodeToKeysym(display, (byte)(place + FirstOfServer), group, 0));
        _ = X11.Close(display);
    }

    /// Where the letters are Greek or Russian, the English ones are printed beside them.
    static void Fill(Dictionary<Key, string> printed, Func<int, uint> letterAt)
    {
        foreach (var (first, letters) in rows)
            for (var i = 0; i < letters.Length; i++)
                if (letterAt(first + i) is > ' ' and <= 'ÿ' and var letter && char.ToUpperInvariant((char)letter) is var name && name != letters[i])
                    printed[Key.A + (letters[i] - 'A')] = name.ToString();
    }

    [LibraryImport(X11.Library)]
    private static partial int XkbGetState(nint display, uint device, byte* state);

    [LibraryImport(X11.Library)]
    private static partial nuint XkbKeycodeToKeysym(nint display, byte key, int group, int level);

    [LibraryImport(User, EntryPoint = "MapVirtualKeyW")]
    private static partial uint MapVirtualKey(uint code, uint way);
}
