/*
 * Pins how BackendSettings.ParseAddress turns a typed server name into a WebSocket address, or
 * into null.
 */
namespace Draskel.Online.Tests;

public class BackendSettingsTests
{
    /// <summary>
    /// Names get wss, numeric addresses and localhost get ws. Without a port it is 47810; a
    /// scheme's default port vanishes from AbsoluteUri.
    /// </summary>
    [Theory]
    [InlineData("play.example.org", "wss://play.example.org:47810/")]
    [InlineData("play.example.org:443", "wss://play.example.org/")]
    [InlineData("ws://192.168.1.5", "ws://192.168.1.5:47810/")]
    [InlineData("ws://[::1]:80", "ws://[::1]/")]
    [InlineData("127.0.0.1", "ws://127.0.0.1:47810/")]
    [InlineData("localhost:5000", "ws://localhost:5000/")]
    [InlineData("http://play.example.org", null)]
    [InlineData("play.example.org/raid", null)]
    [InlineData("", null)]
    public void A_server_has_an_address(string text, string? address) => Assert.Equal(address, BackendSettings.ParseAddress(text)?.AbsoluteUri);
}
