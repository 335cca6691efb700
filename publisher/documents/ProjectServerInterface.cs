/*
 * Registers the settings class under "game", then loads game.json. The order matters: for an
 * unregistered id, Fetch returns without a document.
 */
using QZServer.Server;

namespace Draskel.Publisher;

public sealed class ProjectGameSettings : QZGameSettings.GameSettings.GameSettings;

public sealed class ProjectServerInterface : ServerInterface
{
    private const string Id = "game";

    public override void RegisterServerObjects()
    {
        ServerObjectFactory.RegisterType<ProjectGameSettings>(Id);
        Fetch(Id);
    }
}
