/*
 * Turns the state of a headquarters person into animations, and builds the node for each person's
 * prototype. A template puts an EntityView, an NPCView and the character's body on one node. Once
 * started, the view enters Waiting; later changes pass through CurrentState, whose setter plays
 * the matching animations.
 */
namespace Draskel.Client;

/// <summary>A person of the headquarters, who waits or works.</summary>
public sealed class NPCView : Component
{
    public required NPCRole Role { get; init; }
    public required EntityView EntityView { get; init; }
    public required CharacterView CharacterView { get; init; }

    public NPCManager.NPCState CurrentState
    {
        get;
        set
        {
            // Setting the present state again doesn't restart its animations. A new view holds
            // None, the enum's zero, so the Waiting set in OnStarted counts as a change and does
            // play.
            if (value == field) return;
            field = value;
            OnStateChanged();
        }
    }

    public void SetState(NPCManager.NPCState state) => CurrentState = state;

    protected override void OnStarted() => SetState(NPCManager.NPCState.Waiting);

    private void OnStateChanged()
    {
        // None and Fighting start no animation here.
        if (CurrentState == NPCManager.NPCState.Waiting)
        {
            CharacterView.Animator.Play("WaitingIdle");
            CharacterView.Animator.Play("Free", 1);
        }
        else if (CurrentState == NPCManager.NPCState.Working) CharacterView.Animator.Play("WorkingIdle", 1);
    }
}

/// <summary>The templates that show the people of the headquarters, one for each person's prototype.</summary>
internal static class Townspeople
{
    [Templates]
    private static IEnumerable<(string, Func<Node>)> All() =>
    [
        Row("npc_shopkeeper", NPCRole.Shopkeeper, "trader", "townMotion"),
        Row("npc_builder", NPCRole.Builder, "builder", "builderMotion"),
        Row("npc_mentor", NPCRole.Mentor, "commander", "mentorMotion"),
    ];

    private static (string, Func<Node>) Row(string prototype, NPCRole role, string figure, string motion)
    {
        // Hands out the function, not a node, so each call makes a fresh entity view and body from
        // this row's values.
        return (prototype, Build);

        Node Build()
        {
            var entity = new EntityView();
            var body = CharacterView.Build(figure: figure);
            body.Animator.Controller = MotionController.Of(motion);
            return new(figure) { entity, new NPCView { Role = role, EntityView = entity, CharacterView = body }, body.Node };
        }
    }
}
