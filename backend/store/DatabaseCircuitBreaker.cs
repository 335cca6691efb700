using Npgsql;

namespace Draskel.Backend;

/// <summary>Gives up early when a database server hangs. A player whose request waits for it can do nothing else, not even send a message to his squad.</summary>
internal sealed class DatabaseCircuitBreaker(Func<Task> greet, TimeProvider clock, int places = DatabaseCircuitBreaker.Places)
{
    /// <summary>How many requests run at once. More would make the server slower.</summary>
    public const int Places = 16;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3), Pause = TimeSpan.FromSeconds(1);

    /// <summary>How long a request waits for one of the <c>Places</c>. After that it fails, but the database doesn't count as silent.</summary>
    private static readonly TimeSpan PatienceWithOthers = TimeSpan.FromSeconds(10);

    private readonly SemaphoreSlim _free = new(places);
    private int _isSilent;

    /// <summary>Runs <c>work</c>. If the database doesn't answer, this call fails after some seconds, and all later calls fail at once until it answers again.
    /// Work that was given up goes on, but its token is cancelled.</summary>
    public async Task<T> Ask<T>(Func<CancellationToken, Task<T>> work)
    {
        if (_isSilent != 0) throw Silent;
        await AwaitPlace();
        try
        {
            return _isSilent == 0 ? await Watch(work) : throw Silent;
        }
        finally
        {
            _free.Release();
        }
    }

    private static NpgsqlException Silent => new("It is silent.");

    private async Task AwaitPlace()
    {
        using var patience = new CancellationTokenSource(PatienceWithOthers, clock);
        try
        {
            await _free.WaitAsync(patience.Token);
        }
        catch (OperationCanceledException)
        {
            throw new NpgsqlException("The database has too much to do.");
        }
    }

    private async Task<T> Watch<T>(Func<CancellationToken, Task<T>> work)
    {
        var givenUp = new CancellationTokenSource();
        try
        {
            return await work(givenUp.Token).WaitAsync(Patience, clock);
        }
        catch (TimeoutException)
        {
            await givenUp.CancelAsync();

            // Waits for the database outside of the player's grain, which may be gone before the database answers.
            if (Interlocked.Exchange(ref _isSilent, 1) == 0) _ = Task.Run(AwaitAnswer);
            throw Silent;
        }
    }

    /// <summary>Waits until the database server answers again. The first attempt comes at once: the server may be well, and the request that took too long may
    /// only have waited for another one's lock.</summary>
    private async Task AwaitAnswer()
    {
        while (true)
        {
            try
            {
                await greet().WaitAsync(Patience, clock);
                _isSilent = 0;
                return;
            }
            catch (Exception error) when (error is not ObjectDisposedException) { }    // disposed: the host ends
            await Task.Delay(Pause, clock);
        }
    }
}
