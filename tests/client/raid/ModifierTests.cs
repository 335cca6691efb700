namespace Draskel.Client.Tests;

public sealed class ModifierTests
{
    static readonly GameModifier[] all = [.. GameAssets.All.All.OfType<GameModifier>()];

    [Fact]
    public void Only_the_leaders_client_acts()
    {
        var raid = new Raid { IsLeader = false };
        foreach (var modifier in all) raid.Play(modifier, seconds: 100);
        Assert.Empty(raid.Sent);
        raid.IsLeader = true;
        foreach (var modifier in all) raid.Play(modifier, seconds: 100);
        Type[] commands = [typeof(SetSprintBonusCommand), typeof(SpawnBossCommand), typeof(SetFriendlyCommand), typeof(SpawnPatternCommand)];
        Assert.Equal(commands.ToHashSet(), raid.Sent.Select(command => command.GetType()).ToHashSet());
    }

    [Fact]
    public void A_boss_stands_in_the_middle_of_maps_that_have_no_place_for_him()
    {
        var raid = new Raid();
        raid.Play(all.OfType<GameModifier_BossFight>().First(), seconds: 1);
        raid.BossSpawnPoints = [new(7, 0, 3)];
        raid.Play(all.OfType<GameModifier_BossFight>().First(), seconds: 1);
        Assert.Equal([new(0, Fixed.Half, 0), new(7, Fixed.Half, 3)], raid.Sent.Cast<SpawnBossCommand>().Select(boss => boss.Position));
    }

    [Fact]
    public void Packs_drop_beside_one_of_each_team_at_a_time_and_again_after_a_while()
    {
        var raid = new Raid { Characters = [(1, new(10, 0, 0)), (1, new(11, 0, 0)), (2, new(20, 0, 0))] };
        var infestation = all.OfType<GameModifier_Infestation>().Single();
        var wait = infestation._timeBetweenInfestation.ToFloat();
        raid.Play(infestation, wait - 1);
        Assert.Empty(raid.Sent);
        raid.Play(infestation, 2 * wait + 1);
        int[] teams = [.. raid.Sent.Cast<SpawnPatternCommand>().Select(pack => pack.Position.X.ToInt() / 10)];
        Assert.Equal([1, 1, 2, 2], teams.Order());
        Assert.Equal(2, teams[..2].Distinct().Count());
    }

    sealed class Raid : IModifiedRaid
    {
        public List<Command> Sent { get; } = [];
        public bool IsLeader { get; set; } = true;
        public ClientRandom Random { get; } = new(1);
        public EnemyTable EnemyTable { get; } = GameAssets.Find<EnemyTable>("foes_militia");
        public IReadOnlyList<FixedVector3> BossSpawnPoints { get; set; } = [];
        public IEnumerable<(int Team, FixedVector3 Position)> Characters { get; init; } = [(1, default)];
        public float SinceLastPack { get; set; }

        public void Send(Command command) => Sent.Add(command);

        public void Play(GameModifier modifier, float seconds)
        {
            modifier.OnStart(this);
            for (var passed = 0f; passed < seconds; passed += .1f) modifier.OnUpdate(this, .1f);
        }
    }
}
