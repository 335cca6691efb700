namespace Draskel.Client;

/// <summary>Waits for the moment that a trigger in <c>content/</c> names, and then does what is written there.</summary>
public sealed class StoryTrigger : Component
{
    private bool _alreadyTrigger;
    private float _lastTimeCheck;

    public required TriggerAction Action { get; init; }

    public static Collider Area(MapDefinition.Volume volume) => new()
    {
        Trigger = true, Shape = volume.Radius == 0 ? Shape.Box : volume.Height == 0 ? Shape.Sphere : Shape.Capsule,
        Size = volume.Size.ToVector(), Radius = volume.Radius.ToFloat(), Height = volume.Height.ToFloat(),
    };

    private static Progress Player => new(ResourceManager.Instance!.Wallet, LevelManager.Instance!.Levels, GameManager.Instance!.Story);

    /// <summary>Acts after the trigger's delay if all requirements are met. <c>FTUEDialogueMissionManager</c> calls this itself when a lesson's moment has
    /// come.</summary>
    public void CheckIfCanAction()
    {
        if (!Action.Requirements.All(static requirement => requirement.For(Player).IsMet())) return;
        if (Action.IsOneTime && _alreadyTrigger) return;
        _alreadyTrigger = true;
        After(Action.DelayStart, Act);
    }

    protected override void OnCreated()
    {
        if (Action.TypeTrigger != TriggerAction.TriggerKind.OnMapLoad) return;
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Check());
        if (Q.IsPlaying) Check();
    }

    protected override void OnStarted()
    {
        _lastTimeCheck = Clock.Time;
        if (Action.TypeTrigger == TriggerAction.TriggerKind.OnStart) Check();
    }

    protected override void OnEnabled()
    {
        if (Action.TypeTrigger == TriggerAction.TriggerKind.OnActivation) Check();
    }

    protected override void OnFrame()
    {
        if (Action.TypeTrigger != TriggerAction.TriggerKind.OnUpdate || _alreadyTrigger) return;
        if (Clock.Time - _lastTimeCheck <= Action.DelayCheckUpdateAction) return;
        _lastTimeCheck = Clock.Time;
        CheckIfCanAction();
    }

    protected override void OnTriggerEntered(Collider other) => Touch(other, TriggerAction.TriggerKind.OnVolumeEnter);
    protected override void OnTriggerLeft(Collider other) => Touch(other, TriggerAction.TriggerKind.OnVolumeExit);

    private void Touch(Collider other, TriggerAction.TriggerKind moment)
    {
        if (Action.TypeTrigger == moment && Q.IsRunning && other.Node.Get<EntityView>() is { } view && Q.IsMe(view.Entity)) Check();
    }

    private void Check() => After(Action.DelayCheck, CheckIfCanAction);

    private void After(float seconds, Action method)
    {
        if (seconds > 0) Invoke(method, seconds);
        else method();
    }

    private void Act()
    {
        switch (Action)
        {
            case TriggerDialogue { Dialogue: var lines }:
                for (var i = 0; i < lines.Length; i++) DialogueManager.Instance?.DisplayDialogue(lines[i], skipPrevious: i == 0);
                break;
            case TriggerEvent happening:
                this.Raise(happening.EventStart);
                After(happening.DelayEnd, () => this.Raise(happening.EventEnd));
                break;
            case TriggerMission { Mission: var mission }:
                MissionManager.Instance?.Missions.StartTemplateMission(GameAssets.All.Find<MissionScriptable>(mission.Id)!);
                break;
        }
    }
}

/// <summary>The triggers that <c>content/</c> has for each map.</summary>
internal static class StoryTriggers
{
    public static IEnumerable<Node> On(MapDefinition map)
    {
        if (!GameAssets.Only<StoryScript>().Triggers.TryGetValue(map.Name, out var actions)) yield break;
        foreach (var action in actions)
        {
            var node = new Node("Story") { new StoryTrigger { Action = action } };
            if (Array.FindIndex(map.Triggers, box => box.Name == action.Volume) is >= 0 and var place)
            {
                node.LocalPosition = map.Triggers[place].At.ToVector();
                node.Add(StoryTrigger.Area(map.Triggers[place]));
            }
            yield return node;
        }
    }
}
