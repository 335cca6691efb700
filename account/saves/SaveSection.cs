using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// One owner's part of the save. Whatever is wrong with it, nothing of it is lost, and the other parts go on.
public sealed class SaveSection(string name, Func<JsonNode?> write, Action<JsonNode?> read)
{
    private const string Since = " since";

    // None before it was read: an owner who hasn't read yet would write that there is nothing.
    private string? place;

    public string Name => name;

    /// What went wrong, if it is new.
    /// What can't be read stays as it is, for a version that can. Its owner begins anew, and has that kept beside it.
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

    /// What went wrong. The save then keeps what was written last.
    public Exception? Write(SaveObject save)
    {
        if (place == null) return null;
        try
        {
            var written = write();

            // Some values fail only now, and would take the whole file with them.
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
