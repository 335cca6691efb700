namespace Draskel.Client;

// Reports to the missions what the player does in raids. A mission's progress can't be taken back, so only events of confirmed ticks count.
public sealed partial class DeedReporter
{
    /// <summary>The most coins that have lain in the player's backpack in this raid. Null: he hasn't been seen there yet.</summary>
    private int? _mostCoins;

    /// <summary>Reports coins that the player takes from a box. They lie in his backpack, and no event says that he has picked them up. He may put them back and
    /// take them again, so they only count once there are more than ever before.</summary>
    protected override void OnFrame()
    {
        if (!Q.IsPlaying || !Q.FV.TryGet(Q.Me, out Inventory bag)) return;
        var coins = 0;
        foreach (ref readonly var item in Q.FV.Heap.List(bag.InventoryItems).Span)
            if (item.Type == ItemType.Coin) coins += item.StackSize;
        var most = _mostCoins ?? coins;
        if (coins > most) Report(new GoldPickedUp(coins - most));
        _mostCoins = Math.Max(coins, most);
    }

    private void SubscribeToRaid()
    {
        GameManager.OnStateChange.Subscribe(this, _ => _mostCoins = null);
        GameManager.OnStateChange.Subscribe(this, static state =>
        {
            // Reports only new raids. A raid to which the player returns was reported at its start.
            if (state == GameManager.State.Game && RaidEndManager.Instance is { Open: null })
                Report(new RaidStarted(SocialManager.Instance!.Squad.Members.Count));
        });

        // These notices are only raised for confirmed ticks, so they can be reported at once.
        EnemyView.OnEnemyKilledByLocalPlayer.Subscribe(this, static victim =>
            Report(new EnemyKilled(Q.FV.TryGet(victim.Entity, out Enemy enemy) ? enemy.Config.Id : default)));
        EnemyView.OnEnemyKilledByLocalPlayerBarrel.Subscribe(this, static _ => Report(new EnemyKilledByBarrel()));
        PlayerView.OnKillOtherPlayer.Subscribe(this, static () => Report(new PlayerDefeated()));
        PlayerView.OnRecoveryAlly.Subscribe(this, static () => Report(new AllyRevived()));
        PlayerView.OnExtractLocalPlayer.Subscribe(this, static () => Report(new Extracted()));
        PlayerView.OnDieLocalPlayer.Subscribe(this, static () => Report(new Died()));
        RaidEndManager.OnOver.Subscribe(this, static raid =>
        {
            if (raid.End == RaidEnd.Left) Report(new Deserted());
        });

        SimulationEvents.SubscribeTrue<EventKilled>(this, static killed =>
        {
            if (Q.IsMe(killed.Killer) && EntityViews.Find(killed.Character)?.Node.Get<PracticeTargetView>() != null)
                Report(new TargetDestroyed(killed.Character));
        });
        SimulationEvents.SubscribeTrue<EventDashStarted>(this, static dash => ReportIfMine(dash.Source, new Dashed()));
        SimulationEvents.SubscribeTrue<EventQuickActionItemUsed>(this, static used =>
            ReportIfMine(used.Owner, new QuickItemUsed(used.Config)));

        // An item that is switched on after a wind-up, such as a cloak, raises no event about its use.
        SimulationEvents.SubscribeTrue<EventQuickActionItemActivated>(this, static on =>
        {
            if (on.QuickActionItem.Config.Find(Q.FV) is { AnticipationDuration.Raw: > 0 }) ReportIfMine(on.Owner, new QuickItemUsed(on.Config));
        });
        SimulationEvents.SubscribeTrue<EventInventoryItemAddedToSlot>(this, static worn =>
            ReportIfMine(worn.Owner, new ItemEquipped(worn.Slot)));
        SimulationEvents.SubscribeTrue<EventOnPickablePickedUp>(this, ReportPickUp);
        SimulationEvents.SubscribeTrue<EventInteraction>(this, ReportOpening);
        SimulationEvents.SubscribeTrue<EventRaidTimerExpired>(this, static _ => Report(new TimeRanOut()));

        // Of all marks that a team's score can reach, its goal is the one that opens the way out.
        SimulationEvents.SubscribeTrue<EventScoreReach>(this, static reached =>
        {
            if (reached.Type == TypeScoreStreak.Extract && GameManager.Instance!.IsInSameTeamAsLocal(reached.TeamId)) Report(new ScoreReached());
        });

        // A helicopter can only be called once, so a squad mate's call counts for the player, too.
        SimulationEvents.SubscribeTrue<EventExtractionTriggered>(this, static call =>
        {
            if (IsOurs(call.PlayerEntity)) Report(new HelicopterCalled());
        });
    }

    private static void ReportPickUp(EventOnPickablePickedUp taken)
    {
        if (!Q.IsMe(taken.Picker) || ItemConfigs.ConfigOf(taken.Pickable.InventoryItem) is not { } item) return;
        if (item is CoinConfig) Report(new GoldPickedUp(taken.Pickable.InventoryItem.StackSize));
        Report(new ItemPickedUp(item.Id, item.ItemType, WasOwn: Q.IsMe(taken.Pickable.Source)));
    }

    /// <summary>Reports that a box was opened. A supply drop can only be opened once, so a squad mate's counts for the player, too. Other boxes only count if
    /// he opens them himself.</summary>
    private static void ReportOpening(EventInteraction used)
    {
        if (!Q.FV.TryGet(used.Entity, out Interactable box)) return;
        if (box.Config.Find(Q.FV) is not ItemContainerInteractableConfig { Type: var type }) return;
        if (type == ItemContainerInteractableConfig.ContainerType.Drop ? !IsOurs(used.Actor) : !Q.IsMe(used.Actor)) return;
        Report(new CrateOpened(type switch
        {
            ItemContainerInteractableConfig.ContainerType.Drop => CrateType.DropPod,
            ItemContainerInteractableConfig.ContainerType.Solo => CrateType.Solo,
            _ => CrateType.Big,
        }));
    }

    private static bool IsOurs(EntityHandle player) => Q.IsMe(player) || GameManager.Instance!.IsInSameTeamAsLocal(player);

    private static void ReportIfMine(EntityHandle player, Deed deed)
    {
        if (Q.IsMe(player)) Report(deed);
    }
}
