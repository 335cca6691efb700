namespace Draskel.Client;

/// <summary>Keeps the loadouts that the player has lost in raids and can buy back.</summary>
public sealed class LoadoutRetrievalManager : Manager<LoadoutRetrievalManager>
{
    public LostLoadouts Loadouts => PlayerDataManager.Instance!.Belongings.LostLoadouts;

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "LoadoutSave", Loadouts.ToSave, Loadouts.FromSave, () => Loadouts.Unread.Count);
    }
}
