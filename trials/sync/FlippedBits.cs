using Draskel.Lockstep;

namespace Draskel.Trials.Sync;

/// <summary>Damages the verified frame of one machine after another, <c>count</c> times in all: flips one bit in a value that no rule writes again, and checks
/// that the machines notice and repair it.</summary>
public sealed class FlippedBits(int count, int seed) : IMishap
{
    /// <summary>The damaged field, an entity's maximum health: it is set when the entity is created, and only read from then on.</summary>
    private const string Field = "MaxValue";

    private const int FirstSecond = 10;

    /// <summary>At most how long mending a damage may take after it was noticed.</summary>
    private static readonly TimeSpan TimeToMend = TimeSpan.FromSeconds(4);

    private readonly Random _random = new(seed);
    private readonly List<Damage> _damages = [];
    private TimeSpan _next = TimeSpan.FromSeconds(FirstSecond);

    /// <summary>The flipped bits so far, without those of players who left before the damage was repaired. The list is complete only after the trial.</summary>
    public IEnumerable<Damage> Damages => _damages;

    /// <summary>What went wrong: a flipped bit wasn't noticed or mended in time, no other peer got the report of it, or no flipped bit could be watched to its
    /// end. Empty: nothing.</summary>
    public IEnumerable<string> Complaints(Trial trial)
    {
        var notice = trial.Patience;
        var mend = trial.Patience + TimeToMend;

        // Damage that was done just before the end may not be repaired yet, and doesn't count.
        var due = _damages.FindAll(damage => damage.Mended != null || trial.Now - damage.Since >= mend);
        if (count > 0 && due.Count == 0)
            yield return $"No damage could be watched to its end. The first is done {FirstSecond} s into the raid: give it more --seconds or --minutes.";
        foreach (var damage in due)
        {
            if (!(damage.Noticed - damage.Since < notice)) yield return $"{damage.Entity} had to be noticed within {notice.TotalSeconds:n2} s.";
            if (!(damage.Mended - damage.Since < mend)) yield return $"{damage.Entity} had to be mended within {mend.TotalSeconds:n2} s.";
            if (damage.CountTold(trial) == 0) yield return $"Nobody else was told of {damage.Entity}.";
        }
    }

    public void Strike(Trial trial)
    {
        var last = _damages.LastOrDefault();
        if (last is { Mended: null }) Watch(last, trial.Now);
        else if (_damages.Count < count && trial.Now >= _next) Flip(trial);
    }

    private void Flip(Trial trial)
    {
        var able = trial.Peers.Where(peer => peer.IsEstablished).ToArray();
        if (able.Length < 2) return;

        var peer = able[_random.Next(able.Length)];
        var frame = peer.Session.Game!.Verified;
        var health = frame.Context.Schema.Find("Health")!;
        var living = new List<EntityHandle>();
        foreach (var entity in frame.Each())
        {
            if (frame.Has(entity, health)) living.Add(entity);
        }

        var victim = living[_random.Next(living.Count)];
        health.Serialize(frame, victim, new FieldDamage(frame, Field, _random.Next(31)));
        peer.IsDamaged = true;
        _damages.Add(new Damage(trial.Now, peer, victim, frame.Number));
    }

    private void Watch(Damage damage, TimeSpan now)
    {
        var peer = damage.Peer;
        if (peer.Session.IsOver)
        {
            // The player has left, and his damaged frame with him.
            _damages.Remove(damage);
            return;
        }

        if (damage.Noticed == null && peer.LoggedLines.Any(line => line.Tick >= damage.Tick && line.Text.Contains("isn't here")))
            damage.Noticed = now;
        if (damage.Noticed == null || !peer.IsRight || peer.Hands.Reports.Count == 0) return;

        damage.Mended = now;
        damage.Report = peer.Hands.Reports[^1];
        peer.IsDamaged = false;
        _next = now + TimeSpan.FromSeconds(3 + (_random.NextDouble() * 5));
    }

    public sealed record Damage(TimeSpan Since, TrialPeer Peer, EntityHandle Entity, int Tick)
    {
        public TimeSpan? Noticed { get; set; }
        public TimeSpan? Mended { get; set; }
        public string Report { get; set; } = "";

        /// <summary>How many other peers got the report of this damage.</summary>
        public int CountTold(Trial trial) =>
            Report == "" ? 0 : trial.AllPeers.Count(other => other != Peer && other.LoggedLines.Exists(line => line.Text.Contains(Report)));
    }
}
