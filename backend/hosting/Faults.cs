using System.Data.Common;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// What goes wrong here, for whoever runs this host.
public sealed class Faults(ILogger<Faults> log, TimeProvider clock)
{
    private readonly HostLog _log = new(line => log.LogWarning("{Line}", line), clock);
    private volatile bool _isDatabaseAway;

    public void Tell(string what, Exception error)
    {
        _isDatabaseAway |= error is DbException;
        _log.Tell(error is DbException ? $"The database doesn't answer: {error.Message}" : $"{what} failed. {error}");
    }

    public void TellDatabaseAnswers()
    {
        if (!_isDatabaseAway) return;
        _isDatabaseAway = false;
        _log.Tell("The database answers again.");
    }
}
