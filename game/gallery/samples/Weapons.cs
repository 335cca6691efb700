/*
 * Lines up characters with a weapon each and fires them on timers. Build makes the bodies, Shooter
 * gives each one an EntityView with its own handle and a Trigger, and Trigger creates the weapon
 * on the body. From then on Trigger only raises simulation events that name the weapon's owner as
 * their source.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Lockstep;
using Draskel.Simulation;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows players' weapons of several kinds while they fire, and on the right enemies' weapons, which wind up first. There is no raid, so the scene
/// raises the events itself.</summary>
internal static class Weapons
{
    private const float Reach = 6.5f;

    private static readonly string[] Players = ["pistol", "rifle", "shotgun", "sniper", "rail_sniper", "laser", "machete", "arc_gun"];

    private static readonly (string Figure, string Weapon)[] Enemies = [("gunner", "e_pistol"), ("gunner", "e_burst"), ("sniper", "e_sniper")];

    [Scene("look/weapons")]
    private static Node Build()
    {
        var scene = new Node { new Node("Ground") { new Landscape() }, Town.RaidCamera(default) };
        for (var i = 0; i < Players.Length; i++)
            scene.Add(Shooter(i, Players[i], CharacterView.Build(isViewOnly: true).Node, new(2.1f * i - 8, 0, -3), 0));
        // Handle numbers go on after the players', from 8 to 10, so that no two shooters share
        // one.
        for (var i = 0; i < Enemies.Length; i++)
            scene.Add(Shooter(Players.Length + i, Enemies[i].Weapon, Enemy(Enemies[i].Figure), new(1.6f * i + 6.5f, 0, 5.6f), 180));
        return scene;
    }

    private static Node Enemy(string figure)
    {
        var node = new Node("Enemy");
        var mesh = Mesh.OfFigure(figure);
        var skeleton = new Skeleton(node, mesh);
        skeleton.Stand(Poses.Aim);
        node.Add(new Renderer { Mesh = mesh, Bones = skeleton.Bones });
        return node;
    }

    private static Node Shooter(int number, string weapon, Node body, Vector3 at, float yaw) => new(weapon)
    {
        LocalPosition = at, LocalEuler = new(0, yaw, 0),
        Components = { new EntityView(new EntityHandle(number, 1)), new Trigger(weapon) }, Children = { body },
    };

    private sealed class Trigger(string id) : Component
    {
        private WeaponView _weapon = null!;

        protected override void OnStarted()
        {
            // No CharacterView means an enemy, because Enemy builds only a skeleton and a
            // renderer. The rest of the method branches on this.
            var rig = Node.InChildren<CharacterView>();
            _weapon = Content.New(id, rig?.Node ?? Node.InChildren<Renderer>()!.Bones[(int)Part.Weapon]).Get<WeaponView>()!;
            (_weapon.Node.LocalPosition, _weapon.Node.LocalRotation) = (default, Quaternion.Identity);
            rig?.WeaponView = _weapon;
            rig?.IsAiming = true;

            // Players' weapons fire just before each full second, since pictures are usually taken at full seconds. At every other full second, the enemies'
            // weapons wind up.
            var pause = 1 / MathF.Ceiling(((WeaponConfig)_weapon.ItemConfig!).FireRate.ToFloat());
            if (rig == null) Invoke(() => SimulationEvents.Raise(new EventWeaponAnticipation { Source = _weapon.Owner }), .6f, every: 2);
            // Rounding the rate up gives a whole number of shots per second: a rate of 2.5 becomes
            // 3, with shots at about .30, .64 and .97. Enemies fire at 1.1, half a second after
            // their wind-up at .6.
            Invoke(Fire, rig == null ? 1.1f : pause - .03f, every: rig == null ? 2 : pause);
        }

        private void Fire()
        {
            // No ray is cast: the hit lies Reach straight ahead of the muzzle, and both hit scan
            // events get the same one, so shot and impact agree.
            var hit = new PhysicsHit { Point = (_weapon.Muzzle.Position + Node.Forward * Reach).ToFixed() };
            SimulationEvents.Raise(new EventWeaponAction { Source = _weapon.Owner });
            SimulationEvents.Raise(new EventWeaponAreaOfEffectFired { Source = _weapon.Owner });
            SimulationEvents.Raise(new EventWeaponHitScanFired { Source = _weapon.Owner, Hit = hit });
            SimulationEvents.Raise(new EventWeaponHitScanHit { Source = _weapon.Owner, HitInfo = hit });
        }
    }
}
