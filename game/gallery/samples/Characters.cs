using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Players' characters as the raid dresses and poses them.</summary>
internal static class Characters
{
    private const float Running = 5;

    private static readonly string?[] Weapons = ["rifle", "pistol", "smg", "shotgun", "sniper", "lmg", "launcher", "machete", null];

    private static readonly (string Name, Action<CharacterView> Do)[] Handling =
    [
        ("stands", _ => { }),
        ("runs", rig => Walk(rig, 1)),
        ("aims", rig => rig.IsAiming = true),
        ("reloads", rig => rig.Invoke(() => rig.IsReloading = !rig.IsReloading, .5f, every: 1.2f)),
        ("sprints", rig => Walk(rig, 1.2f).IsSprinting = true),
    ];

    private static readonly (string Name, Action<CharacterView> Do)[] Moves =
    [
        ("drops in", rig => rig.Drop(2, 1)),
        ("kicks", rig => rig.Kick(rig.Node.Position + Vector3.UnitX)),
        ("touches", rig => rig.Touch(rig.Node.Position - Vector3.UnitX)),
        ("searches", rig => rig.Crouch()),
        ("throws", rig => Gesture(rig, "throw")),
        ("dashes", rig => Hold(rig, CharacterView.Busy.Dashing, "isDodging")),
        ("is stunned", rig => Hold(rig, CharacterView.Busy.Stunned, "isStunned")),
        ("is down", rig => Hold(rig, CharacterView.Busy.Down, "isDown")),
        ("is dead", rig => Hold(rig, CharacterView.Busy.Dead, "isDead")),
        ("stomps", rig => Play(rig, "Execution")),
        ("is executed", rig => Play(rig, "Executed")),
        ("is revived", rig => Play(rig, "Revive")),
    ];

    /// <summary>Shows a column for each weapon, and a row for each action with it.</summary>
    [Scene("look/characters")]
    private static Node WithWeapons()
    {
        var root = Stage(new(0, 13.6f, -9.6f), 55);
        for (var row = 0; row < Handling.Length; row++)
        {
            var z = (2 - row) * 2.3f;
            root.Add(Caption(Handling[row].Name, new(-8.1f, 0, z + .4f)));
            for (var column = 0; column < Weapons.Length; column++)
                root.Add(Actor(column, Weapons[column], new(column * 1.72f - 6.7f, 0, z), Handling[row].Do, every: 0));
        }
        return root;
    }

    [Scene("look/character-moves")]
    private static Node WithMoves()
    {
        var root = Stage(new(0, 8.4f, -6.9f), 48);
        for (var i = 0; i < Moves.Length; i++)
        {
            var place = new Vector3(i % 4 * 2.5f - 3.75f, 0, 3.2f - i / 4 * 2.6f);
            root.Add(Actor(i, "rifle", place, Moves[i].Do, every: 3));
            root.Add(Caption(Moves[i].Name, place - Vector3.UnitZ * .8f));
        }
        return root;
    }

    private static Node Stage(Vector3 camera, float pitch) => new()
    {
        new Node("Camera") { LocalPosition = camera, LocalEuler = new(pitch, 0, 0), Components = { new Camera() } },
        new Node { new Landscape() },
    };

    private static Node Caption(string words, Vector3 place) => new UiRect("Caption", At.Size(200, 32))
    {
        LocalPosition = place,
        Components = { new Canvas { World = true, Upright = true }, new Text { Value = words, Style = Theme.Caption } },
    };

    private static Node Actor(int number, string? weapon, Vector3 place, Action<CharacterView> act, float every)
    {
        var node = PlayerView.BuildPreview();
        var view = node.Get<PlayerView>()!;
        (node.LocalPosition, node.LocalEuler) = (place, new(0, 140, 0));
        node.Add(new Cue(() =>
        {
            view.CharacterView.SetLooks(number % 2 == 1, number % 4, number / 2 % 4, number % 7, hideHelmet: number % 3 == 2);
            view.DisplayEquippedOutfit(ItemManager.GetItem($"outfit_{number % 8 + 1}") as OutfitView);
            view.DisplayEquippedWeapon(weapon == null ? null : ItemManager.GetItem(weapon) as WeaponView);
            view.Invoke(() => act(view.CharacterView), 0, every);
        }));
        return node;
    }

    /// <summary>Makes the character run on the spot. Its feet follow its real movement, so it moves to and fro by one frame's step.</summary>
    private static CharacterView Walk(CharacterView rig, float speed)
    {
        rig.Animator.Set("horizontalVelocityMagnitude", speed);
        rig.Invoke(() => rig.Node.LocalPosition = new(0, 0, Clock.Frame % 2 * speed * Running * Clock.Delta), 0, every: .001f);
        return rig;
    }

    private static void Gesture(CharacterView rig, string trigger)
    {
        rig.FreeHand(rig.GetOffHandIKGoal());
        rig.Animator.Trigger(trigger);
    }

    private static void Hold(CharacterView rig, CharacterView.Busy reason, string parameter)
    {
        rig.SetBusy(reason, true);
        rig.Animator.Set(parameter, true);
    }

    private static void Play(CharacterView rig, string state)
    {
        rig.SetBusy(CharacterView.Busy.Executing, true);
        rig.Animator.Play(state);
    }
}
