using Draskel.Engine.Figures;

namespace Draskel.Client;

/// Shows a player's or bot's character.
public sealed class PlayerView : SessionCallbacks, IFighterView
{
    static readonly string[] outfits = ["scout", "ranger"];

    readonly Node body = new("Body");
    readonly Figure figure = new();
    readonly Node feet = new("Feet") { LocalScale = new(.62f) };
    string? held;
    bool isDown;

    /// It is bound and dressed.
    public static Notice<PlayerView> OnPlayerViewCreated { get; } = new();
    public static Notice<PlayerView> OnPlayerViewDestroyed { get; } = new();

    public EntityView EntityView => Node.Get<EntityView>()!;
    public EntityHandle Entity => Node.Get<EntityView>()!.Entity;
    public Figure Figure => figure;

    /// What the raid's camera follows.
    public TransformMimicBehaviour AimOffset { get; } = new();

    [Templates]
    static IEnumerable<(string, Func<Node>)> All() =>
        new[] { "player", "bot_very_easy", "bot_easy", "bot_medium", "bot_hard" }.Select(name => (name, (Func<Node>)Build));

    static Node Build() => new("Character") { new EntityView(), new PlayerView() };

    protected override void OnCreated()
    {
        var view = Node.Get<EntityView>()!;
        view.Instantiated.Subscribe(this, Dress);
        view.Destroyed.Subscribe(this, () => OnPlayerViewDestroyed.Raise(this));
        body.Add(figure);
        Node.Add(body);
        Node.Add(feet);
        Node.Add(new Node("Aim offset") { AimOffset });
    }

    void Dress(Game game)
    {
        var look = game.Predicted.Ref<PlayerCharacter>(Entity);
        figure.Wear(Mesh.OfCharacter(new Look
        {
            Gender = look.Gender ? Gender.Woman : Gender.Man, SkinTone = look.SkinToneIndex % Look.SkinTones.Length,
            HairColor = look.HairColorIndex % Look.HairColors.Length, Head = look.HairStyleIndex % Look.Heads,
            Outfit = outfits[Entity.Index % outfits.Length], ShowHeadgear = !look.HideHelmet,
        }));
        OnPlayerViewCreated.Raise(this);
    }

    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Predicted;
        if (!frame.TryGet(Entity, out PlayerCharacter character)) return;
        HoldWeapon(frame);

        // At home everybody looks at the player.
        body.LocalEuler = new(0, GameManager.Instance?.currentState == GameManager.State.Lobby ? 180 : 0, 0);
        ShowSide(frame);

        var isNowDown = frame.TryGet(Entity, out LastStand lastStand) && lastStand.IsActive;
        if (isNowDown && !isDown) figure.Animator.Trigger("lastStand");
        isDown = isNowDown;
        figure.Animator.Set("isDown", isDown);
        figure.Animator.Set("isDead", frame.TryGet(Entity, out Health health) && health.IsDead);
        figure.Animator.Set("isDodging", frame.TryGet(Entity, out Dash dash) && dash.IsDashing);
        figure.Animator.Set("isAiming", character.IsAiming || character.IsUsingWeapon);

        // Who has left isn't there any more, though the raid still counts him.
        Node.Active = !character.Extracted;
    }

    public void OnFired() => figure.Fire();

    public void OnReloading() => figure.Animator.Trigger("reload");

    public void OnHit()
    {
        figure.Flash();
        figure.Animator.Trigger("hit");
    }

    void HoldWeapon(Frame frame)
    {
        var weapon = frame.Has<WeaponSlot>(Entity) ? frame.Ref<WeaponSlot>(Entity).WeaponInventoryItem.Config.Find(frame)?.ID : null;
        if (weapon == held) return;
        held = weapon;
        figure.Hold(weapon);
    }

    /// Friends stand in a ring of their colour.
    void ShowSide(Frame frame)
    {
        if (feet.Get<GroundMark>() != null || GameManager.Instance?.LocalView == null) return;
        var isOurs = GameManager.Instance.IsInSameTeamAsLocal(Entity);
        feet.Add(new GroundMark { Shape = MarkShape.Ring, Color = isOurs ? new(63, 240, 208) : new(255, 96, 80) });
    }
}

/// Somebody who shoots and is hit.
public interface IFighterView
{
    Figure Figure { get; }
    void OnFired();
    void OnReloading();
    void OnHit();
}
