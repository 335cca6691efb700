using Draskel.Engine.Themes;

namespace Draskel.Client;

/// <summary>A target for players who learn to shoot. It falls over when it is killed, and gets up again. In the lesson about shooting, it stays down.</summary>
public sealed class PracticeTargetView : RaidObjectView
{
    public static Notice OnKillTargetByLocalPlayer { get; } = new();

    /// <summary>Seconds until a killed target gets up again. Below zero, it stays down.</summary>
    public float DelayBeforeGetUp { get; init; } = 2;
    public required Flickerer Flickerer { get; init; }
    public required StatusEffects Statuses { get; init; }
    public SceneEvent OnKillTarget { get; } = new();

    private Node Body => Node.Children[0];

    /// <summary>The number over the target. It is hidden while the target lies on the ground.</summary>
    private Node Health => Node.Children.First(static child => child.Name == "Health");

    /// <summary>Whether the player is in the lesson about shooting. There, each target counts once and stays down. If the first one got up again, the player
    /// would go on shooting at it.</summary>
    private static bool IsLesson => GameManager.Instance is { AvoidFTUE: false, Chapter: Chapter.Arrival };

    public void ScaleDown() => Body.Scale(0, .5f).Ease(Ease.InBack);

    protected override void OnStarted()
    {
        Hear<EventDamaged>(static e => e.DamageInfo.Target, _ => OnDamaged());
        Hear<EventDamageOverTimeStarted>(static e => e.Entity, started => Statuses.Begin(started.Element));
        Hear<EventDamageOverTimeEnded>(static e => e.Entity, ended => Statuses.End(ended.Element));
        Hear<EventStunned>(static e => e.StunInfo.Target, stunned => Statuses.Stun(stunned.StunInfo.Element));
        Hear<EventRecoveredFromStun>(static e => e.Source, _ => Statuses.Recover());
        HearTrue<EventKilled>(static e => e.Character, killed => OnKilled(killed.Killer));
    }

    [Template("practice_target")]
    private static Node Build()
    {
        var root = new Node("Practice target") { new EntityView() };
        var body = root.Model("practice_target");
        root.Add(new PracticeTargetView
        {
            Flickerer = root.Flickering(body),
            Statuses = new(body.Node.Pivot("Middle", new(0, .9f, 0)), body.Node.Pivot("Head", new(0, 1.6f, 0))),
        });

        // Shows the target's health as a number, so that players learn how much damage a shot does.
        var health = new WorldText { Style = Theme.Caption };
        root.Add(new Node("Health") { LocalPosition = new(0, 2.5f, 0), LocalScale = new(.2f), Components = { health } });
        root.Add(new HealthView { HpText = health });
        return root;
    }

    private void OnDamaged()
    {
        Tweens.Kill(Body, complete: true);
        Body.PunchRotation(new(5, 0, 0), .25f, vibrato: 1);
        Flickerer.Flicker();
    }

    private void OnKilled(EntityHandle killer)
    {
        Tweens.Kill(Body, complete: true);
        Health.Active = false;
        Body.LocalRotation = Quaternion.Identity;
        Body.LocalRotate(new(90, 0, 0), 1).Ease(Ease.OutBounce);
        if (Q.IsMe(killer)) OnKillTargetByLocalPlayer.Raise();
        OnKillTarget.Raise();
        if (DelayBeforeGetUp < 0 || (Q.IsMe(killer) && IsLesson)) return;
        Invoke(() =>
        {
            Health.Active = true;
            Body.LocalRotate(Vector3.Zero, 1).Ease(Ease.OutElastic);
        }, DelayBeforeGetUp);
        MultiplayerManager.Send(new CommandRevive { EntityRef = Entity });
    }
}
