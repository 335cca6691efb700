namespace Draskel.Client;

// What the player does in raids. A mission's progress can't be taken back, so only events that are certain count.
public sealed partial class DeedReporter
{
    void HearRaid()
    {
        GameManager.OnStateChange.Subscribe(this, static state =>
        {
            // A raid to which the player returns was reported at its start.
            if (state == GameManager.State.Game && RaidEndManager.Instance is { Open: null }) Tell(new RaidStarted(SocialManager.Instance!.Squad.Members.Count));
        });

        // These notices are only raised once they are certain.
        EnemyView.OnEnemyKilledByLocalPlayer.Subscribe(this, static victim =>
            Tell(new EnemyKilled(Q.FV.TryGet(victim.Entity, out Enemy enemy) ? enemy.Config.Id : default)));
        EnemyView.OnEnemyKilledByLocalPlayerBarrel.Subscribe(this, static _ => Tell(new KilledByBarrel()));
        PlayerView.OnKillOtherPlayer.Subscribe(this, static () => Tell(new PlayerDefeated()));
        PlayerView.OnRecoveryAlly.Subscribe(this, static () => Tell(new AllyRevived()));
        PlayerView.OnExtractLocalPlayer.Subscribe(this, static () => Tell(new Extracted()));
        PlayerView.OnDieLocalPlayer.Subscribe(this, static () => Tell(new Died()));
        RaidEndManager.OnOver.Subscribe(this, static raid =>
        {
            if (raid.End == RaidEnd.Left) Tell(new Deserted());
        });

        SimulationEvents.SubscribeTrue<EventKilled>(this, static killed =>
        {
            if (Q.IsMe(killed.killer) && EntityViews.Find(killed.character)?.Node.Get<PracticeTargetView>() != null) Tell(new TargetDestroyed(killed.character));
        });
        SimulationEvents.SubscribeTrue<EventDashStarted>(this, static dash => TellIfMine(dash.Source, new Dashed()));
        SimulationEvents.SubscribeTrue<EventQuickActionItemUsed>(this, static used => TellIfMine(used.Owner, new QuickItemUsed(used.Config)));
        SimulationEvents.SubscribeTrue<EventInventoryItemAddedToSlot>(this, static worn => TellIfMine(worn.Owner, new ItemEquipped(worn.slot)));
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, TellTaken);
        SimulationEvents.SubscribeTrue<EventInteraction>(this, TellOpened);
        SimulationEvents.SubscribeTrue<EventRaidTimerExpired>(this, static _ => Tell(new TimeRanOut()));
        SimulationEvents.SubscribeTrue<EventOnTeamScoreReached>(this, static reached =>
        {
            if (GameManager.Instance!.IsInSameTeamAsLocal(reached.teamID)) Tell(new ScoreReached());
        });

        // A helicopter can only be called once, so a squad mate's call counts for the player, too.
        SimulationEvents.SubscribeTrue<EventExtractionTriggered>(this, static call =>
        {
            if (IsOurs(call.PlayerEntity)) Tell(new HelicopterCalled());
        });
    }

    static void TellTaken(EventOnPickablePickedUp taken)
    {
        if (!Q.IsMe(taken.Picker) || ItemConfigs.ConfigOf(taken.Pickable.InventoryItem) is not { } item) return;
        if (item is CoinConfig) Tell(new GoldPickedUp(taken.Pickable.InventoryItem.StackSize));
        Tell(new ItemPickedUp(item.Id, item.ItemType, WasOwn: Q.IsMe(taken.Pickable.Source)));
    }

    /// A supply drop can only be opened once, so it counts for the player, too, if a squad mate opens it. Other boxes don't.
    static void TellOpened(EventInteraction used)
    {
        if (!Q.FV.TryGet(used.Entity, out Interactable box) || box.Config.Find(Q.FV) is not ItemContainerInteractableConfig { Type: var type }) return;
        if (type == ItemContainerInteractableConfig.ContainerType.DROP ? !IsOurs(used.Actor) : !Q.IsMe(used.Actor)) return;
        Tell(new CrateOpened(type switch
        {
            ItemContainerInteractableConfig.ContainerType.DROP => CrateType.DropPod,
            ItemContainerInteractableConfig.ContainerType.SOLO => CrateType.Solo,
            _ => CrateType.Big,
        }));
    }

    static bool IsOurs(EntityHandle player) => Q.IsMe(player) || GameManager.Instance!.IsInSameTeamAsLocal(player);

    static void TellIfMine(EntityHandle player, Deed deed)
    {
        if (Q.IsMe(player)) Tell(deed);
    }
}
