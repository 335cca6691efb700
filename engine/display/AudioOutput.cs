using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Draskel.Engine.Audio.Mastering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Plays the mixer's sound. Silent where there is no sound card.</summary>
public sealed unsafe class AudioOutput : IDisposable
{
    private const int Channels = 2;

    private static readonly TimeSpan MostToClose = TimeSpan.FromSeconds(1);

    private readonly bool _isOpen;
    private readonly AudioStream _stream;

    /// <summary><c>order</c>: beginnings of sounds' names, such as "ui.". The sounds are generated in this order.</summary>
    public AudioOutput(params string[] order)
    {
        if (!MayHaveDevice) return;
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady()) return;
        _isOpen = true;
        _stream = Raylib.LoadAudioStream(SoundClip.SampleRate, 16, Channels);
        Raylib.SetAudioStreamCallback(_stream, &Fill);
        Raylib.PlayAudioStream(_stream);
        Sounds.TurnOn(order);
    }

    /// <summary>Whether there may be a sound device. If there is none, an attempt to open it fills the console with errors of the sound system.</summary>
    private static bool MayHaveDevice =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/snd") || Environment.GetEnvironmentVariable("PULSE_SERVER") != null
        || File.Exists(Path.Combine(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/run", "pulse/native"));

    /// <summary>Closes the device on a thread of its own: if the system's sound server has ended or started anew meanwhile, the library waits for the old one
    /// for ever.</summary>
    public void Dispose()
    {
        if (!_isOpen) return;
        var closing = new Thread(() =>
        {
            Raylib.UnloadAudioStream(_stream);
            Raylib.CloseAudioDevice();
        }) { IsBackground = true, Name = "Closing sound" };
        closing.Start();
        closing.Join(MostToClose);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(void* buffer, uint frames) => Mixer.Fill(new((short*)buffer, (int)frames * Channels));
}
