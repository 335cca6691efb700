namespace Draskel.Client;

/// <summary>The game's log, by subject. Release builds write only warnings and errors: players' reports include them.</summary>
public static class LogTolvanhex
{
    public static Logger Game { get; } = new("Game", "grey");
    public static Logger Save { get; } = new("Save", "magenta");
    public static Logger Init { get; } = new("Init", "orange");
    public static Logger Track { get; } = new("Track", "cyan");
    public static Logger Social { get; } = new("Social", "yellow");

    /// <summary>Turns plain messages on in debug builds, and off in all others. Call this before the first scene.</summary>
    public static void Initialize()
    {
        foreach (var channel in new[] { Game, Save, Init, Track, Social }) channel.LogEnabled = Device.DebugBuild;
    }

    public sealed class Logger(string name, string color)
    {
        private readonly string _prefix = $"<color={color}>{name}</color>";

        /// <summary>Whether <c>Log</c> and <c>LogFormat</c> write. Warnings and errors are always written.</summary>
        public bool LogEnabled { get; set; } = Device.DebugBuild;

        public void Log(object? message, Node? about = null)
        {
            if (LogEnabled) Engine.Log.Info(Write(message), about);
        }

        public void LogWarning(object? message, Node? about = null) => Engine.Log.Warn($"WARNING: {Write(message)}", about);

        public void LogError(object? message, Node? about = null) => Engine.Log.Error($"ERROR: {Write(message)}", about);

        public void LogException(Exception exception, Node? about = null) => Engine.Log.Exception(exception, about);

        public void LogFormat(string format, params object?[] args)
        {
            if (LogEnabled) Engine.Log.Info(string.Format($"<b>[{_prefix}]</b> {format}", args));
        }

        private string Write(object? message) => $"<b>[{_prefix}]</b> {message}";
    }
}
