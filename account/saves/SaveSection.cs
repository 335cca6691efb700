using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>One owner's part of the save. If it can't be read or written, nothing of it is lost, and the other parts still work.</summary>
public sealed class SaveSection(string name, Func<JsonNode?> write, Action<JsonNode?> read)
{
    private const string Since = " since";

    // Null until the section was read: before that, its owner would write an empty one.
    private string? place;

    public string Name => name;

    /// <summary>Returns what went wrong, if it is new. Data that can't be read stays in the save, for a version that can read it.
    /// Its owner then starts with nothing, and what it writes is saved beside that data.</summary>
    public Exception? Read(SaveObject save)
    {
        Exception? problem = null;
        for (place = name; ; place += Since)
        {
            try
            {
                read(save.Save[place]);
                break;
            }
            catch (Exception e)
            {
                problem ??= e;
                if (save.Save[place] == null) break;
            }
        }
        return save.Save.ContainsKey(name + Since) ? null : problem;
    }

    /// <summary>Returns what went wrong. The save then keeps what was written last.</summary>
    public Exception? Write(SaveObject save)
    {
        if (place == null) return null;
        try
        {
            var written = write();

            // Some values fail only when they become text. Later, that would prevent the whole file from being written.
            _ = written?.ToJsonString();
            save.Save[place] = written;
            return null;
        }
        catch (Exception e)
        {
            return e;
        }
    }
}
