using Draskel.Engine;
using Draskel.Lockstep;
using Draskel.Simulation;
using Busy = Draskel.Client.CharacterView.Busy;

namespace Draskel.Client.Playing;

/// <summary>Compares in each frame what views and HUD show with the verified frame.</summary>
internal sealed class DisplayedStateCheck
{
    private readonly Dictionary<(string What, EntityHandle Who), float> _wrongFor = [];

    private HealthDisplayer? _ownBar;

    /// <summary>What the player's own health bar showed for each tick while the tick was only predicted.</summary>
    private readonly Dictionary<int, int> _healthShownAt = [];

    /// <summary>How many ticks were predicted at once, at most. The more there are, the more can be shown wrongly.</summary>
    public int MostTicksPredicted { get; private set; }

    /// <summary>How many seconds a wrong state was shown, at most.</summary>
    public float Longest { get; private set; }
    public int Compared { get; private set; }
    public int WrongForAMoment { get; private set; }
    public string Worst { get; private set; } = "nothing wrong";

    public void Compare(float seconds)
    {
        if (!Q.IsPlaying || !Q.FV.Exists(Q.Me))
        {
            _wrongFor.Clear();
            _healthShownAt.Clear();
            return;
        }
        foreach (var view in Scenes.FindAll<PlayerView>()) CompareCharacter(view, seconds);
        CompareHud(seconds);
    }

    private void CompareCharacter(PlayerView view, float seconds)
    {
        var frame = Q.FV;
        var entity = view.Entity;
        var rig = view.CharacterView;
        if (!frame.TryGet(entity, out PlayerCharacter character) || character.Extracted || !frame.TryGet(entity, out Health health)) return;
        var hidden = frame.Ref<Target>(entity).HiddenBy(frame);
        var isFoe = !GameManager.Instance!.IsInSameTeamAsLocal(entity);
        Note("unseen", rig.Node.ActiveInTree == !(isFoe && hidden == InvisibilityType.Total));
        Note("shimmering", rig.SkinnedMeshRenderer.SharedMaterials[0].Blend == Blend.SeeThrough == (hidden == InvisibilityType.Partial));
        Note("dead", rig.IsBusy(Busy.Dead) == health.IsDead);
        if (health.IsDead) return;
        Note("stunned", rig.IsBusy(Busy.Stunned) == frame.Ref<Stun>(entity).IsActive);
        Note("thrown down", rig.IsBusy(Busy.KnockedDown) == frame.Ref<KnockDown>(entity).IsActive);

        // The local player's dash is compared with the predicted frame, since it is shown at once.
        Note("dashing", rig.IsBusy(Busy.Dashing) == (Q.IsMe(entity) ? Q.FP : frame).Ref<Dash>(entity).IsDashing);
        Note("down", rig.IsBusy(Busy.Down) == frame.Ref<LastStand>(entity).IsActive);

        // A character that loots may kneel, whatever `Kneels` says: a box only knows the last player who opened it, but players who opened it before kneel
        // there, too.
        Note("kneeling", character.TimeSinceStartedLooting > 0 || rig.IsBusy(Busy.Crouching | Busy.Assisting) == Kneels(frame, entity));

        void Note(string what, bool isRight) => Add(what, entity, isRight, seconds);
    }

    /// <summary>Whether the player kneels at a box for several players, or beside a mate who is down.</summary>
    private static bool Kneels(Frame frame, EntityHandle entity)
    {
        foreach (var box in frame.Each<Container, Interactable>())
            if (frame.Ref<Interactable>(box).User == entity && !frame.Ref<Container>(box).IsSolo) return true;
        foreach (var mate in frame.Each<LastStand>())
            if (frame.Ref<LastStand>(mate).AssistingEntity == entity) return true;
        return false;
    }

    private void CompareHud(float seconds)
    {
        var frame = Q.FV;
        var hud = HUDManager.Instance!;
        var me = Q.Me;
        if (!frame.TryGet(me, out Health health)) return;
        Add("the HUD", me, hud.InRaidHUD.Node.Active == !health.IsDead, seconds);
        if (health.IsDead) return;

        _ownBar ??= hud.Node.AllInChildren<HealthDisplayer>().Single(bar => bar.IsLocal);
        _healthShownAt[Q.FP.Number] = int.Parse(_ownBar.GetHealthValueString());
        MostTicksPredicted = Math.Max(MostTicksPredicted, Q.FP.Number - frame.Number);
        if (_healthShownAt.Remove(frame.Number, out var guessed)) Add("the health bar", me, guessed == health.CurrentValue, seconds);
        if (!frame.TryGetTeam(me, out var team)) return;
        var score = frame.Heap.List(frame.Global.Teams)[team].Score;

        // Reads the number of points from the gauge. It shows "31 / 50", or once the goal is reached "51", perhaps with the sign for gold.
        var shown = new string([.. hud.GoalDisplay.GoalProgressAmountText.Value.TakeWhile(char.IsAsciiDigit)]);
        Add("the gauge", me, shown == $"{score}", seconds);
    }

    private void Add(string what, EntityHandle who, bool isRight, float seconds)
    {
        Compared++;
        if (!isRight) WrongForAMoment++;
        var wrong = _wrongFor[(what, who)] = isRight ? 0 : _wrongFor.GetValueOrDefault((what, who)) + seconds;
        if (wrong <= Longest) return;
        Longest = wrong;
        Worst = $"\"{what}\" of {who} was wrong for {wrong:0.00} s";
    }
}
