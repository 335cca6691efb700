using System.Numerics;
using Draskel.Engine;

namespace Draskel.Client.Gallery.Samples;

/// <summary>Shows small components that a scene or a menu can use. Each one repeats its effect.</summary>
internal static class Attractions
{
    private static readonly Vector3 Middle = new(4, 0, 4);

    [Scene("look/attractions")]
    private static Node Build()
    {
        var sun = new Light();
        var ring = new CircularDispatcher { Arc = 360 };
        var around = new Node("Spread out") { LocalPosition = Middle + new Vector3(-3.5f, 0, 0), Components = { ring } };
        for (var i = 0; i < 6; i++) around.Add(new Node { Thing("barrel", new(0, 0, 1.6f), 1) });

        var preview = new EnemyPreview();
        var overlay = new Overlay();
        return new Node
        {
            Town.RaidCamera(Middle), new Node { new Landscape { Map = "desert" } },
            new Node("Sun") { LocalEuler = new(52, -38, 0), Components = { sun, new DirectionalLightController { DirectionalLight = sun } } },
            around,
            Thing("heal_kit", Middle + new Vector3(0, .2f, 1.5f), 2, new EffectShake()),
            Thing("station", Middle + new Vector3(3, 0, 0), 1.2f, new Gyrotation { Speed = 1 }),
            new Node("Show") { new Show(overlay, preview) },
            new UiRect("Screen", At.Full())
            {
                new Canvas(), preview.Dress(At.BottomRight(-230, 250, 400, 440)), overlay.Dress(At.BottomLeft(230, 250, 400, 440)),
            },
        };
    }

    private static Node Thing(string model, Vector3 at, float size, params Component[] tricks)
    {
        var node = new Node(model) { LocalPosition = at, LocalScale = new(size), Components = { new Renderer { Mesh = Mesh.Of(model) } } };
        foreach (var trick in tricks) node.Add(trick);
        return node;
    }

    private sealed class Show(Overlay overlay, EnemyPreview preview) : Component
    {
        private static readonly string[] Enemies = ["boss_juggernaut", "enemy_sniper", "enemy_brute"];

        private int _turn;

        protected override void OnStarted() => Invoke(Next, 0, every: 2);

        /// <summary>Pretends that the player tilts his device to and fro.</summary>
        protected override void OnFrame() => Device.RotationRate = new Vector3(MathF.Sin(Clock.Time * 3), MathF.Cos(Clock.Time * 2), 0) * 2;

        private void Next()
        {
            preview.SetPreview(Content.Build(Enemies[_turn % Enemies.Length]).InChildren<EnemyView>()!);
            if (_turn++ % 2 == 0) overlay.Show();
            else overlay.Hide();
            var wave = LightningShockwaveEffectController.Build(range: 2.4f, seconds: 2);
            wave.LocalPosition = Middle + new Vector3(0, 0, -3);
            Scenes.Add(wave);
        }
    }
}
