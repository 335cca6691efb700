using System.Runtime.InteropServices;

namespace Draskel.Engine.Display;

/// <summary>What is printed on the player's keys. The game knows keys by their place, named as on an English keyboard: on a French one, W A S D are labelled Z Q S D.</summary>
internal static unsafe partial class KeyboardLayout
{
    private const string User = "user32.dll";
    private const uint CoreKeyboard = 0x100, PlaceToKey = 1, KeyToLetter = 2, AccentAlone = 0x80000000;

    /// <summary>The X server's number for a key is the number of the key's place plus this.</summary>
    private const int FirstOfServer = 8;

    private const string Mac = "/System/Library/Frameworks/Carbon.framework/Carbon";
    private const string MacObjects = "/System/Library/Frameworks/CoreFoundation.framework/CoreFoundation";
    private const ushort Displayed = 3;
    private const uint WithoutAccents = 1;

    /// <summary>The numbers that macOS has for the places in <c>Rows</c>, from the first row's first key on. 0xFF: a place between two rows.</summary>
    private static readonly byte[] PlacesOnMac =
    [
        12, 13, 14, 15, 17, 16, 32, 34, 31, 35, 0xFF, 0xFF, 0xFF, 0xFF,
        0, 1, 2, 3, 5, 4, 38, 40, 37, 0xFF, 0xFF, 0xFF, 0xFF, 0xFF,
        6, 7, 8, 9, 11, 45, 46,
    ];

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
            else if (OperatingSystem.IsMacOS()) AskMac(printed);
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

    private static void AskMac(Dictionary<Key, string> printed)
    {
        var source = TISCopyCurrentKeyboardLayoutInputSource();
        if (source == 0) return;
        var layout = TISGetInputSourceProperty(source, *(nint*)NativeLibrary.GetExport(NativeLibrary.Load(Mac), "kTISPropertyUnicodeKeyLayoutData"));
        if (layout != 0)
        {
            var (letters, keyboard) = (CFDataGetBytePtr(layout), LMGetKbdType());
            Fill(printed, place =>
            {
                uint accent = 0;
                char letter;
                return UCKeyTranslate(letters, PlacesOnMac[place - Rows[0].First], Displayed, 0, keyboard, WithoutAccents, &accent, 1, out var count, &letter) == 0
                    && count == 1 ? letter : 0u;
            });
        }
        CFRelease(source);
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

    [LibraryImport(Mac)]
    private static partial nint TISCopyCurrentKeyboardLayoutInputSource();

    [LibraryImport(Mac)]
    private static partial nint TISGetInputSourceProperty(nint source, nint name);

    [LibraryImport(MacObjects)]
    private static partial nint CFDataGetBytePtr(nint data);

    [LibraryImport(Mac)]
    private static partial byte LMGetKbdType();

    [LibraryImport(Mac)]
    private static partial int UCKeyTranslate(
        nint layout, ushort key, ushort action, uint modifiers, uint keyboard, uint options, uint* accent, nuint room, out nuint count, char* letters);

    [LibraryImport(MacObjects)]
    private static partial void CFRelease(nint thing);

    [LibraryImport(User, EntryPoint = "MapVirtualKeyW")]
    private static partial uint MapVirtualKey(uint code, uint way);
}
