using Draskel.Engine.Figures;

namespace Draskel.Client;

/// <summary>How one kind of enemy looks: a row of enemyLooks.json, under the name of its prototype.</summary>
public sealed record EnemyLook
{
    /// <summary>The name of the view's class.</summary>
    public string View { get; init; } = nameof(EnemyView);
    public required string Name { get; init; }
    public required string Figure { get; init; }

    /// <summary>The name of the file with the figure's animations.</summary>
    public required string Motion { get; init; }

    /// <summary>The id of the item whose view shows the enemy's shots.</summary>
    public string? Weapon { get; init; }

    /// <summary>The weapon is swung, such as a claw or a club, so its wind-up has an animation.</summary>
    public bool IsWeaponSwung { get; init; }
    public float Size { get; init; } = 1;

    /// <summary>Multiplied with the figure's colours.</summary>
    public Color Tint { get; init; } = Color.White;

    /// <summary>How high above the ground a flying enemy hovers.</summary>
    public float Height { get; init; }

    /// <summary>The sound that the enemy makes when it winds up for an attack.</summary>
    public Clip? Voice { get; init; }
}

/// <summary>The figure of an enemy, with its weapon, health bar and effects.</summary>
public sealed class EnemyBody
{
    public EnemyBody(EnemyLook look)
    {
        Look = look;
        var mesh = Mesh.OfFigure(look.Figure);
        var figure = Root.Pivot("Height", new(0, look.Height, 0)).Pivot("Figure");
        var skeleton = new Skeleton(figure, mesh);
        var renderer = new Renderer { Mesh = mesh, Bones = skeleton.Bones, SharedMaterials = [ViewPieces.Painted(look.Tint)] };
        figure.LocalScale = new(look.Size);
        figure.Add(renderer);
        Animator = new() { Controller = MotionController.Of(look.Motion), Skeleton = skeleton };
        figure.Add(Animator);
        IKController = IKController.For(figure, skeleton);
        figure.Add(IKController);

        var height = look.Height > 0 ? look.Height + .4f : 1.8f * look.Size * mesh.Body!.Size;
        Statuses = new(Root.Pivot("Middle", new(0, look.Height > 0 ? look.Height : height / 2, 0)), Root.Pivot("Head", new(0, height, 0)));
        Flickerer = Root.Flickering(renderer);
        AudioSource = Root.Speaker();
        HealthDisplayer = HealthDisplayer.BuildAbove(height + .35f, 32 * MathF.Max(2, height));
        Root.Add(HealthDisplayer.Node);
        if (look.Weapon is not { } weapon) return;

        // Adds the weapon's view for its laser, muzzle flash and sounds. The weapon's model is part of the figure's mesh.
        var view = Content.Build(weapon);
        skeleton[Part.Weapon].Add(view);
        if (look.Height > 0) view.LocalPosition = new(0, -.2f, -.2f);
        WeaponView = view.Get<WeaponView>();
    }

    public EnemyLook Look { get; }
    public Node Root { get; } = new("Enemy") { new EntityView() };
    public Animator Animator { get; }
    public IKController IKController { get; }
    public Flickerer Flickerer { get; }
    public StatusEffects Statuses { get; }
    public HealthDisplayer HealthDisplayer { get; }
    public AudioSource AudioSource { get; }
    public WeaponView? WeaponView { get; }
}
