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
        var due = _damages.FindAll(damage => damage.Mended != null || damage.AgeIn(trial) >= mend);
        if (count > 0 && due.Count == 0)
            yield return $"No damage could be watched to its end. The first is done {FirstSecond} s into the raid: give it more --seconds or --minutes.";
        foreach (var damage in due)
        {
            if (!(damage.Noticed < notice)) yield return $"{damage.Entity} had to be noticed within {notice.TotalSeconds:n2} s.";
            if (!(damage.Mended < mend)) yield return $"{damage.Entity} had to be mended within {mend.TotalSeconds:n2} s.";
            if (damage.Report != "" && damage.CountTold(trial) == 0 && damage.Witnesses.Any(witness => witness.Peer.Awake - witness.Since > notice))
                yield return $"Nobody else was told of {damage.Entity}.";
        }
    }

    public void Strike(Trial trial)
    {
        var last = _damages.LastOrDefault();
        if (last is { Mended: null }) Watch(last, trial);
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
        _damages.Add(new Damage(peer, victim, frame.Number, peer.Awake, trial.Tick, peer.Hands.Resyncs, peer.Hands.Reports.Count));
    }

    private void Watch(Damage damage, Trial trial)
    {
        var peer = damage.Peer;
        if (peer.Session.IsOver)
        {
            // The player has left, and his damaged frame with him.
            _damages.Remove(damage);
            return;
        }

        if (damage.Noticed == null && peer.LoggedLines.Any(line => line.Tick >= damage.Tick && line.Text.Contains("isn't here")))
            damage.Noticed = damage.AgeIn(trial);
        if (damage.Noticed == null || !peer.IsRight || peer.Hands.Resyncs == damage.ResyncsBefore) return;

        damage.Mended = damage.AgeIn(trial);
        damage.Report = peer.Hands.Reports.Skip(damage.ReportsBefore).LastOrDefault("");
        damage.Witnesses = [.. trial.Peers.Where(other => other != peer && other.IsEstablished).Select(static other => (other, other.Awake))];
        peer.IsDamaged = false;
        _next = trial.Now + TimeSpan.FromSeconds(3 + (_random.NextDouble() * 5));
    }

    /// <summary>A flipped bit. <c>Since</c> and <c>SinceTick</c>: the machine's time (<c>TrialPeer.Awake</c>) and the relay's tick when it was flipped.</summary>
    public sealed record Damage(TrialPeer Peer, EntityHandle Entity, int Tick, TimeSpan Since, int SinceTick, int ResyncsBefore, int ReportsBefore)
    {
        /// <summary>How long it took until the machine knew that its frame was wrong, and until it was right again (see <c>AgeIn</c>).</summary>
        public TimeSpan? Noticed { get; set; }
        public TimeSpan? Mended { get; set; }

        /// <summary>The fields that differed, one a line. Empty: the machine had stood still, and hadn't reached the tick of the relay's frame. So it had no
        /// frame of its own to compare with that.</summary>
        public string Report { get; set; } = "";

        /// <summary>The other peers that were there when the damage was mended, and their time then. Some may have left before the report could reach
        /// them.</summary>
        public (TrialPeer Peer, TimeSpan Since)[] Witnesses { get; set; } = [];

        /// <summary>How long the player has played on with the damage. While his machine or the whole raid stands still, nothing can be noticed, and nothing
        /// goes wrong.</summary>
        public TimeSpan AgeIn(Trial trial)
        {
            var (awake, played) = (Peer.Awake - Since, TimeSpan.FromSeconds((trial.Tick - SinceTick) / 60.0));
            return awake < played ? awake : played;
        }

        /// <summary>How many other peers got the report of this damage. Only its first line is looked for, since they log the whole report in one.</summary>
        public int CountTold(Trial trial)
        {
            var first = Report.Split(Environment.NewLine)[0];
            return first == "" ? 0 : trial.AllPeers.Count(other => other != Peer && other.LoggedLines.Exists(line => line.Text.Contains(first)));
        }
    }
}
