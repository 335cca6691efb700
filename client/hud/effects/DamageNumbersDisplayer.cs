namespace Draskel.Client;

/// <summary>Numbers and short words that rise from the character they are about. <c>FloatingText</c> says how long each is visible.</summary>
public sealed partial class DamageNumbersDisplayer : Manager<DamageNumbersDisplayer>
{
    private const float OverEnemies = 1.5f, OverPlayers = 2.5f, OverHints = 3.125f, Secondary = .75f, SeenBeyondTheEdge = .1f;

    /// <summary><c>Rise</c>: how far a number rises. <c>OverBars</c>: how far above a health bar it begins, so that it doesn't cover the bar.</summary>
    private const float Rise = 1.6f, OverBars = .45f;

    private FloatingText? _hint;
    private float _timerHint;
    private bool _hasPlayedHitSoundThisFrame;

    /// <summary>The shortest time between two texts of <c>DisplayHint</c> or <c>DisplayAction</c>, in seconds. A text that comes sooner is dropped.</summary>
    public float TimeIntervalHint { get; init; } = 1;

    /// <summary>The place of the last hint or action. Null: it has gone.</summary>
    public Vector3? HintPlace => _hint.OrNone() is { Node.Active: true } told ? told.Node.Position : null;

    public void DisplayHint(string text, Vector3 position, Node? follow = null)
    {
        if (IsSeen(position)) Say(HintPrefab, text, InSight(position), follow);
    }

    public void DisplayAction(string text, Vector3 position, Node? follow = null)
    {
        if (IsSeen(position)) Say(ActionPrefab, text, InSight(position), follow);
    }

    public void DisplayHintShop(string text, Vector3 position, Node? follow = null) => Say(HintShopPrefab, text, position, follow);

    public FloatingText TestDamageNumber(FloatingText template, Vector3 position, int value, bool isSecondary)
    {
        var number = template.Spawn(position, value);
        if (isSecondary) number.Scale *= Secondary;
        return number;
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        PlaceTemplates();
        SimulationEvents.Subscribe<EventDamaged>(this, OnDamaged);

        // Only confirmed falls and kills are shown: "DOWN" over a character who fights on would be wrong.
        SimulationEvents.SubscribeTrue<EventLastStandStarted>(this, OnDown);
        SimulationEvents.SubscribeTrue<EventKilled>(this, OnKilled);
        SimulationEvents.Subscribe<EventHealed>(this, healed =>
        {
            var cure = healed.HealingInfo;
            if (cure.Value > 0 && Over(cure.Target, 0) is { } at) HealingNumberPrefab.Spawn(at, cure.Value);
        });
        SimulationEvents.Subscribe<EventDodged>(this, dodged =>
        {
            if (Over(dodged.Source, OverPlayers) is { } at) DodgeNumberPrefab.Spawn(at);
        });
        SimulationEvents.Subscribe<EventCantInteract>(this, refused => HintIfLocal(refused.Actor, refused.Reason));
        SimulationEvents.Subscribe<EventEntityAction>(this, action =>
        {
            if (Over(action.Entity, OverHints) is { } at) DisplayAction(action.Description.ToUpperInvariant(), at);
        });
        SimulationEvents.Subscribe<EventQuickActionFailed>(this, failed => HintIfLocal(failed.Owner, failed.Reason));
        SimulationEvents.Subscribe<EventPickablePickUpAttemptFailed>(this, failed => HintIfLocal(failed.Picker, failed.Reason));
        PickableView.OnCoinPickedUpEvent.Subscribe(this, OnCoin);
    }

    protected override void OnFrame() => _timerHint += Clock.Delta;
    protected override void OnLateFrame() => _hasPlayedHitSoundThisFrame = false;

    /// <summary>Where a number begins, <c>height</c> above the entity. Null: the entity has no view or the player can't see it, for example because smoke hides
    /// it.</summary>
    private static Vector3? Over(EntityHandle entity, float height, bool evenUnseen = false)
    {
        if (EntityViews.Find(entity) is not { } view) return null;
        var at = view.Node.Position + Vector3.UnitY * height;
        if (evenUnseen || Q.IsMe(entity)) return at;
        return IsSeen(at) && view.Node.Get<PlayerView>() is not { Stand.Active: false } ? at : null;
    }

    private static bool IsSeen(Vector3 place) => CameraRig.Game.OrNone()?.ToViewport(place) is not { } seen
        || seen.Z > 0 && MathF.Max(MathF.Abs(seen.X - .5f), MathF.Abs(seen.Y - .5f)) < .5f + SeenBeyondTheEdge;

    /// <summary>Where words about a character go: over his head, or below his feet while the HUD would cover them there.</summary>
    public static Vector3 InSight(Vector3 overHead) => ScreenPinsManager.Instance?.InSight(overHead) ?? overHead;

    private static float HeightOf(EntityHandle entity)
    {
        if (!Q.FP.Has<Enemy>(entity)) return OverPlayers;

        // A giant's health bar is so high up that the number fits below it. Over other enemies it begins above the bar.
        var bar = EntityViews.Find(entity)?.Node.Get<EnemyView>()?.BarHeight ?? 0;
        return bar > OverEnemies + Rise ? OverEnemies : MathF.Max(OverEnemies, bar + OverBars);
    }

    /// <summary>Whether a word says that this entity was killed. Not for pots and barrels, nor for players, whose deaths stand in the feed.</summary>
    private static bool IsAnnouncedWhenKilled(EntityHandle entity) =>
        Q.FP.Has<Enemy>(entity) || Q.FP.Has<AutomaticTurret>(entity) || Q.FP.Has<Drone>(entity) || Q.FP.Has<Dog>(entity);

    private static GameSettings.ColorGradientType? EnergyOf(ElementColor color) => color switch
    {
        ElementColor.Red => GameSettings.ColorGradientType.EnergyRed,
        ElementColor.Green => GameSettings.ColorGradientType.EnergyGreen,
        ElementColor.Blue => GameSettings.ColorGradientType.EnergyBlue,
        ElementColor.Cyan => GameSettings.ColorGradientType.EnergyCyan,
        ElementColor.Pink => GameSettings.ColorGradientType.EnergyPink,
        _ => null,
    };

    private FloatingText TemplateOf(in DamageInfo damage) => damage.IsCritical ? DamagerNumberCriticalPrefab : damage.Element switch
    {
        Element.Fire => DamagerNumberFirePrefab,
        Element.Ice => DamagerNumberIcePrefab,
        Element.Poison => DamagerNumberPoisonPrefab,
        Element.Electricity => DamagerNumberElectricPrefab,
        _ when damage.Heaviness == Heaviness.Heavy => DamagerNumberHeavyPrefab,
        _ when damage.Heaviness == Heaviness.Medium => DamagerNumberMediumPrefab,
        _ => DamagerNumberLightPrefab,
    };

    private void OnDamaged(EventDamaged damaged)
    {
        var damage = damaged.DamageInfo;
        var isMine = Q.IsMe(damage.Source);
        if (damage.Value <= 0 || Over(damage.Target, HeightOf(damage.Target), evenUnseen: isMine) is not { } at) return;
        if (Q.IsMe(damage.Target))
        {
            PlayHitSound((damaged.IsArmorHit ? DamagerNumberPlayerArmorPrefab : DamagerNumberPlayerPrefab).Spawn(at, damage.Value));
            return;
        }
        var number = TestDamageNumber(TemplateOf(damage), at, damage.Value, damage.IsSecondary);
        if (!damage.IsCritical && EnergyOf(damage.ElementColor) is { } energy) number.Gradient = GameSettings.Instance.GetGradient(energy);
        if (isMine) PlayHitSound(number);
    }

    private void OnDown(EventLastStandStarted fallen)
    {
        if (GameManager.Instance!.IsInSameTeamAsLocal(fallen.Source) || Over(fallen.Source, OverPlayers) is not { } at) return;
        PlayHitSound(DownPlayerPrefab.Spawn(at));
    }

    private void OnKilled(EventKilled killed)
    {
        var victim = killed.Character;
        var isMine = Q.IsMe(killed.Killer);
        if (!IsAnnouncedWhenKilled(victim) || Over(victim, HeightOf(victim), evenUnseen: isMine) is not { } at) return;
        var word = (Q.FP.TryGet(victim, out Enemy enemy) && enemy.IsSwarmEnemy ? KillSwarmPrefab : KillNumberPrefab).Spawn(at);
        if (isMine) PlayHitSound(word);
    }

    private void OnCoin(int amount, EntityHandle picker)
    {
        if (Q.IsMe(picker) && Over(picker, OverEnemies) is { } at) GoldIncomeNumberPrefab.Spawn(at, amount);
    }

    private void HintIfLocal(EntityHandle character, string text)
    {
        // The hint stands higher over a character who is down: there is a ring over his head that counts his last seconds.
        var height = Q.FP.IsDown(character) ? OverHints : OverPlayers;
        if (text.Length > 0 && Q.IsMe(character) && Over(character, height) is { } at) DisplayHint(text, at);
    }

    private void Say(FloatingText template, string text, Vector3 position, Node? follow)
    {
        if (text.Length == 0 || _timerHint < TimeIntervalHint) return;
        _timerHint = 0;

        // Removes the last words if they are still near this place: two texts on top of each other can't be read.
        if (_hint.OrNone() is { } last && Vector3.Distance(last.Node.Position, position) < OverPlayers) last.Node.Active = false;
        _hint = template.Spawn(position, text, follow);
    }

    /// <summary>Plays at most one sound in a frame, however many characters were hit.</summary>
    private void PlayHitSound(FloatingText number)
    {
        if (_hasPlayedHitSoundThisFrame || number.Source is not { } source) return;
        if (number.Clips.Length > 0) source.Clip = number.Clips[Engine.ClientRandom.Next(0, number.Clips.Length)];
        source.Play();
        _hasPlayedHitSoundThisFrame = true;
    }
}
