namespace Draskel.Client;

/// <summary>Gives the player experience for each enemy that he kills. How much it is stands in <c>content/bounties</c>.</summary>
public sealed class KillXp : Component
{
    protected override void OnCreated() => EnemyView.OnEnemyKilledByLocalPlayer.Subscribe(this, static victim =>
    {
        if (!Q.FP.TryGet(victim.Entity, out Enemy enemy) || enemy.Config.Find(Q.FP) is not { } config) return;
        LevelManager.Instance!.AddXpBonus("KillEnemy", XPType.Kills, config.Xp, playFeedback: true);
    });
}
