using Draskel.Engine.Figures;

namespace Draskel.Client;

/// <summary>The body of a player, a bot or a person of the headquarters. It mostly shows confirmed states, which are a little late but never wrong. Without an
/// entity view above it, it is a preview, and moves only as its owner sets it.</summary>
public sealed partial class CharacterView : SessionCallbacks
{
    /// <summary>Reasons why only clips move the body, without the weapon's pose. Several may hold at once: a character that is down doesn't get his weapon back
    /// when a stun ends.</summary>
    [Flags]
    public enum Busy
    {
        None = 0, Dashing = 1, Stunned = 2, KnockedDown = 4,
        Casting = 8, Crouching = 16, Assisting = 32, Down = 64, Dead = 128, Moving = 256, Executing = 512,
    }

    private const string EmptyHanded = "unarmedMotion";
    private const float ShortestStepSeconds = .15f;
    private const Busy KeepsWeapon = Busy.Dashing | Busy.Stunned | Busy.KnockedDown;

    private readonly Skeleton _skeleton;
    private readonly AudioSource _footStepsAudioSource = new() { SpatialBlend = 1 }, _audioSource = new() { SpatialBlend = 1 };
    private readonly ParticleEffect _dashParticles = new() { Look = EffectLooks.Dash, Loop = true, WorldSpace = true };
    private readonly ParticleEffect _landEffect = new() { Look = EffectLooks.Landing, WorldSpace = true };
    private readonly string? _figure;
    private EntityView? _entityView;
    private FixedVector3 _velocity;
    private Busy _busy;
    private float _steppedAt;

    private CharacterView(Node rig, string? figure)
    {
        _figure = figure;
        var body = figure == null ? Mesh.OfCharacter(Look) : Mesh.OfFigure(figure);
        _skeleton = new(rig, body);
        SkinnedMeshRenderer = new() { Mesh = body, Bones = _skeleton.Bones };
        Animator = new() { Controller = InitialAnimatorController, Skeleton = _skeleton };
        IKController = IKController.For(rig, _skeleton);
        HeadController = HeadController.On(_skeleton[Part.Head]);
        HeadController.SetSkinTone(CharacterAppearance.SkinTones[Look.SkinTone]);
        HeadController.Enabled = figure == null;
        MaterialController = new() { Renderers = [SkinnedMeshRenderer] };
    }

    /// <summary>Loads the movements early. Otherwise, the first figure would have to wait for them.</summary>
    public static void ReadAhead() => MotionController.Of(EmptyHanded);

    public static Notice OnLocalPlayerStartDash { get; } = new();
    public Notice<bool> OnAimingStateChangedEvent { get; } = new();
    public Notice<bool> OnReloadingStateChangedEvent { get; } = new();

    public Clip[] DodgeAudioClips { get; init; } = [new("dash")];
    public Clip[] KickAudioClips { get; init; } = [new("impact.wood")];

    /// <summary>The character is only a preview in a menu.</summary>
    public bool IsViewOnly { get; private init; }
    public Animator Animator { get; }

    /// <summary>The animations for a character without a weapon.</summary>
    public MotionController InitialAnimatorController { get; } = MotionController.Of(EmptyHanded);
    public IKController IKController { get; }
    public HeadController HeadController { get; }
    public Renderer SkinnedMeshRenderer { get; }
    public MaterialController MaterialController { get; }
    public ParticleEffect PunchEffect { get; } = new() { Look = EffectLooks.Punch, WorldSpace = true };
    public Node SpineBone => _skeleton[Part.Chest];

    /// <summary>The point at which the camera looks in close-ups.</summary>
    public Node CameraAnchor => Node.Children[0];
    public float AimingStartTime { get; private set; }

    public bool IsAiming
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            if (value) AimingStartTime = Clock.Time;
            Animator.Set("isAiming", value);
            FollowAiming();
            OnAimingStateChangedEvent.Raise(value);
        }
    }

    public bool IsReloading
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            FollowReloading();
            OnReloadingStateChangedEvent.Raise(value);
        }
    }

    public bool IsSprinting
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Animator.Set("isSprinting", value);
            ShowDust();
            FollowSprinting();
        }
    }

    public bool IsGrounded
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Animator.Set("isGrounded", value);
        }
    }

    private EntityHandle Entity => _entityView?.Entity ?? EntityHandle.None;

    /// <summary>Builds the view on a new node, which isn't in a scene yet. <c>figure</c>: the name of a figure with a fixed look. Null: a player's
    /// character.</summary>
    public static CharacterView Build(bool isViewOnly = false, string? figure = null)
    {
        var rig = new Node("Rig") { new Node("Camera anchor") { LocalPosition = new(0, 1, 0) } };
        var view = new CharacterView(rig, figure) { IsViewOnly = isViewOnly };
        Component[] parts =
        [
            view, view.SkinnedMeshRenderer, view.Animator, view.IKController, view.MaterialController,
            view._footStepsAudioSource, view._audioSource,
        ];
        foreach (var part in parts) rig.Add(part);
        rig.Add(new Node("Dust") { view._dashParticles });
        rig.Add(new Node("Landing") { view._landEffect });
        rig.Add(new Node("Punch") { view.PunchEffect });
        return view;
    }

    /// <summary>Adds or removes reasons why only clips move the body. When the last one is removed, the weapon is shown again, and hands and head follow their
    /// targets.</summary>
    public void SetBusy(Busy reasons, bool holds)
    {
        _busy = holds ? _busy | reasons : _busy & ~reasons;
        IKController.Enabled = _busy == Busy.None;
        Animator.Set("isCrouching", IsBusy(Busy.Crouching | Busy.Assisting));
        ShowWeapon(!IsBusy(~KeepsWeapon));
    }

    public bool IsBusy(Busy reasons) => (_busy & reasons) != 0;

    /// <summary>Called by clips for each step. While two clips blend into each other, both call this, so a second step within a short time is
    /// ignored.</summary>
    public void OnFootStep()
    {
        if (Clock.Time - _steppedAt < ShortestStepSeconds) return;
        _steppedAt = Clock.Time;
        if (Q.IsRunning && Q.FV.MapAsset is MapDefinition map) _footStepsAudioSource.PlayWithRandomPitch(BiomeData.StepsOn(map.Biome));
    }

    /// <summary>Plays the sound of a kick. Called by the kick's clip, and for the blows of an execution.</summary>
    public void OnKick()
    {
        _audioSource.Pitch = 1;
        if (KickAudioClips.Random() is { } clip) _audioSource.PlayOnce(clip);
    }

    protected override void OnCreated() => _entityView = Node.InParents<EntityView>();

    protected override void OnFrame()
    {
        if (IsViewOnly) IKController.UpdateIKTargets();
    }

    protected override void OnViewUpdate(Game game)
    {
        var frame = game.Verified;
        if (!frame.Exists(Entity)) return;
        ShowStates(game);
        var hadFreeHands = IsAiming || IsSprinting;
        var isCharacter = frame.TryGet(Entity, out PlayerCharacter character);
        if (isCharacter) IsAiming = character.IsAiming;
        if (frame.TryGet(Entity, out CustomCharacterController3D walker))
        {
            IsGrounded = walker.IsGrounded;
            IsSprinting = walker.IsSprinting;
        }
        if (isCharacter) IsReloading = character.IsReloading;

        // Lets the character get up if he aims or runs. If a player's connection breaks while his backpack is open, no event says that it was closed.
        if (IsBusy(Busy.Crouching) && !hadFreeHands && (IsAiming || IsSprinting)) StandUp();

        Turn();
        var moveLookAngle = ShowWalk(frame);
        var looks = _aimedTarget.IsActive && IsAiming ? 1 - Math.Clamp(moveLookAngle, 0, 1) : 0;
        IKController.LookAt.SetWeight(looks, looks);
        IKController.UpdateIKTargets();
    }

    /// <summary>Shows how the character walks. Returns by how many degrees he walks to the right of where he looks.</summary>
    private float ShowWalk(Frame frame)
    {
        var isSteered = frame.TryGet(Entity, out NavMeshSteeringAgent agent);
        if (isSteered) _velocity = new(agent.Velocity.X, 0, agent.Velocity.Y);
        else if (frame.TryGet(Entity, out CharacterController3D body)) _velocity = body.Velocity;

        // While a character dashes, the dash's direction counts: in the first moment the body may still have its old velocity.
        if (frame.TryGet(Entity, out Dash dash) && dash.IsDashing) _velocity = dash.DirectionDash;
        if (IsBusy(Busy.Executing)) _velocity = LeapOver(frame);

        if (isSteered && frame.TryGet(Entity, out NavMeshPathfinder path) && frame.FindAsset<NavAgentConfig>(path.Config) is { } walk)
            Animator.Set("horizontalVelocityMagnitude", walk.Speed > 0 ? (agent.Velocity.Length / walk.Speed).ToFloat() : 0);
        else if (frame.TryGet(Entity, out CustomCharacterController3D walker))
            Animator.Set("horizontalVelocityMagnitude", walker.AnimationSpeed.ToFloat());

        var angle = ViewPieces.SignedAngle(Node.Forward, _velocity.ToVector());
        Animator.Set("moveLookAngle", angle);
        return angle;
    }

    /// <summary>The way that a character moves while he finishes off another one: usually, he leaps to the other side of his victim.</summary>
    private FixedVector3 LeapOver(Frame frame)
    {
        foreach (var victim in frame.Each<Executable>())
            if (frame.Ref<Executable>(victim) is var execution && execution.Aggressor == Entity)
                return execution.AggressorTargetPosition - execution.AggressorInitialPosition;
        return default;
    }

    private void ShowDust()
    {
        if (IsSprinting || IsBusy(Busy.Dashing)) _dashParticles.Play();
        else _dashParticles.Stop();
    }
}
