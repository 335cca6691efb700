using System.Numerics;

namespace Draskel.Client.Tests;

/// A player who has landed and may move, whom no enemy notices and around whom nothing lies about.
public abstract class SteeredTest : PlayedTest
{
    protected static PlayerControlsManager Controls => PlayerControlsManager.Instance!;
    protected static FixedVector3 Here => Q.FP.Ref<Transform3D>(Q.Me).Position;

    /// What the ticks were told, since it was last cleared.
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

    /// What chance has put there would offer itself, or stand in the way.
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

    /// These fingers and no others, for one frame.
    protected void Touch(params Vector2[] pixels)
    {
        Input.Touches.Clear();
        Input.Touches.AddRange(pixels.Select((pixel, index) => new Touch(index, pixel)));
        Frame();
    }

    protected static Vector2 PixelOf(Component control) => UiCamera.ToScreen(control.Node.Position);
    protected static InventoryItem Item(string id) => ItemConfigs.Make(GameAssets.Find<ItemConfig>(id));
}
