namespace Draskel.Engine;

public enum LogType { Info, Warning, Error, Exception }

public readonly record struct LogLine(string Text, string Stack, LogType Type);

/// <summary>The game's log, for its developers. Other threads may write, too: <c>Written</c> is raised for their lines a little later, on the thread that runs
/// the frames.</summary>
public static class Log
{
    public static Notice<LogLine> Written { get; } = new();

    public static void Info(string text, Node? about = null) => Write(text, "", LogType.Info, about);
    public static void Warn(string text, Node? about = null) => Write(text, "", LogType.Warning, about);
    public static void Error(string text, Node? about = null) => Write(text, "", LogType.Error, about);
    public static void Exception(Exception e, Node? about = null) =>
        Write($"{e.GetType().Name}: {e.Message}", e.ToString(), LogType.Exception, about);

    private static void Write(string text, string stack, LogType type, Node? about)
    {
        var line = new LogLine(about == null ? text : $"{about.Path}: {text}", stack, type);
        if (MainThread.IsCurrent) Written.Raise(line);
        else MainThread.Post(() => Written.Raise(line));
    }
}
