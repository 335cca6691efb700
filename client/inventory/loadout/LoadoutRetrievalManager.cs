namespace Draskel.Client;

/// Keeps what was lost in raids, and can be bought back.
public sealed class LoadoutRetrievalManager : Manager<LoadoutRetrievalManager>
{
    public LostLoadouts Loadouts => PlayerDataManager.Instance!.Belongings.LostLoadouts;

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "LoadoutSave", Loadouts.ToSave, Loadouts.FromSave, () => Loadouts.Unread.Count);
    }
}
