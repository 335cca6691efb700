using Npgsql;

namespace Draskel.Backend;

/// Whoever waits for a database server can say nothing else meanwhile, not even to his squad. So one that hangs is soon as good as none.
internal sealed class DatabaseWatch(Func<Task> greet, TimeProvider clock)
{
    private static readonly TimeSpan Patience = TimeSpan.FromSeconds(3), Pause = TimeSpan.FromSeconds(1);

    private int _isSilent;

    /// Fails after some seconds, and then at once until the server answers again. The work goes on, and learns that nobody waits for it any more.
    public async Task<T> Ask<T>(Func<CancellationToken, Task<T>> work)
    {
        if (_isSilent != 0) throw Silent;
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

    private static NpgsqlException Silent => new("The database doesn't answer.");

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
