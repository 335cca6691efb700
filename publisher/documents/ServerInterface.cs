using System.Text.Json;
using QZServer.Requests;
using QZServer.Server;

namespace Draskel.Publisher;

/// <summary>Loads documents from the publisher's server. So far, that is a file in the player's folder.</summary>
public class ServerInterface : Component
{
    public Node? PrefabForceUpgradePopUp { get; init; }
    public Node? PrefabForceABSystem { get; init; }
    public string? ClientAB { get; init; }
    public bool OverwritesGameId { get; init; }

    /// <summary>The loaded documents by their id.</summary>
    public IReadOnlyDictionary<string, ServerObjectDocument> Documents => _documents;

    private readonly Dictionary<string, ServerObjectDocument> _documents = [];

    public virtual bool OverwriteGameIdOnUpdate => OverwritesGameId;
    public virtual void RegisterServerObjects() { }
    public virtual Node? GetForceUpgradePopUp() => PrefabForceUpgradePopUp;
    public virtual Node? GetForceABSystemPrefab() => PrefabForceABSystem;
    public string? GetClientAB() => ClientAB;

    protected override void OnCreated() => RegisterServerObjects();

    /// <summary>Reads a document from "ID.json" in the player's folder. If the file is missing or can't be read, the document keeps its default values.</summary>
    protected void Fetch(string id)
    {
        if (ServerObjectFactory.CreateInstance(id) is not { } document) return;
        _documents[id] = document;
        try
        {
            if (Files.Read($"{id}.json") is not { } text) return;
            using var source = JsonDocument.Parse(text);
            document.Read(source.RootElement);
        }
        catch (JsonException e)
        {
            // Replaces the document by a new one: it may hold values from the part of the file that could be read.
            _documents[id] = ServerObjectFactory.CreateInstance(id)!;
            Log.Warn($"{id}.json can't be read, so all remote settings are the usual ones: {e.Message}");
        }
    }
}
