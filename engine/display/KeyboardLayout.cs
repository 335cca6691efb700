using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// <summary>What is printed on the player's keys. The game knows keys by their place, named as on an English keyboard: on a French one, W A S D are labelled Z Q S D.</summary>
internal static unsafe partial class KeyboardLayout
{
    private const string User = "user32.dll";
    private const uint CoreKeyboard = 0x100, PlaceToKey = 1, KeyToLetter = 2, AccentAlone = 0x80000000;

    /// <summary>The X server's number for a key is the number of the key's place plus this.</summary>
    private const int FirstOfServer = 8;

    /// <summary>The rows of letters on an English keyboard. <c>First</c>: the number of the place of the row's first key.</summary>
    private static readonly (int First, string Letters)[] Rows = [(16, "QWERTYUIOP"), (30, "ASDFGHJKL"), (44, "ZXCVBNM")];

    /// <summary>Fills <c>printed</c> with the labels that differ from the keys' names.</summary>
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
            // Without the system's library, keys are named as on an English keyboard.
        }
    }

    /// <summary>Reads the labels from the X server. Each call opens a new connection: an older one would still report the keyboard layout that was set
    /// before.</summary>
    private static void AskServer(Dictionary<Key, string> printed)
    {
        var display = X11.Open();
        if (display == 0) return;
        var state = stackalloc byte[32];
        var group = XkbGetState(display, CoreKeyboard, state) == 0 ? state[0] : 0;
        Fill(printed, place => (uint)XkbKeycodeToKeysym(display, (byte)(place + FirstOfServer), group, 0));
        _ = X11.Close(display);
    }

    /// <summary>Adds the labels that differ from the English ones. Greek and Russian letters are skipped: on such keyboards the English letters are printed
    /// beside them.</summary>
    private static void Fill(Dictionary<Key, string> printed, Func<int, uint> letterAt)
    {
        foreach (var (first, letters) in Rows)
            for (var i = 0; i < letters.Length; i++)
            {
                var letter = letterAt(first + i);
                if (letter is <= ' ' or > 'ÿ') continue;
                var label = char.ToUpperInvariant((char)letter);
                if (label != letters[i]) printed[Key.A + (letters[i] - 'A')] = label.ToString();
            }
    }

    [LibraryImport(X11.Library)]
    private static partial int XkbGetState(nint display, uint device, byte* state);

    [LibraryImport(X11.Library)]
    private static partial nuint XkbKeycodeToKeysym(nint display, byte key, int group, int level);

    [LibraryImport(User, EntryPoint = "MapVirtualKeyW")]
    private static partial uint MapVirtualKey(uint code, uint way);
}
