using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Items on the ground, from common on the left to legendary on the right. Below them, gold, a heart and a grenade jump out of a box.</summary>
internal static class Loot
{
    private static readonly string[][] Rows =
    [
        ["rifle", "revolver", "launcher", "laser", "arc_gun"],
        ["vest", "heal_kit", "fire_dash", "painting", "crown"],
    ];

    [Scene("look/drops")]
    private static Node Build() => new()
    {
        new Node("Ground") { new Landscape() }, Town.RaidCamera(default), new Node { new Scattering() },
        new Node("Box") { LocalPosition = new(0, 0, -3.5f), Components = { new Renderer { Mesh = Mesh.Of("box_small") } } },
    };

    private sealed class Scattering : Component
    {
        protected override void OnStarted()
        {
            for (var row = 0; row < Rows.Length; row++)
                for (var i = 0; i < Rows[row].Length; i++) Lay(Rows[row][i], 1, new(3.4f * (i - 2), 0, 4 - 4 * row), null);
            Invoke(Spill, .7f, every: 3);
        }

        private static void Spill()
        {
            (string Id, int Amount, float X)[] spilt = [("coin", 1, -4), ("coin", 50, -2), ("heal", 1, 2), ("grenade", 1, 4)];
            foreach (var (id, amount, x) in spilt)
            {
                var view = Lay(id, amount, new(x, 0, -3.5f), new(0, 0, -3.5f));
                view.Invoke(view.Node.Destroy, 2.8f);
            }
        }

        private static PickableView Lay(string id, int amount, Vector3 at, Vector3? source)
        {
            var view = Content.New("pickable", position: at).Get<PickableView>()!;
            view.Show(ItemManager.GetItem(id)!, amount, source);
            return view;
        }
    }
}
