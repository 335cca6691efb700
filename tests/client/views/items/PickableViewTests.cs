/*
 * Checks the views of items on the ground: label, beam and outline, the jump out of the owner's
 * hands and the flight to whoever picks them up. The drop goes through a real command; the other
 * tests get a view from Lay and raise the pick-up event with Take. What moves is the node that
 * holds the outline, called pivot here. It can outlive its view, so the tests fetch it before
 * anything is taken and follow it from then on.
 */
using System.Numerics;
using Outline = Draskel.Engine.Outline;

namespace Draskel.Client.Tests;

public class PickableViewTests : ItemTest
{
    [Theory]
    [InlineData("crown", 1, "Crown", true)]
    [InlineData("coin", 5, "5x Gold", true)]
    [InlineData("coin", 1, "", false)]
    [InlineData("heal", 1, "", false)]
    public void What_lies_there_has_a_label_and_a_beam_unless_it_is_one_coin_or_heart(string id, int amount, string label, bool hasBeam)
    {
        var view = Lay(id, amount);
        Assert.Equal(label, view.Node.Get<InspectableController>()!.InspectableData.Description);
        // Without an effect the left side is null, and null > .8f is false. A missing beam and a
        // small glow both count as no beam.
        Assert.Equal(hasBeam, view.Node.InChildren<ParticleEffect>()?.Node.LocalScale.X > .8f);
        Assert.Equal(GameSettings.Instance.GetQualityData(view.Item!.ItemConfig!.Rarity).Color, view.Node.InChildren<Outline>()!.Color);
    }

    [Fact]
    public void A_dropped_item_jumps_from_its_owner_and_lights_up_when_it_has_landed()
    {
        Send(new DropNewInventoryItemCommand { Owner = Q.Me, InventoryItem = Item("laser") });
        var view = Scenes.Find<PickableView>()!;
        var outline = view.Node.InChildren<Outline>()!;
        // Send has run only three frames, so the item is still nearer to the player than to the
        // place where it will lie.
        Assert.True(Flat(outline.Node, Me.Node) < Flat(outline.Node, view.Node));
        Assert.False(outline.Enabled);

        Frame(70);
        Assert.Equal((0, 2), (MathF.Round(Flat(outline.Node, view.Node), 3), outline.Width));
        Assert.Same(Mesh.Of("laser"), outline.Renderers.Single().Mesh);
    }

    [Fact]
    public void Coins_fly_on_when_their_entity_has_gone_and_are_announced_when_they_arrive()
    {
        var (view, arrived) = (Lay("coin", 7), new List<(int, EntityHandle)>());
        var pivot = view.Node.InChildren<Outline>()!.Node;
        PickableView.OnCoinPickedUpEvent.Subscribe(Me, (amount, picker) => arrived.Add((amount, picker)));
        Take(view, Q.Me, amount: 7);
        view.Node.Destroy();
        // The flight must go on without the view. After 28 frames it is still under way; after 44
        // the event, the second sound and the end of the pivot must all have come.
        Frame(28);
        Assert.Empty(arrived);
        Assert.True(pivot.Alive());

        Frame(16);
        Assert.Equal([(7, Q.Me)], arrived);
        Assert.Equal(["pickup.lift", "coins"], Heard());
        Assert.False(pivot.Alive());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Own_loot_is_announced_and_flies_straight_and_that_of_others_flies_in_an_arc(bool isOwn)
    {
        var (view, announced) = (Lay("statue", 1), 0);
        var pivot = view.Node.InChildren<Outline>()!.Node;
        PickableView.OnPickablePickedUpLocalEvent.Subscribe(Me, (_, _) => announced++);
        Take(view, isOwn ? Q.Me : Stranger);
        Frame(16);
        // At frame 16 the height tells the two paths apart: the straight one stays below 1, the
        // arc does not. The sounds are the same for either picker.
        Assert.Equal((isOwn ? 1 : 0, isOwn), (announced, pivot.Position.Y < 1));
        Frame(20);
        Assert.Equal(["pickup.lift", "pickup.rare"], Heard());
    }

    [Fact]
    public void What_is_taken_in_part_or_not_at_all_stays_with_its_entity()
    {
        var view = Lay("ring", 3);
        var pivot = view.Node.InChildren<Outline>()!.Node;
        // No frame passes between these events, so they overlap. Their lifts must not add up: the
        // pivot is at height 1 after 16 frames and exactly back at its view 64 frames later.
        for (var i = 0; i < 2; i++) Take(view, Q.Me, isPartial: true);
        Tell(new EventPickablePickUpAttemptFailed { Picker = Stranger });
        Frame(16);
        Assert.Equal(1, pivot.Position.Y, .05f);
        Frame(64);
        Assert.Equal(view.Node.Position, pivot.Position);
        // Nobody took the whole stack, so the pivot still belongs to the view and must go with it.
        view.Node.Destroy();
        Assert.False(pivot.Alive());
    }

    [Fact]
    public void Loot_on_its_way_is_not_left_in_the_air_when_the_raid_ends()
    {
        var view = Lay("ring", 1);
        var pivot = view.Node.InChildren<Outline>()!.Node;
        Take(view, Q.Me);
        // Killing the tween in mid-flight has to destroy the pivot at once, without another frame.
        Tweens.KillAll();
        Assert.False(pivot.Alive());
    }

    /// <summary>
    /// Leaves out the height, so that an item high in its jump is measured by the ground below it.
    /// </summary>
    private static float Flat(Node one, Node other) => (one.Position - other.Position).XZ().Length();

    private static void Take(PickableView view, EntityHandle picker, int amount = 1, bool isPartial = false) => Tell(new EventOnPickablePickedUp
    {
        Picker = picker, PartialPickup = isPartial, Pickable = new() { InventoryItem = Item(view.Item!.ItemConfig!.ItemId, amount) },
    });

    /// <summary>Creates the view of an item that lies on the ground. The view has no entity, so it reacts to events that name no entity.</summary>
    private PickableView Lay(string id, int amount)
    {
        var view = Content.New("pickable", position: new Vector3(4, 0, 0)).Get<PickableView>()!;
        view.Show(ItemManager.GetItem(id)!, amount);
        Frame(40);
        return view;
    }
}
