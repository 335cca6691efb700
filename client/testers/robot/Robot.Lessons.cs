namespace Draskel.Client;

// How the robot does the lessons of the very first raid, and how it looks for the next map's keycard in later ones.
public sealed partial class Robot
{
    private const float Aims = 7;

    /// <summary>With less time left than this, the robot looks for no keycard: it might miss the helicopter.</summary>
    private const int SecondsToGetOut = 150;

    /// <summary>Whether to look for a keycard: the next map is locked, and there is no card in the backpack yet.</summary>
    private static bool WantsKeyCard
    {
        get
        {
            if (GameManager.Instance is not { AvoidFTUE: false } game) return false;
            if (!game.Story.HasReached(Chapter.KeyCard) || !game.IsNextWorldLocked()) return false;
            return Q.FP.Global.RaidTimer > SecondsToGetOut && !Holds(Q.Me) && !IsHurt;
        }
    }

    private EntityHandle FindKeyCard()
    {
        var card = Nearest<Pickable>(static item => Q.FP.Ref<Pickable>(item).InventoryItem.Config.Find(Q.FP) is KeyCardConfig);
        return card.IsNone ? Nearest<Container>(Holds) : card;
    }

    private static bool Holds(EntityHandle owner)
    {
        if (!Q.FP.TryGet(owner, out Inventory inventory)) return false;
        foreach (ref var item in Q.FP.Heap.List(inventory.InventoryItems))
            if (item.Config.Find(Q.FP) is KeyCardConfig) return true;
        return false;
    }

    /// <summary>Does what the lesson asks for. False: it asks for nothing but to play.</summary>
    private bool TryLearn()
    {
        if (GameManager.Instance!.PlayData.GameMode != GameMode.FTUE) return false;
        switch (MissionManager.Instance?.CurrentStoryMission)
        {
            case null or MissionMoveTo:
                Doing = "walking";
                _spent.Clear();
                Walk(Vector2.UnitY);
                return true;
            case MissionKillPracticeTarget:
                Doing = "practising";
                var targets = Scenes.FindAll<PracticeTargetView>().Select(static view => view.Entity);
                var target = targets.Where(IsAlive).OrderBy(Distance).FirstOrDefault();
                if (target.IsNone) return true;
                if (Distance(target) > Aims) WalkTo(Place(target));
                else Shoot(target);
                return true;
            default:
                return false;
        }
    }
}
