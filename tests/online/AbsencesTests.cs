namespace Draskel.Online.Tests;

public sealed class AbsencesTests
{
    /// Whoever has pulled his cable could wait until the relay has forgotten it, and would have his things twice.
    [Theory]
    [InlineData(6, 0, true)]
    [InlineData(8, 0, false)]
    [InlineData(0, 7, true)]
    [InlineData(0, 8, false)]    // a crowd that somebody makes up can't fill the memory
    public void A_relay_knows_for_days_who_has_missed_others(int days, int crowd, bool isKnown)
    {
        var absences = new Absences(most: 9);
        absences.Miss("raid", "Ann", TimeSpan.Zero);

        // Their places are no more than one each.
        for (var i = 0; i < 20; i++)
        {
            absences.Forget("raid", "Ann");
            absences.Miss("raid", "Ann", TimeSpan.FromMinutes(i));
        }

        for (var i = 0; i < crowd; i++) absences.Miss("raid", $"{i}", TimeSpan.FromHours(1));
        absences.End("another raid", crowd == 0 ? "Ann" : "0", DisconnectCause.CalledOff, TimeSpan.FromDays(days) + TimeSpan.FromHours(1.5));
        Assert.Equal((isKnown, null), (absences.HasMissedOthers("raid", "Ann"), absences.EndOf("raid", "Ann")));
    }
}
