using System.Numerics;

namespace Draskel.Client.Tests;

/// <summary>A raid whose player has landed and can move. No enemy notices him, and nothing lies around him.</summary>
public abstract class SteeredTest : PlayedTest
{
    protected static PlayerControlsManager Controls => PlayerControlsManager.Instance!;
    protected static FixedVector3 Here => Q.FP.Ref<Transform3D>(Q.Me).Position;

    /// <summary>The inputs of all ticks since the list was last cleared.</summary>
    protected List<Input> Ticks { get; } = [];

    protected void Land(string mode = "desert_FTUE")
    {
        StartRaid(mode);
        Send(new CommandPlayerSetImmortal { Owner = Q.Me, Immortal = true });
        Until(() => Controls.MovementJoystick.Node.ActiveInTree, "The controls");
        Sweep();

        var poll = Sessions.PollInput!;
        Sessions.PollInput = (game, slot) =>
        {
            var input = poll(game, slot);
            Ticks.Add(input.Unpack());
            return input;
        };
    }

    /// <summary>Removes the boxes and items that were placed at random. They would be offered to the player, or stand in his way.</summary>
    protected void Sweep()
    {
        List<EntityHandle> things = [];
        foreach (var thing in Q.FP.Each<Interactable>()) if (!Q.FP.Has<PlayerCharacter>(thing)) things.Add(thing);
        foreach (var thing in Q.FP.Each<Pickable>()) things.Add(thing);
        foreach (var thing in things) Q.FP.Destroy(thing);
        Frame(3);
    }

    protected void Send(Command command)
    {
        MultiplayerManager.Send(command);
        Frame(3);
    }

    protected void Strike(Key key) => Press(key, framesAfter: 3);
    protected void Click(Component control) => Click(PixelOf(control));
    protected void Click(Vector2 pixel) => Press(pixel, framesAfter: 3);

    /// <summary>Puts fingers on these pixels and on no others, for one frame.</summary>
    protected void Touch(params Vector2[] pixels)
    {
        Input.Touches.Clear();
        Input.Touches.AddRange(pixels.Select((pixel, index) => new Touch(index, pixel)));
        Frame();
    }

    protected static Vector2 PixelOf(Component control) => UiCamera.ToScreen(control.Node.Position);
    protected static InventoryItem Item(string id) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
}
