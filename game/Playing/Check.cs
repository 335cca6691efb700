using Draskel.Accounts;

namespace Draskel.Client.Playing;

/// Reads all designers' data, and tells every mistake with its place and its cure. It needs no window.
static class Check
{
    /// Returns the exit code of the program.
    public static int Run()
    {
        var content = Rulebook.ReadContent();
        return ContentReport.Tell(content, new ClientContent(content).Check());
    }
}
