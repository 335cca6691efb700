using System.Collections.Concurrent;
using System.Data.Common;

namespace Draskel.Backend;

/// <summary>Carries out all changes to a database file, one after the other, since a file takes one writer at a time. Changes that wait together share one
/// flush to the disk.</summary>
internal sealed class DatabaseWriter : IDisposable
{
    private const int MostTogether = 1000;

    /// <summary>How long there must be no change before the journal is written back into the file.</summary>
    private static readonly TimeSpan Quiet = TimeSpan.FromSeconds(3);

    private readonly BlockingCollection<Change> _waiting = [];
    private readonly DbConnection _connection;
    private readonly Sql _sql;
    private readonly Thread _thread;

    public DatabaseWriter(DbConnection connection)
    {
        (_connection, _sql) = (connection, new Sql(connection));
        _thread = new Thread(Run) { IsBackground = true, Name = "Database" };
        _thread.Start();
    }

    public Task<T> Add<T>(Func<Sql, Task<T>> work)
    {
        var change = new Change<T>(work);
        _waiting.Add(change);
        return change.Done;
    }

    public void Dispose()
    {
        _waiting.CompleteAdding();
        _thread.Join();
        _sql.Dispose();
        _connection.Dispose();
    }

    private void Run()
    {
        var together = new List<Change>();
        var hasJournal = true;    // perhaps a crash has left one
        while (!_waiting.IsCompleted)
        {
            if (!_waiting.TryTake(out var first, hasJournal ? Quiet : Timeout.InfiniteTimeSpan))
            {
                if (hasJournal) WriteBack();
                hasJournal = false;
                continue;
            }

            hasJournal = true;
            together.Add(first);
            while (together.Count < MostTogether && _waiting.TryTake(out var next)) together.Add(next);
            Exception? failure = null;
            try
            {
                Run("BEGIN IMMEDIATE");
                foreach (var change in together) Carry(change);
                Run("COMMIT");
            }
            catch (DbException error)
            {
                failure = error;
                try { Run("ROLLBACK"); }
                catch (DbException) { }    // no transaction had begun
            }

            foreach (var change in together) change.Tell(failure);
            together.Clear();
        }
    }

    /// <summary>Writes the journal back into the file. Otherwise, a copy of the file alone would lack the last changes.</summary>
    private void WriteBack()
    {
        try { Run("PRAGMA wal_checkpoint(TRUNCATE)"); }
        catch (DbException) { }    // the disk is full, and the journal holds it all
    }

    /// <summary>Runs one change. If it fails, only its own statements are rolled back.</summary>
    private void Carry(Change change)
    {
        Run("SAVEPOINT one");
        if (!change.Carry(_sql)) Run("ROLLBACK TO one");
        Run("RELEASE one");
    }

    private void Run(string sql) => _sql.Write(sql).GetAwaiter().GetResult();

    private abstract class Change
    {
        public abstract bool Carry(Sql sql);
        public abstract void Tell(Exception? failure);
    }

    private sealed class Change<T>(Func<Sql, Task<T>> work) : Change
    {
        private readonly TaskCompletionSource<T> _done = new(TaskCreationOptions.RunContinuationsAsynchronously);
        private T? _result;
        private Exception? _failure;

        public Task<T> Done => _done.Task;

        public override bool Carry(Sql sql)
        {
            try
            {
                // SQLite runs statements synchronously, so the task is already complete.
                _result = work(sql).GetAwaiter().GetResult();
                return true;
            }
            catch (Exception error)
            {
                _failure = error;
                return false;
            }
        }

        public override void Tell(Exception? failure)
        {
            if ((_failure ?? failure) is { } error) _done.SetException(error);
            else _done.SetResult(_result!);
        }
    }
}
