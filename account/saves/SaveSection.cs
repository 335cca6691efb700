using System.Text.Json.Nodes;

namespace Draskel.Accounts;

/// <summary>One owner's part of the save. If it can't be read or written, nothing of it is lost, and the other parts still work.</summary>
public sealed class SaveSection(string name, Func<JsonNode?> write, Action<JsonNode?> read)
{
    private const string Since = " since";

    // The section's key in the save. Null until the section was read: if it was written before, the owner's empty data would replace the saved data.
    private string? _place;

    public string Name => name;

    /// <summary>Reads the section. Data that can't be read stays in the save, for a version that can read it. Its owner then starts with nothing, and saves
    /// under another key.
    /// <para>Returns the error, but not again once the owner has saved under the other key.</para></summary>
    public Exception? Read(SaveObject save)
    {
        Exception? problem = null;
        for (_place = name; ; _place += Since)
        {
            try
            {
                read(save.Save[_place]);
                break;
            }
            catch (Exception e)
            {
                problem ??= e;
                if (save.Save[_place] == null) break;
            }
        }
        return save.Save.ContainsKey(name + Since) ? null : problem;
    }

    /// <summary>Writes the section, and returns the error if that fails. The save then keeps what was written last.</summary>
    public Exception? Write(SaveObject save)
    {
        if (_place == null) return null;
        try
        {
            var written = write();

            // Turns the data into text now, since some values fail only then. If that happened later, the whole file couldn't be written.
            _ = written?.ToJsonString();
            save.Save[_place] = written;
            return null;
        }
        catch (Exception e)
        {
            return e;
        }
    }
}
