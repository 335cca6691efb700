[assembly: AssemblyFixture(typeof(Draskel.Client.Tests.SteadyGame))]

namespace Draskel.Client.Tests;

/// <summary>Gives the client the data of <c>SteadyContent</c> for as long as tests run.</summary>
public sealed class SteadyGame : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("draskel-steady-").FullName;

    public SteadyGame()
    {
        SteadyContent.CopyTo(_folder);
        GameContent.Folder = _folder;
    }

    public void Dispose() => Directory.Delete(_folder, recursive: true);
}
