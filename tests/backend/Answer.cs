namespace Draskel.Backend.Tests;

internal static class Answer
{
    /// <summary>0 if the server did what was asked, otherwise the code of its refusal.</summary>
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
