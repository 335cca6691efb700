using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Widgets;
using Draskel.Simulation;
using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client.Gallery.Samples;

/// <summary>The raid's controls without a raid. They follow mouse and keys as in the game.</summary>
static class Steering
{
    static readonly Vector3 place = new(4, 0, 4);

    static readonly (string Action, string Context, int Icon)[] offers =
    [
        ("Open", "Crate", openCrateIcon), ("Use", "Healing station", useHealingStationIcon), ("Hack", "Turret", hackAutomaticTurretIcon),
        ("Loot", "Keycard", lootIcon), ("Assist", "", assistIcon), ("Execute", "", executeIcon), ("Call", "", callHelicopterIcon),
        ("Board", "", extractIcon), ("Pick Up Three Guard Orbs", "", openCrateIcon),
    ];

    /// <summary>All controls at once. The player aims the second quick item by dragging its button.</summary>
    [Scene("look/steering")]
    static Node Controls() => OverTown(PlayerControlsManager.Build(), static () =>
    {
        var controls = PlayerControlsManager.Instance!;
        controls.DashButton.Node.Active = true;
        controls.DashButton.Node.InChildren<DashCooldownDisplayer>()!.Show(charges: 1, fill: .28f);
        controls.Slot_1.Fill(GameAssets.Find<QuickActionItemConfig>("heal_kit"));
        controls.Slot_1.Show(charges: 1, isInUse: false, cooldown: .7f);
        controls.Slot_2.Fill(new() { Name = "grenade", Behaviour = QuickActionItemBehaviour.DRAG_AND_RELEASE, MaxRange = 9 });
        controls.Slot_2.Show(charges: 3, isInUse: false, cooldown: 0);
        controls.DisplayTutoMove(true);
        InteractionPrompts.Instance!.ShowOpenContainerButton(default, "Crate", isSoloContainer: false);
        InteractionPrompts.Instance.DisplayTutoInteract(true);
    });

    [Scene("look/offers")]
    static Node Several()
    {
        var sheet = new UiRect("Offers", At.Full()) { new Canvas() };
        var buttons = new ContextualActionButtonController[offers.Length];
        for (var i = 0; i < offers.Length; i++) sheet.Add(Build(940 - 100 * i, Key.F, ButtonStyle.Next, out buttons[i]));
        return OverTown(sheet, () =>
        {
            foreach (var (button, (action, context, icon)) in buttons.Zip(offers)) button.Show(action, context, icon, static () => { });
        });
    }

    static Node OverTown(Node shown, Action fill)
    {
        var man = new Node("Man") { LocalPosition = place, Components = { new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance()) } } };
        var ground = new Node("Ground") { new Landscape { Map = "desert" } };
        return new() { ground, Town.RaidCamera(place), man, shown, new Node { new Filling(man, fill) } };
    }

    sealed class Filling(Node subject, Action fill) : Component
    {
        protected override void OnStarted()
        {
            CameraRig.Subject = subject;
            fill();
        }
    }
}
