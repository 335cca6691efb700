/*
 * Lays the controls over a patch of desert with one standing character, once all together and once
 * as a column of action buttons. Both scenes give OverTown the nodes to show and a callback that
 * fills them. OverTown builds the surroundings and adds a Filling, which runs the callback from
 * OnStarted rather than while the tree is still being put together.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Widgets;
using Draskel.Simulation;
using static Draskel.Client.ContextualActionButtonController;

namespace Draskel.Client.Gallery.Samples;

/// <summary>The raid's controls without a raid. They follow mouse and keys as in the game.</summary>
internal static class Steering
{
    /// <summary>
    /// Man and camera share this point, so moving it keeps him framed the same way.
    /// </summary>
    private static readonly Vector3 Place = new(4, 0, 4);

    private static readonly (string Action, string Context, int Icon)[] Offers =
    [
        ("Open", "Crate", OpenCrateIcon), ("Use", "Healing station", UseHealingStationIcon), ("Hack", "Turret", HackAutomaticTurretIcon),
        ("Loot", "Keycard", LootIcon), ("Assist", "", AssistIcon), ("Execute", "", ExecuteIcon), ("Call", "", CallHelicopterIcon),
        ("Board", "", ExtractIcon), ("Pick Up Three Guard Orbs", "", OpenCrateIcon),
    ];

    /// <summary>All controls at once. The player aims the second quick item by dragging its button.</summary>
    [Scene("look/steering")]
    private static Node Controls() => OverTown(PlayerControlsManager.Build(), static () =>
    {
        var controls = PlayerControlsManager.Instance!;
        controls.DashButton.Node.Active = true;
        controls.DashButton.Node.InChildren<DashCooldownDisplayer>()!.Show(charges: 1, fill: .28f);
        controls.Slot1.Fill(GameAssets.Find<QuickActionItemConfig>("heal_kit"));
        controls.Slot1.Show(charges: 1, isInUse: false, cooldown: .7f);
        controls.Slot2.Fill(new() { Name = "grenade", Behaviour = QuickActionItemBehaviour.DragAndRelease, MaxRange = 9 });
        // The first slot is cooling down with one charge, while this one has three and no
        // cooldown, so both looks appear together.
        controls.Slot2.Show(charges: 3, isInUse: false, cooldown: 0);
        controls.DisplayTutorialMove(true);
        InteractionPrompts.Instance!.ShowOpenContainerButton(default, "Crate", isSoloContainer: false);
        InteractionPrompts.Instance.DisplayTutorialInteract(true);
    });

    [Scene("look/offers")]
    private static Node Several()
    {
        var sheet = new UiRect("Offers", At.Full()) { new Canvas() };
        var buttons = new ContextualActionButtonController[Offers.Length];
        // Nine offers put the buttons at 940, 840 and so on down to 140; a tenth row would land at
        // 40 and an eleventh below zero.
        for (var i = 0; i < Offers.Length; i++) sheet.Add(Build(940 - 100 * i, Key.F, ButtonStyle.Next, out buttons[i]));
        return OverTown(sheet, () =>
        {
            // Zip pairs by position, which fits because the array was filled by the same index
            // that walked Offers.
            foreach (var (button, (action, context, icon)) in buttons.Zip(Offers)) button.Show(action, context, icon, static () => { });
        });
    }

    private static Node OverTown(Node shown, Action fill)
    {
        var man = new Node("Man") { LocalPosition = Place, Components = { new Renderer { Mesh = Mesh.OfCharacter(new CharacterAppearance()) } } };
        var ground = new Node("Ground") { new Landscape { Map = "desert" } };
        return new() { ground, Town.RaidCamera(Place), man, shown, new Node { new Filling(man, fill) } };
    }

    private sealed class Filling(Node subject, Action fill) : Component
    {
        protected override void OnStarted()
        {
            // Set first, so that the callback already runs with the man as the camera's subject.
            CameraRig.Subject = subject;
            fill();
        }
    }
}
