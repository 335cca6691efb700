/*
 * Builds a crowded battle around one point: two firing players, 30 enemies and five looping
 * effects. Build places everything relative to Middle, which the camera also looks to. Fighter and
 * Shooter each build a figure in OnCreated. Fighter then sets a new pose every frame straight on
 * its skeleton, with no animator, while Shooter poses once and afterwards only repeats its muzzle
 * flash. Nothing here simulates combat, so no one is hit or dies.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Figures;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>The busiest moment of a raid, as the game draws it: 30 enemies around two players, with all that shoots, burns and explodes.</summary>
internal static class Fight
{
    private const int Enemies = 30;

    /// <summary>
    /// Ten entries go round three times for 30 enemies. Gunner and runner are listed twice, so
    /// there are six of each and three of every other kind.
    /// </summary>
    private static readonly string[] Kinds = ["gunner", "runner", "sniper", "grenadier", "bot", "dog", "juggernaut", "gunner", "runner", "brute"];
    private static readonly Vector3 Middle = new(4, 0, 4);

    [Scene("look/fight")]
    private static Node Build()
    {
        var root = new Node
        {
            Town.RaidCamera(Middle),
            new Node { new Landscape { Map = "desert" } },
            Player(Middle, new CharacterAppearance(), "rifle", 30),
            Player(Middle + new Vector3(-2, 0, -1), new CharacterAppearance { Gender = Gender.Woman, Outfit = "ranger" }, "smg", -60),
            Effect(EffectLooks.Explosion, new(-5, 0, .5f)),
            Effect(EffectLooks.LootBeam(Rarity.Epic), new(4.5f, 0, -2.6f)),
            Effect(EffectLooks.LandingZone, new(7.5f, 0, 2)),
            Effect(EffectLooks.Burning, new(-2.6f, 0, 3)),
            Effect(EffectLooks.Electrified, new(2.2f, 1, 3.6f)),
        };
        for (var i = 0; i < Enemies; i++)
        {
            // Each enemy stands 2.4 radians, about 137.5 degrees, further round than the last and
            // .28 further out, from 3.4 up to 11.52. This spiral spreads them without lines or
            // clumps. Depth is squeezed to .7, and the added 180 degrees turn them roughly towards
            // the middle.
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var away = 3.4f + i * .28f;
            root.Add(new Node
            {
                LocalPosition = Middle + new Vector3(sin * away, 0, cos * away * .7f),
                LocalEuler = new(0, float.RadiansToDegrees(i * 2.4f) + 180, 0),
                Components = { new Fighter(Kinds[i % Kinds.Length], i) },
            });
        }
        return root;
    }

    /// <summary>
    /// Takes a position in the scene, whereas Effect takes an offset from Middle.
    /// </summary>
    private static Node Player(Vector3 at, CharacterAppearance look, string weapon, float yaw) => new("Player")
    {
        LocalPosition = at, LocalEuler = new(0, yaw, 0),
        Children =
        {
            new Node("Feet")
            {
                // The ring has a node of its own so that its scale doesn't shrink the player.
                LocalScale = new(.62f), Components = { new GroundMark { Shape = MarkShape.Ring, Color = new(63, 240, 208) } },
            },
        },
        Components = { new Shooter(look, weapon) },
    };

    /// <summary>
    /// The explosion's offset of (-5, 0, .5), for example, puts it at (-1, 0, 4.5).
    /// </summary>
    private static Node Effect(EffectLook look, Vector3 at) => new()
    {
        LocalPosition = Middle + at, Components = { new ParticleEffect { Look = look, Loop = true, PlayWhenEnabled = true } },
    };

    /// <summary>An enemy that moves on the spot. Most kinds walk with their weapons up, and brutes slam the ground.</summary>
    private sealed class Fighter(string kind, int number) : Component
    {
        /// <summary>
        /// Empty until OnCreated, which has to run before the first OnFrame.
        /// </summary>
        private Skeleton? _skeleton;

        protected override void OnCreated()
        {
            var mesh = Mesh.OfFigure(kind);
            _skeleton = new(Node, mesh) { Held = mesh };
            Node.Add(new Renderer { Mesh = mesh, Bones = _skeleton.Bones });
        }

        protected override void OnFrame()
        {
            // Goes up by 2 a second, with number keeping neighbours out of step. The brute's clip
            // is wrapped with % 2, so it repeats every second; brute number 9 begins at 9 % 2 = 1.
            // The node itself stays where Build put it.
            var way = Clock.Time * 2 + number;
            _skeleton!.Stand(kind switch
            {
                "dog" => Gait.Trot.AfterOnFours(way, Poses.DogRun),
                "brute" => AnimationClips.BruteSlam.At(way % 2),
                "runner" => Gait.Run.After(way, Poses.Prowl, Vector2.UnitY),
                _ => Gait.AimedWalk.After(way, Poses.Aim, Vector2.UnitY),
            });
        }
    }

    /// <summary>Fires ten times a second.</summary>
    private sealed class Shooter(CharacterAppearance look, string weapon) : Component
    {
        private readonly Node _muzzle = new("Muzzle");

        protected override void OnCreated()
        {
            Mesh mesh = Mesh.OfCharacter(look), gun = Mesh.Of(weapon);
            var skeleton = new Skeleton(Node, mesh) { Held = gun };
            skeleton.Stand(Poses.Aim);
            Node.Add(new Renderer { Mesh = mesh, Bones = skeleton.Bones });
            skeleton[Part.Weapon].Add(new Node("Weapon") { new Renderer { Mesh = gun } });
            // The far end of the gun's bounds is the tip of the barrel, so the flash fits a weapon
            // of any length. Gun and muzzle both hang from the weapon bone and so keep together.
            _muzzle.LocalPosition = new(0, .035f, gun.Bounds.Max.Z);
            skeleton[Part.Weapon].Add(_muzzle);
            _muzzle.Add(new ParticleEffect { Look = EffectLooks.MuzzleFlash });
            _muzzle.Add(new Line
            {
                World = false, Style = LineStyle.Shot, Points = { new(0, 0, 1.2f), new(0, 0, 3) }, End = new(0, 191, 164), Width = .34f,
            });
            // The flash neither loops nor starts by itself, so this timer plays it every .1
            // seconds. The line is not touched by the timer and stays visible between flashes.
            Invoke(() => _muzzle.Get<ParticleEffect>()!.Play(), 0, every: .1f);
        }
    }
}
