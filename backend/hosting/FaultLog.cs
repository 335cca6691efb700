using System.Data.Common;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// What goes wrong here, for whoever runs this host.
public sealed class FaultLog(ILogger<FaultLog> log, TimeProvider clock)
{
    private readonly ThrottledLog _log = new(line => log.LogWarning("{Line}", line), clock);
    private volatile bool _isDatabaseAway;

    public void Tell(string what, Exception error)
    {
        _isDatabaseAway |= error is DbException;
        _log.Tell(error switch
        {
            SqliteException => $"{what} failed at the players' file: {error.Message}",
            DbException => $"The database doesn't answer: {error.Message}",
            _ => $"{what} failed. {error}",
        });
    }

    public void TellDatabaseAnswers()
    {
        if (!_isDatabaseAway) return;
        _isDatabaseAway = false;
        // However soon: a host who reads last that it doesn't answer may end his server for it.
        log.LogWarning("The database answers again.");
    }
}
