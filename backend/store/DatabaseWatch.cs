using Npgsql;

namespace Draskel.Backend;

/// Whoever waits for a database server can say nothing else meanwhile, not even to his squad. So one that hangs is soon as good as none.
internal sealed class DatabaseWatch(Func<Task> greet, TimeProvider clock, int places = DatabaseWatch.Places)
{
    /// More at once make it slower.
    public const int Places = 16;

    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3), Pause = TimeSpan.FromSeconds(1);

    /// Of whoever waits for others. It says nothing about the server.
    private static readonly TimeSpan PatienceWithOthers = TimeSpan.FromSeconds(10);

    private readonly SemaphoreSlim _free = new(places);
    private int _isSilent;

    /// Fails after some seconds, and then at once until the server answers again. The work goes on, and learns that nobody waits for it any more.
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

            // It isn't the player's, who may be gone before it ends.
            if (Interlocked.Exchange(ref _isSilent, 1) == 0) _ = Task.Run(AwaitAnswer);
            throw Silent;
        }
    }

    /// At first without a pause: perhaps only one change has waited for others.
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
            catch (Exception error) when (error is not ObjectDisposedException) { }    // then the host ends
            await Task.Delay(Pause, clock);
        }
    }
}
