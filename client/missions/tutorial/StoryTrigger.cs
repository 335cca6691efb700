namespace Draskel.Client;

/// <summary>Waits for the moment that a trigger in <c>content/</c> names, and then does what is written there.</summary>
public sealed class StoryTrigger : Component
{
    bool _alreadyTrigger;
    float lastTimeCheck;

    public required TriggerAction Action { get; init; }

    public static Collider Area(MapDefinition.Volume volume) => new()
    {
        Trigger = true, Shape = volume.radius == 0 ? Shape.Box : volume.height == 0 ? Shape.Sphere : Shape.Capsule,
        Size = volume.size.ToVector(), Radius = volume.radius.ToFloat(), Height = volume.height.ToFloat(),
    };

    static Progress Player => new(ResourceManager.Instance!.Wallet, LevelManager.Instance!.Levels, GameManager.Instance!.Story);

    /// <summary>Acts after the trigger's delay if all requirements are met. <c>FTUEDialogueMissionManager</c> calls this itself when a lesson's moment has
    /// come.</summary>
    public void CheckIfCanAction()
    {
        if (!Action._requirements.All(static requirement => requirement.For(Player).IsMet())) return;
        if (Action._isOneTime && _alreadyTrigger) return;
        _alreadyTrigger = true;
        After(Action._delayStart, Act);
    }

    protected override void OnCreated()
    {
        if (Action._typeTrigger != TriggerAction.TypeTrigger.OnMapLoad) return;
        SimulationEvents.SubscribeTrue<EventOnGameStart>(this, _ => Check());
        if (Q.IsPlaying) Check();
    }

    protected override void OnStarted()
    {
        lastTimeCheck = Clock.Time;
        if (Action._typeTrigger == TriggerAction.TypeTrigger.OnStart) Check();
    }

    protected override void OnEnabled()
    {
        if (Action._typeTrigger == TriggerAction.TypeTrigger.OnActivation) Check();
    }

    protected override void OnFrame()
    {
        if (Action._typeTrigger != TriggerAction.TypeTrigger.OnUpdate || _alreadyTrigger) return;
        if (Clock.Time - lastTimeCheck <= Action._delayCheckUpdateAction) return;
        lastTimeCheck = Clock.Time;
        CheckIfCanAction();
    }

    protected override void OnTriggerEntered(Collider other) => Touch(other, TriggerAction.TypeTrigger.OnVolumeEnter);
    protected override void OnTriggerLeft(Collider other) => Touch(other, TriggerAction.TypeTrigger.OnVolumeExit);

    void Touch(Collider other, TriggerAction.TypeTrigger moment)
    {
        if (Action._typeTrigger == moment && Q.IsRunning && other.Node.Get<EntityView>() is { } view && Q.IsMe(view.Entity)) Check();
    }

    void Check() => After(Action._delayCheck, CheckIfCanAction);

    void After(float seconds, Action method)
    {
        if (seconds > 0) Invoke(method, seconds);
        else method();
    }

    void Act()
    {
        switch (Action)
        {
            case TriggerDialogue { _dialogue: var lines }:
                for (var i = 0; i < lines.Length; i++) DialogueManager.Instance?.DisplayDialogue(lines[i], SkipPrevious: i == 0);
                break;
            case TriggerEvent happening:
                this.Raise(happening._eventStart);
                After(happening.delayEnd, () => this.Raise(happening._eventEnd));
                break;
            case TriggerMission { Mission: var mission }:
                MissionManager.Instance?.Missions.StartTemplateMission(GameAssets.All.Find<MissionScriptable>(mission.Id)!);
                break;
        }
    }
}

/// <summary>The triggers that <c>content/</c> has for each map.</summary>
static class StoryTriggers
{
    public static IEnumerable<Node> On(MapDefinition map)
    {
        if (!GameAssets.Only<StoryScript>().Triggers.TryGetValue(map.Name, out var actions)) yield break;
        foreach (var action in actions)
        {
            var node = new Node("Story") { new StoryTrigger { Action = action } };
            if (Array.FindIndex(map.triggers, box => box.name == action.Volume) is >= 0 and var place)
            {
                node.LocalPosition = map.triggers[place].at.ToVector();
                node.Add(StoryTrigger.Area(map.triggers[place]));
            }
            yield return node;
        }
    }
}
