/*
 * Parses one text by recursive descent, with _at as the cursor that the methods share.
 * MachineBuilder makes a reader for each text and calls ReadAction or ReadCondition once.
 * Conditions pass through ReadAnyOf, ReadAllOf and ReadPart, so "or" binds weakest and "not"
 * strongest. Names end in LeafCatalogue or, if they are among the words, in a nested reader for
 * their meaning. A null result means that the mistake has already been reported.
 */
namespace Draskel.Lockstep;

/// <summary>Reads the steps and questions of a state machine: <c>Strafe(HasStrafeAbility=$HasStrafeAbility)</c>, <c>event Warned</c>, <c>not (IsDead or IsDown)
/// and DiceRoll(ChancePercentage=3)</c>.</summary>
internal sealed class MachineReader(string text, IReadOnlyDictionary<string, string> words, LeafValues leaves, Action<string> fault)
{
    private int _at;
    private int _depth;

    public LeafAction? ReadAction()
    {
        var name = ReadName();
        // Words are looked up first, so a word hides a step of the same name. The nested reader
        // checks the end of the meaning, this one the end of its own text.
        if (words.ContainsKey(name)) return Ended(Within(name, static inner => inner.ReadAction()));
        return Ended(LeafCatalogue.Create<LeafAction>(name, ReadValues(), leaves, fault));
    }

    public Condition? ReadCondition() => Ended(ReadAnyOf());

    /// <summary>
    /// "A or B and C" becomes AnyOf(A, AllOf(B, C)).
    /// </summary>
    private Condition? ReadAnyOf() => ReadJoined("or", ReadAllOf, parts => new AnyOf(parts));

    private Condition? ReadAllOf() => ReadJoined("and", ReadPart, parts => new AllOf(parts));

    private Condition? ReadJoined(string word, Func<Condition?> next, Func<Condition[], Condition> join)
    {
        var parts = new List<Condition?> { next() };
        while (TakeWord(word)) parts.Add(next());
        // A failed part only counts here, after the others have been read, so that their mistakes
        // are reported too. A single part is returned without a wrapper.
        return parts.Contains(null) ? null : parts.Count == 1 ? parts[0] : join([.. parts!]);
    }

    private Condition? ReadPart()
    {
        if (TakeWord("not")) return ReadPart() is { } part ? new Not(part) : null;
        if (TakeWord("always")) return new Always();
        if (TakeWord("event")) return ReadEvent();
        if (Take('('))
        {
            var inner = ReadAnyOf();
            if (!Take(')')) fault("a bracket isn't closed.");
            return inner;
        }

        var name = ReadName();
        // The meaning is read as a unit, as if in brackets: if Calm stands for "A or B", "Calm and
        // C" is AllOf(AnyOf(A, B), C).
        if (words.ContainsKey(name)) return Within(name, static inner => inner.ReadCondition());
        return LeafCatalogue.Create<Condition>(name, ReadValues(), leaves, fault);
    }

    private Condition? ReadEvent()
    {
        var name = ReadName();
        var events = leaves.Assets.AgentEvents;
        if (events.Bit(name) is var bit and not 0) return new EventPending(bit);
        fault($"agents are never told \"{name}\".{NameSuggestions.Suggest(name, events.Names)}");
        return null;
    }

    private List<(string, string)> ReadValues()
    {
        if (!Take('(')) return [];
        var values = ReadList();
        if (!Take(')') && _at < text.Length) fault("a bracket isn't closed.");
        return values;
    }

    /// <summary>Reads <c>Name=value, Name=value</c>, up to a bracket or the end. An entry of <c>StateMachine.Words</c> may stand for some of these
    /// values.</summary>
    private List<(string, string)> ReadList()
    {
        var values = new List<(string, string)>();
        for (SkipSpace(); _at < text.Length && text[_at] != ')'; SkipSpace())
        {
            var name = ReadName();
            if (name != "" && Take('='))
            {
                values.Add((name, ReadValue()));
            }
            else if (words.ContainsKey(name))
            {
                // With Slow standing for "Speed=1", the list "Range=3, Slow" gives Range 3 and
                // Speed 1.
                values.AddRange(Within(name, static inner => inner.ReadList()) ?? []);
            }
            else
            {
                fault(name == "" || Take('(')
                    ? "values are written as (Name=value, Name=value)."
                    : $"there is no \"{name}\" among the machine's words.{NameSuggestions.Suggest(name, words.Keys)}");
                // Jumping to the end stops the loop, which could otherwise meet the same unread
                // character forever. It also keeps Ended from reporting the rest.
                _at = text.Length;
            }

            Take(',');
        }

        return values;
    }

    private string ReadValue()
    {
        var start = _at;
        var open = 0;
        // Commas and brackets inside a value's own brackets belong to it. In "Offset=(1, 2),
        // Speed=3)", open is 1 at the first comma and 0 at the second, so the value is "(1, 2)".
        for (; _at < text.Length; _at++)
        {
            if (text[_at] == '(') open++;
            else if (text[_at] == ')' && open-- == 0) break;
            else if (text[_at] == ',' && open == 0) break;
        }

        return text[start.._at].Trim();
    }

    /// <summary>Reads the text that an entry of <c>StateMachine.Words</c> stands for.</summary>
    private T? Within<T>(string word, Func<MachineReader, T?> read) where T : class
    {
        // Words can be nested eight deep. The ninth level is refused, which ends a circle before
        // the stack overflows.
        if (_depth >= 8)
        {
            fault("its words explain each other in a circle.");
            return null;
        }

        // While the meaning is being read, the word is on top of the stack, and MachineBuilder
        // adds it to each fault.
        leaves.Words.Push(word);
        var result = read(new MachineReader(words[word], words, leaves, fault) { _depth = _depth + 1 });
        leaves.Words.Pop();
        return result;
    }

    private T? Ended<T>(T? result) where T : class
    {
        SkipSpace();
        if (_at >= text.Length) return result;
        // Text left after a failed result is only a consequence of that failure, so it isn't
        // reported again.
        if (result != null) fault($"\"{text[_at..]}\" is too much.");
        return null;
    }

    private string ReadName()
    {
        SkipSpace();
        var start = _at;
        while (_at < text.Length && (char.IsLetterOrDigit(text[_at]) || text[_at] == '_')) _at++;
        return text[start.._at];
    }

    private bool TakeWord(string word)
    {
        var before = _at;
        // Compares a whole name, so "order" isn't taken for "or". If it differs, the cursor goes
        // back for the next attempt.
        if (ReadName() == word) return true;
        _at = before;
        return false;
    }

    private bool Take(char c)
    {
        SkipSpace();
        if (_at >= text.Length || text[_at] != c) return false;
        _at++;
        return true;
    }

    private void SkipSpace()
    {
        while (_at < text.Length && text[_at] == ' ') _at++;
    }
}
