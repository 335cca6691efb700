/*
 * Shows interface parts placed in the world around a player and two targets. Build and Target hang
 * canvases with World set under the models, so these move along with them. Each target also
 * carries a Punchbag, whose timers throw off texts for as long as it runs. The numbers are random
 * and separate from the life bars, which keep the share given to Target.
 */
using System.Numerics;
using Draskel.Engine;
using Draskel.Engine.Themes;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Parts of the interface that hang in the world: life bars, names, a ring on the ground, and numbers that jump off a target when it is hit.</summary>
internal static class Hits
{
    [Scene("look/hits")]
    private static Node Build() => new()
    {
        new Node("Ground") { new Landscape { Map = "desert" } },
        Town.RaidCamera(new(4, 0, 4)),
        Target("gunner", new(1, 0, 5), .7f),
        Target("juggernaut", new(8.5f, 0, 2.5f), .4f),
        new Node("Player")
        {
            LocalPosition = new(4, 0, 2), Components = { new Renderer { Mesh = Mesh.OfCharacter(new()) } },
            Children =
            {
                new UiRect("Name", At.Size(160, 40))
                {
                    // Upright is set for the name but not for the range ring, which has to lie on
                    // the ground.
                    LocalPosition = new(0, 2.4f, 0),
                    Components =
                    {
                        new Canvas { World = true, Upright = true },
                        new Plate(PlateStyle.Glass), new Text { Value = "Nova", Style = Theme.Caption },
                    },
                },
                new UiRect("Range", At.Size(500, 500))
                {
                    LocalPosition = new(0, .05f, 0), LocalEuler = new(90, 0, 0),
                    Components = { new Canvas { World = true }, new CustomGraphic((paint, area) => paint.Ring(area.Centre, 250, 6, Theme.Own)) },
                },
            },
        },
        new Node("Sign") { LocalPosition = new(4, 1, 8), Components = { new WorldText { Value = "Old Market", FontSize = 8 } } },
    };

    /// <summary>
    /// The life share is captured by the drawing callback, so the bar stays at .7 or .4 whatever
    /// numbers jump off.
    /// </summary>
    private static Node Target(string kind, Vector3 at, float life) => new(kind)
    {
        LocalPosition = at, LocalEuler = new(0, 180, 0),
        Components = { new Renderer { Mesh = Mesh.OfFigure(kind) }, new Punchbag() },
        Children =
        {
            new UiRect("Life", At.Size(64, 12))
            {
                // The juggernaut's bar hangs higher than the gunner's, at 3 and not 2.2.
                LocalPosition = new(0, kind == "juggernaut" ? 3 : 2.2f, 0),
                Components =
                {
                    new Canvas { World = true, Upright = true },
                    new CustomGraphic((paint, area) => OverheadHealthBar.Draw(paint, area.Centre, area.Width, life)),
                },
            },
        },
    };

    private sealed class Punchbag : Component
    {
        /// <summary>
        /// Static, so both targets spawn from the same three styles; anything that differs per
        /// target has to go in through Spawn.
        /// </summary>
        private static readonly FloatingText Light = new(), Hint = new() { Color = Theme.Own };
        private static readonly FloatingText Critical = new() { Large = true, Color = Theme.Gold };

        protected override void OnStarted()
        {
            // The first delay and the interval differ for each text, so they overlap in changing
            // ways: light hits come at .1, .5 and .9 seconds, critical ones at .8 and 1.9.
            // Node.Position is read at each call, so a target that moved would still get its
            // numbers in the right place. Light and critical hits go to opposite sides to stay
            // readable.
            Invoke(() => Light.Spawn(Node.Position + new Vector3(.5f, 1.5f, 0), ClientRandom.Next(10, 40)), .1f, every: .4f);
            Invoke(() => Critical.Spawn(Node.Position + new Vector3(-.5f, 2, 0), ClientRandom.Next(60, 90)), .8f, every: 1.1f);
            // Passes the node as well, to have the label follow the target after it appears.
            Invoke(() => Hint.Spawn(Node.Position + Vector3.UnitY * 2.5f, "MARKED", follow: Node), .5f, every: 2);
        }
    }
}
