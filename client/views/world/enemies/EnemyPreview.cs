/*
 * Draws one enemy into a texture that a UI image shows. SetPreview takes over the enemy and calls
 * Show at once if the panel is active; otherwise OnEnabled does so later. Show hangs a camera on
 * the enemy and points it at a new texture. Disabling the panel drops the camera and the texture
 * but keeps the enemy, so that enabling can build both again.
 */
using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>One enemy and its name on a panel. It stands far away from the scene, where a camera of its own draws it.</summary>
public sealed class EnemyPreview : Component
{
    private const int StageLayer = 9;

    private readonly RawImage _render = new() { HitTarget = false };
    private readonly Text _nameText = new() { Style = Theme.Title, HitTarget = false };
    private Node? _renderSetupInstance;

    public Vector3 Offset { get; init; } = new(200, -1000, 0);
    public Vector3 Scale { get; init; } = Vector3.One;
    public EnemyView? EnemyView { get; private set; }

    public UiRect Dress(At at) => new("Enemy", at)
    {
        this, _render, new UiRect("Name", At.Bottom(0, 34, 400, 48)) { _nameText },
    };

    /// <summary>Shows this enemy. The panel destroys <c>enemyView</c> when it shows another enemy, or when the panel itself is destroyed.</summary>
    public void SetPreview(EnemyView enemyView)
    {
        // The old enemy goes first, so enemyView must not be the one already shown.
        EnemyView?.Node.Destroy();
        EnemyView = enemyView;
        _nameText.Value = enemyView.DisplayName;
        if (enemyView.Node.Parent == null) Scenes.Add(enemyView.Node);
        if (Node.ActiveInTree && Enabled) Show();
    }

    protected override void OnEnabled() => Show();

    protected override void OnDisabled()
    {
        _renderSetupInstance?.Destroy();
        _render.Texture?.Dispose();
        _renderSetupInstance = null;
        _render.Texture = null;
    }

    protected override void OnDestroyed() => EnemyView?.Node.Destroy();

    private void Show()
    {
        // Frees the last camera and texture, so that repeated calls leave no second set behind.
        OnDisabled();
        if (EnemyView is not { } enemy) return;
        var pixels = Node.InParents<Canvas>()?.ScaleFactor ?? 1;
        // Layout units times canvas scale: 300 units at scale 2 give 600 pixels. A panel without
        // size still gets a texture of one pixel.
        var size = Vector2.Max(((UiRect)Node).Size * pixels, Vector2.One);
        var target = new RenderTexture((int)size.X, (int)size.Y);
        _render.Texture = target;
        _renderSetupInstance = new("Render set-up")
        {
            new Node("Camera")
            {
                LocalPosition = new(0, 1.7f, 6.4f), LocalEuler = new(6, 180, 0),
                Components = { new Camera { FieldOfView = 26, Mask = 1 << StageLayer, Target = target } },
            },
        };
        enemy.Node.Add(_renderSetupInstance);
        enemy.Node.LocalPosition = Offset;
        enemy.Node.LocalScale = Scale;
        // Comes after the enemy is complete, since the camera draws this layer only.
        enemy.Node.SetLayer(StageLayer, withChildren: true);
    }
}
