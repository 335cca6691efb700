using System.Text.Json;
using QZServer.Requests;
using QZServer.Server;

namespace Draskel.Publisher;

/// <summary>Loads documents from the publisher's server. So far, that is a file in the player's folder.</summary>
public class ServerInterface : Component
{
    public Node? m_prefabForceUpgradePopUp { get; init; }
    public Node? m_prefabForceABSystem { get; init; }
    public string? m_clientAB { get; init; }
    public bool m_overwriteGameIdOnUpdate { get; init; }

    /// <summary>The loaded documents by their id.</summary>
    public IReadOnlyDictionary<string, ServerObjectDocument> Documents => documents;

    readonly Dictionary<string, ServerObjectDocument> documents = [];

    public virtual bool OverwriteGameIdOnUpdate => m_overwriteGameIdOnUpdate;
    public virtual void RegisterServerObjects() { }
    public virtual Node? GetForceUpgradePopUp() => m_prefabForceUpgradePopUp;
    public virtual Node? GetForceABSystemPrefab() => m_prefabForceABSystem;
    public string? GetClientAB() => m_clientAB;

    protected override void OnCreated() => RegisterServerObjects();

    /// <summary>Reads a document from "ID.json" in the player's folder. If the file is missing or can't be read, the document keeps its default values.</summary>
    protected void Fetch(string id)
    {
        if (ServerObjectFactory.CreateInstance(id) is not { } document) return;
        documents[id] = document;
        try
        {
            if (Files.Read($"{id}.json") is not { } text) return;
            using var source = JsonDocument.Parse(text);
            document.Read(source.RootElement);
        }
        catch (JsonException e)
        {
            // Replaces the document by a new one: it may hold values from the part of the file that could be read.
            documents[id] = ServerObjectFactory.CreateInstance(id)!;
            Log.Warn($"{id}.json can't be read, so all remote settings are the usual ones: {e.Message}");
        }
    }
}
