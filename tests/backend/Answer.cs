namespace Draskel.Backend.Tests;

internal static class Answer
{
    /// 0 when the server did it, else the number of its refusal.
    public static async Task<long> Of(Task request)
    {
        try
        {
            await request;
            return 0;
        }
        catch (BackendException error)
        {
            return error.StatusCode;
        }
    }
}
