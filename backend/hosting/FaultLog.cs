using System.Data.Common;
using Microsoft.Data.Sqlite;
using Microsoft.Extensions.Logging;

namespace Draskel.Backend;

/// <summary>Logs faults for the person who runs this host.</summary>
public sealed class FaultLog(ILogger<FaultLog> log, TimeProvider clock)
{
    private readonly ThrottledLog _log = new(line => log.LogWarning("{Line}", line), clock);
    private volatile bool _isDatabaseAway;

    public void Tell(string what, Exception error)
    {
        _isDatabaseAway |= error is DbException;
        _log.Write(error switch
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
        // This is logged even right after another line. Otherwise, the last line would say that the database doesn't answer, and the person who reads it may
        // end the server.
        log.LogWarning("The database answers again.");
    }
}
