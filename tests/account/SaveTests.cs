using System.Text;
using System.Text.Json;

namespace Draskel.Accounts.Tests;

public sealed class SaveTests
{
    /// <summary>Disks sometimes flip a bit. The game has to notice that, and then reads the save before this one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_flipped_bit_is_never_taken_for_what_was_saved(bool legibly)
    {
        var save = new SaveObject { Save = { ["gold"] = 4096, ["story"] = "é" }, FloatData = { ["angle"] = float.NaN } };
        var bytes = Encoding.UTF8.GetBytes(save.Write(legibly));
        var whole = Content(bytes);
        Assert.NotNull(whole);
        for (var bit = 0; bit < bytes.Length * 8; bit++)
        {
            bytes[bit / 8] ^= (byte)(1 << bit % 8);
            Assert.True((Content(bytes) ?? whole) == whole, $"bit {bit} was overlooked");
            bytes[bit / 8] ^= (byte)(1 << bit % 8);
        }
    }

    [Fact]
    public void Older_saves_and_those_changed_by_hand_have_no_checksum_and_are_read()
    {
        var text = new SaveObject { Save = { ["gold"] = 4096 } }.Write();
        var changed = "{" + text[(text.IndexOf(',') + 1)..].Replace("4096", "5000");
        Assert.Equal(5000, (int)SaveObject.Read(changed).Save["gold"]!);
    }

    private static string? Content(byte[] bytes)
    {
        try
        {
            return SaveObject.Read(Encoding.UTF8.GetString(bytes)).Write();
        }
        catch (JsonException)
        {
            return null;
        }
    }
}
