namespace Draskel.Client.Tests;

/// <summary>Runs at home, where hardly anything else makes a sound or an effect. The tests raise the events themselves that the simulation doesn't raise
/// there.</summary>
public abstract class ItemTest : PlayedTest
{
    /// <summary>An entity that doesn't exist. Views take it for one of another team.</summary>
    protected static readonly EntityHandle Stranger = new(Lockstep.Frame.MaxEntities - 1, 1);

    private readonly List<string> _heard = [];

    protected ItemTest()
    {
        StartAtHome();
        LearnMoves();
        Frame(5);
        Sounds.Asked.Subscribe(null, Note);
    }

    protected static PlayerView Me => EntityViews.Find(Q.Me)!.Node.Get<PlayerView>()!;

    /// <summary>The sounds that were played since the last call, without ambience and steps.</summary>
    protected string[] Heard()
    {
        string[] all = [.. _heard];
        _heard.Clear();
        return all;
    }

    protected static InventoryItem Item(string id, int amount = 1) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id), amount);

    protected static ParticleEffect[] Playing(EffectLook look) =>
        [.. Scenes.FindAll<ParticleEffect>().Where(effect => effect.IsPlaying && ReferenceEquals(effect.Look, look))];

    protected static void Tell(object happened) => SimulationEvents.Raise(happened);

    protected void Send(Command command)
    {
        Q.Game.Send(command);
        Frame(3);
    }

    protected void Equip(string id, EquipmentSlotType slot)
    {
        Send(new RemoveEquippedItemCommand { Owner = Q.Me, SlotType = slot });
        Send(new EquipNewInventoryItemCommand { Owner = Q.Me, SlotType = slot, InventoryItem = Item(id) });
        Heard();
    }

    public override void Dispose()
    {
        Sounds.Asked.Unsubscribe(Note);
        base.Dispose();
    }

    private void Note(string id)
    {
        if (!id.StartsWith("ambience.") && !id.StartsWith("step.")) _heard.Add(id);
    }
}
