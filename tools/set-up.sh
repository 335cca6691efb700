# What ./play and ./test need of the machine. Sourced by both.

fail() { printf '%s\n' "$1" >&2; exit 1; }

need_dotnet() {
  # The script from .NET's page installs it there for users without root's rights.
  PATH=$PATH:~/.dotnet

  local sdk
  sdk=$(dotnet --list-sdks 2>/dev/null | tr -d '\r' | grep '^10\.' | tail -n 1)
  [ -n "$sdk" ] \
    || fail 'Draskel needs the .NET 10 SDK: https://dotnet.microsoft.com/download (on Ubuntu: sudo apt-get install dotnet-sdk-10.0).'

  # The built programs look for .NET only in its usual folder. Homebrew, for one, installs it elsewhere.
  sdk=${sdk#*\[}
  export DOTNET_ROOT="${DOTNET_ROOT:-${sdk%?sdk]}}"

  # The game's server needs a part of .NET that Arch Linux, for one, has as a package of its own. Without the server, nobody gets into the game.
  dotnet --list-runtimes | grep -q '^Microsoft\.AspNetCore\.App 10\.' \
    || fail 'Draskel needs the ASP.NET Core 10 runtime, too. On Arch Linux: sudo pacman -S aspnet-runtime'
}

# Installs Debian packages that are missing. Takes pairs of a file that tells that a package is there, and the package.
need_packages() {
  local missing=()
  while [ $# -gt 0 ]; do
    compgen -G "$1" >/dev/null || missing+=("$2")
    shift 2
  done
  [ ${#missing[@]} -eq 0 ] && return

  # Other systems keep these files elsewhere, or have a screen without them.
  command -v apt-get >/dev/null || return 0
  local admin=()
  [ "$(id -u)" = 0 ] || admin=(sudo)
  echo "Installing ${missing[*]} ..."

  # "update" fails if a single package source is gone, which seldom matters for these. The variable is set behind sudo, which would drop it.
  "${admin[@]}" sh -c 'apt-get update -qq; DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "$@"' sh "${missing[@]}" >/dev/null \
    || fail "Could not install them. Try it as root: apt-get install ${missing[*]}"
}

need_window() {
  need_packages \
    '/usr/lib/*/libGL.so.1' libgl1 \
    '/usr/lib/*/libGLX_mesa.so.0' libglx-mesa0 \
    '/usr/lib/*/dri/swrast_dri.so' libgl1-mesa-dri
}

need_virtual_screen() {
  need_packages /usr/bin/Xvfb xvfb /usr/bin/xauth xauth
}
