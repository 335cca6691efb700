namespace Draskel.Client;

/// <summary>Shows the character of a player or bot. It owns the figure and the views of the character's items, and tells camera and HUD what happens to
/// him.</summary>
public sealed partial class PlayerView : SessionCallbacks
{
    private record struct FeedbackData(string TopText, string BottomText, TextGradient? ColorGradient, int Priority);

    /// <summary>The layer on which characters are drawn at home and in some menus.</summary>
    public const int RenderingLayer = 6;

    private readonly Dictionary<int, float> _itemDiscoveryProgress = [];
    private FeedbackData? _feedback;
    private FloatingText? _shownFeedback;

    /// <summary>Raised when the view has its entity, and shows its looks and equipment.</summary>
    public static Notice<PlayerView> OnPlayerViewCreated { get; } = new();
    public static Notice<PlayerView> OnPlayerViewDestroyed { get; } = new();

    /// <summary>Raised for each other player in the local player's team, with that player's id on the server.</summary>
    public static Notice<string> OnMateMet { get; } = new();

    public EntityView EntityView { get; } = new();
    public EntityHandle Entity => EntityView.Entity;
    public CharacterView CharacterView { get; }

    /// <summary>What the camera keeps in the picture: the character, or a place ahead of it while it aims.</summary>
    public TransformMimicBehaviour AimOffset { get; } = new() { CopyRotation = false };

    /// <summary>The place of the words that say what the character took or can't do. Null: there are none.</summary>
    public Vector3? FeedbackPlace => _shownFeedback.OrNone() is { Node.Active: true } words ? words.Node.Position : null;

    /// <summary>The position of the ring that counts a fallen character's last seconds, or shows how far his revival has come. Null: he isn't down, or is
    /// already getting up.</summary>
    public Vector3? RingPlace(Frame frame) => frame.TryGet(Entity, out LastStand fall) && fall.IsActive && !fall.IsGettingUp
        ? Node.Position + LastStandTimerView.OverFallen : null;

    private bool IsLocal => Q.IsMe(Entity);

    /// <summary>Shows words over the character. Of several in one drawn frame, only the first of the highest priority appears.</summary>
    public void TryShowFeedback(string topText, string bottomText, TextGradient? colorGradient, int priority)
    {
        if (_feedback is not { } chosen || priority > Math.Max(0, chosen.Priority))
            _feedback = new(topText, bottomText, colorGradient, priority);
    }

    /// <summary>Remembers how far an item in a box has been searched out, so that the search goes on when the box is opened again.</summary>
    public void RegisterDiscoveryProgress(int instanceId, float progress) =>
        _itemDiscoveryProgress[instanceId] = _itemDiscoveryProgress.GetValueOrDefault(instanceId) + progress;

    /// <summary>How much of an item in a box the player has uncovered: 1 is all of it. -1: he has never seen the item.</summary>
    public float GetDiscoveryProgress(int instanceId) => _itemDiscoveryProgress.GetValueOrDefault(instanceId, -1);

    public void SetCosmetics(CosmeticInfo looks) =>
        CharacterView.SetLooks(looks.Gender, looks.SkinToneIndex, looks.HairColorIndex, looks.HairStyleIndex, looks.HideHelmet);

    public CosmeticInfo GetCosmetics() => new()
    {
        Gender = CharacterView.Gender, SkinToneIndex = CharacterView.SkinToneIndex, HairColorIndex = CharacterView.HairColorIndex,
        HairStyleIndex = CharacterView.HairStyleIndex, HideHelmet = CharacterView.HideHelmet,
    };

    /// <summary>Revives the local player, for the page with tools for testers.</summary>
    public void Revive() => MultiplayerManager.Send(new CommandRevive { EntityRef = Q.Me });

    protected override void OnCreated()
    {
        EntityView.Instantiated.Subscribe(this, OnEntityInstantiated);
        AimOffset.Source = Node;
        Scenes.Add(new Node("Aim offset") { LocalPosition = Node.Position, Components = { AimOffset } });
        Scenes.KeepAlive(AimOffset.Node);
    }

    protected override void OnStarted()
    {
        var own = new EntityEvents(this, EntityView);
        HearFights(own);
        HearFalls(own);
        HearEquipment(own);
        HearExecutions(own);
        HearExtraction(own);
        CharacterView.OnOutfitViewChangedEvent.Subscribe(this, _flickerer.SetNewMatFlicker);
        if (Q.IsRunning) OnResynced(Q.Game);
    }

    /// <summary>Reads the character's state from the new frame, since no events are raised for what happened before it.</summary>
    protected override void OnResynced(Game game)
    {
        DisplayEquipment(game.Predicted);
        MarkIfDown();
        if (!_securityDeath && game.Verified.IsDead(Entity)) LieDead(isFinal: game.Verified.IsDeadForGood(Entity));
        if (!_hasBoarded && game.Verified.TryGet(Entity, out PlayerCharacter character) && character.Extracted) Node.Active = false;
    }

    protected override void OnDestroyed()
    {
        OnPlayerViewDestroyed.Raise(this);
        SimulationEvents.UnsubscribeAll(this);
        AimOffset.Node.Destroy();

        // Destroys the figure itself, since it may hang below a helicopter instead of this view.
        CharacterView.Node.Destroy();
    }

    protected override void OnViewUpdate(Game game)
    {
        ShowStates(game.Verified);
        if (_mateName.Length == 0 && IsMate) MeetMate(game.Verified);
        WatchConnection();
        if (!IsLocal) return;
        game.SetPredictionArea(Node.Position.ToFixed(), DebugOptions.CullingRadius);
        var ahead = CharacterView.IsAiming ? AimedWay().XOY() * DebugOptions.CurrentOffsetMaxDistance : Vector3.Zero;
        AimOffset.Offset = Vector3.Lerp(AimOffset.Offset, ahead, Math.Clamp(DebugOptions.CurrentOffsetSpeed * Clock.Delta, 0, 1));
    }

    protected override void OnLateFrame()
    {
        if (_feedback is not { } chosen) return;
        _feedback = null;
        _textualFeedback.Top = chosen.TopText;
        _textualFeedback.Bottom = chosen.BottomText;
        _textualFeedback.Gradient = chosen.ColorGradient;

        // Hides the last words if the new ones are the same. A player who tries to heal under fire would otherwise fill the picture with them.
        if (_shownFeedback.OrNone() is { } last && (last.Top, last.Bottom) == (chosen.TopText, chosen.BottomText)) last.Node.Active = false;
        _shownFeedback = _textualFeedback.Spawn(DamageNumbersDisplayer.InSight(Node.Position + 2 * Vector3.UnitY));
    }

    private void OnEntityInstantiated(Game game)
    {
        var frame = game.Predicted;
        if (frame.Has<PlayerCharacter>(Entity)) SetCosmetics(new(Entity, frame));
        DisplayEquipment(frame);
        if (GameManager.IsAtHome)
        {
            // At home, characters look towards the camera.
            Stand.LocalEuler = new(0, 180, 0);
            Node.SetLayer(RenderingLayer, withChildren: true);
        }
        if (CharacterView.IsViewOnly) return;

        // Handlers of this notice find out which player is the local one, so the next lines come after it.
        OnPlayerViewCreated.Raise(this);
        ShowForwardPointer();
        ShowSide();
        GameManager.OnLocalPlayerViewCreatedEvent.Subscribe(this, ShowSide);
    }

    private void MeetMate(Frame verified)
    {
        if (!verified.TryGet(Entity, out PlayerLink link) || link.Player.IsNone) return;
        _mateName = link.Username.ToString();
        OnMateMet.Raise(link.UserId.ToString());
    }

    private void ShowForwardPointer()
    {
        var isPlaying = IsLocal && !GameManager.IsAtHome && !_securityDeath;
        ForwardPointer.Active = isPlaying && !Q.FP.Has<HFSMAgent>(Entity);
    }

    /// <summary>Shows which team the character is in. The local player and his mates are also seen through houses, but opponents aren't.</summary>
    private void ShowSide()
    {
        var isRival = GameManager.Instance is { } manager && manager.LocalView.Alive() && !manager.IsInSameTeamAsLocal(Entity);
        _ring.Color = isRival ? Theirs : Ours;
        CharacterView.IsRival = isRival;
        CharacterView.SkinnedMeshRenderer.ShinesThrough = !isRival && !GameManager.IsAtHome;
    }

    private static Vector2 AimedWay() => PlayerControlsManager.Instance is not { } controls ? Vector2.Zero
        : controls.QuickActionJoystick1.Direction != Vector2.Zero ? controls.QuickActionJoystick1.Direction
        : controls.AimJoystick.Direction;
}
