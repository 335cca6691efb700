namespace Draskel.Engine;

public enum LogType { Info, Warning, Error, Exception }

public readonly record struct LogLine(string Text, string Stack, LogType Type);

public static class Log
{
    public static Notice<LogLine> Written { get; } = new();

    public static void Info(string text, Node? about = null) => Write(text, "", LogType.Info, about);
    public static void Warn(string text, Node? about = null) => Write(text, "", LogType.Warning, about);
    public static void Error(string text, Node? about = null) => Write(text, "", LogType.Error, about);
    public static void Exception(Exception e, Node? about = null) => Write(e.Message, e.StackTrace ?? "", LogType.Exception, about);

    static void Write(string text, string stack, LogType type, Node? about) => Written.Raise(new(text, stack, type));
}
