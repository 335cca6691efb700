using System.Net;
using System.Security.Cryptography;

namespace Draskel.Online;

/// All lines that a relay knows: what their players may still say on them, and when each is forgotten.
internal sealed class RelayLines(Func<TimeSpan> now)
{
    private readonly Dictionary<IPEndPoint, RelayLine> _byName = [];

    /// Each packet names its line, or whoever opens many at one address would have every packet from there compared with all of them.
    private readonly Dictionary<(IPEndPoint Client, uint Name), RelayLine> _byClient = [];

    private readonly Dictionary<Payer, Budget> _budgets = [];

    /// Those that had no lines any more. Whoever comes soon again has the same one, or he could open lines without end.
    private readonly Queue<(Budget Budget, TimeSpan Since)> _unused = new();

    /// When it is time to see whether somebody still speaks.
    private readonly PriorityQueue<RelayLine, TimeSpan> _looks = new();
    private readonly List<RelayLine> _ended = [];

    /// Whether a player has a place in a raid, by his id and secret. He gets in even when many others wait behind his address.
    public Func<string, string, bool> HasPlace { get; init; } = static (_, _) => false;

    /// Whose line leads into no room yet.
    public Strangers<RelayLine> Outside { get; } =
        new(static line => !line.HasPlace && line.Member is not { IsAsking: true }, static line => line.Member is { IsEarly: true });

    /// `name`: by which the sockets' library knows it.
    public RelayLine? Find(IPEndPoint name) => _byName.GetValueOrDefault(name);

    public RelayLine? Find(IPEndPoint client, ReadOnlySpan<byte> packet) =>
        _byClient.TryGetValue((client, Seal.NameOn(packet)), out var line) && line.Seal.Fits(packet) ? line : null;

    /// None where there are too many already: in all, from there, or this payer's.
    public RelayLine? Open(IPEndPoint client, Hello hello, string secret, Seal seal, Payer payer)
    {
        var (time, hasPlace) = (now(), HasPlace(hello.UserId, secret));
        var budget = _budgets.GetValueOrDefault(payer) ?? new Budget(payer);
        if (_byClient.ContainsKey((client, seal.Name)) || (!hasPlace && !Outside.HasRoomFor(client.Address, time)) || !budget.MayOpen(time)) return null;

        // A made-up address that nobody has.
        var name = _byName.ContainsKey(client) ? new IPEndPoint(new IPAddress(RandomNumberGenerator.GetBytes(16)), 0) : client;
        var line = new RelayLine(name, client, hello, secret, seal, budget) { HasPlace = hasPlace, HeardAt = time };
        _byName[line] = _byClient[(client, seal.Name)] = line;
        _budgets[payer] = budget;
        budget.Lines++;
        _looks.Enqueue(line, time + Network.TimeToSpeak);

        // Who comes back has one line, however many he has tried.
        if (hasPlace) End(Outside.Take(other => other.HasPlace && other.Secret == secret));
        End(Outside.Add(line, client.Address, time));
        return line;
    }

    /// False: it is too much, and dropped before the sockets' library works on it.
    public bool MaySay(RelayLine line, ReadOnlySpan<byte> words)
    {
        var (time, budget) = (now(), line.Budget!);
        line.HeardAt = time;
        line.HasSpoken |= !Contents.AskForConnection(words);
        var messages = Contents.Count(words);
        if (budget.MaySay(messages, line.Messages.TryTake(messages, time), time)) return true;
        if (budget.GoesOn(time)) _ended.Add(line);
        return false;
    }

    /// False: he has been sent too much. It is lost, as on a bad line.
    public bool MayHear(RelayLine line, int bytes)
    {
        var time = now();
        return line.Budget?.MayHear(bytes, line.Answers.TryTake(bytes, time), time) != false;
    }

    /// For those that nothing but greetings has come from. Others are forgotten when it is time.
    public void Forget(RelayLine line)
    {
        if (!Knows(line)) return;
        _byClient.Remove((line.Client, line.Seal.Name));
        _byName.Remove(line);
        Outside.Remove(line);
        if (--line.Budget!.Lines == 0) _unused.Enqueue((line.Budget, line.Budget.UnusedSince = now()));
    }

    /// To be called all the time: a crowd could open lines and never speak again.
    public void ForgetSilent()
    {
        var time = now();
        while (_looks.TryPeek(out var line, out var at) && at <= time)
        {
            _looks.Dequeue();
            if (!Knows(line)) continue;
            var end = line.HeardAt + PatienceWith(line);
            if (end > time) _looks.Enqueue(line, end < time + Doorstep.NumbersLast ? end : time + Doorstep.NumbersLast);
            else End(line);
        }

        while (_unused.TryPeek(out var unused) && time - unused.Since >= Budget.TimeToFill)
        {
            _unused.Dequeue();
            if (unused.Budget.Lines == 0 && unused.Budget.UnusedSince == unused.Since) _budgets.Remove(unused.Budget.Payer);
        }
    }

    /// Those that the sockets' library has to end.
    public RelayLine[] TakeEnded()
    {
        if (_ended.Count == 0) return [];
        RelayLine[] ended = [.. _ended];
        _ended.Clear();
        return ended;
    }

    /// It may have been forgotten, and opened anew by the same greeting.
    private bool Knows(RelayLine line) => ReferenceEquals(_byClient.GetValueOrDefault((line.Client, line.Seal.Name)), line);

    private void End(IEnumerable<RelayLine> lines)
    {
        foreach (var line in lines) End(line);
    }

    /// Those that have spoken are known for as long as their numbers are good: whoever has read a line could play it again.
    private void End(RelayLine line)
    {
        _ended.Add(line);
        if (!line.HasSpoken || line.HeardAt + PatienceWith(line) <= now()) Forget(line);
    }

    private static TimeSpan PatienceWith(RelayLine line) =>
        !line.HasSpoken ? Network.TimeToSpeak : line.IsRemembered ? ReconnectInformation.Lifetime : Doorstep.NumbersLast;
}
