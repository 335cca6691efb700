using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Draskel.Engine.Audio.Mastering;
using Raylib_cs;

namespace Draskel.Engine.Display;

/// <summary>Plays the mixer's sound. Silent where there is no sound card.</summary>
public sealed unsafe class AudioOutput : IDisposable
{
    const int Channels = 2;

    readonly bool isOpen;
    readonly AudioStream stream;

    /// <summary><c>order</c>: beginnings of sounds' names, such as "ui.". The sounds are generated in this order.</summary>
    public AudioOutput(params string[] order)
    {
        if (!MayHaveDevice) return;
        Raylib.InitAudioDevice();
        if (!Raylib.IsAudioDeviceReady()) return;
        isOpen = true;
        stream = Raylib.LoadAudioStream(SoundClip.SampleRate, 16, Channels);
        Raylib.SetAudioStreamCallback(stream, &Fill);
        Raylib.PlayAudioStream(stream);
        Sounds.TurnOn(order);
    }

    /// <summary>Whether there may be a sound device. If there is none, an attempt to open it fills the console with errors of the sound system.</summary>
    static bool MayHaveDevice =>
        !OperatingSystem.IsLinux() || Directory.Exists("/dev/snd") || Environment.GetEnvironmentVariable("PULSE_SERVER") != null
        || File.Exists(Path.Combine(Environment.GetEnvironmentVariable("XDG_RUNTIME_DIR") ?? "/run", "pulse/native"));

    public void Dispose()
    {
        if (!isOpen) return;
        Raylib.UnloadAudioStream(stream);
        Raylib.CloseAudioDevice();
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(void* buffer, uint frames) => Mixer.Fill(new((short*)buffer, (int)frames * Channels));
}
