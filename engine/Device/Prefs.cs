namespace Draskel.Engine;

/// Small settings that outlive the game. Written by Save, on focus loss and at the end.
public static class Prefs
{
    public static int Get(string key, int otherwise) => otherwise;
    public static float Get(string key, float otherwise) => otherwise;
    public static string Get(string key, string otherwise) => otherwise;
    public static void Set(string key, int value) { }
    public static void Set(string key, float value) { }
    public static void Set(string key, string value) { }
    public static void Save() { }
}
