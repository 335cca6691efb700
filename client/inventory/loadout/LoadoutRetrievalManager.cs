namespace Draskel.Client;

/// Notes what goes into each raid, so that it can be bought back if its player doesn't come home.
public sealed class LoadoutRetrievalManager : Manager<LoadoutRetrievalManager>
{
    public LostLoadouts Loadouts => Belongings.LostLoadouts;

    static Belongings Belongings => PlayerDataManager.Instance!.Belongings;

    public void TryAddCurrentLoadout() => Belongings.Begin(GameManager.Instance?.PlayDataInfo.currentPlayData?.Name, DateTime.Now);

    protected override void OnCreated()
    {
        base.OnCreated();
        SaveManager.Keep(this, "LoadoutSave", Belongings.SaveLostLoadouts, Loadouts.FromSave, () => Loadouts.Unread.Count);
    }
}
