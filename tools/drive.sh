#!/usr/bin/env bash
# Plays a raid in the real window on a virtual screen, with keys and mouse from xdotool, and saves a picture of each of its moments.
# The game only says what a player would do next; all that it hears comes through the screen.
# The raid "errand" is an evening with the player's things: looting, sorting, selling, losing all and buying it back.
# The raid "lessons" is all that a new player is taught, from the first start on.
#   tools/drive.sh FOLDER [RAID] [SECONDS]
set -u
folder=$(realpath -m "${1:?Name a folder for the pictures.}") raid=${2:-desert_FTUE} seconds=${3:-900}
script=$(realpath "$0")
cd "$(dirname "$script")/.."
. tools/set-up.sh

if [ -z "${DRASKEL_ON_VIRTUAL_SCREEN:-}" ]; then
  need_dotnet
  need_window
  need_virtual_screen
  need_packages /usr/bin/xdotool xdotool /usr/bin/import imagemagick
  report=$(dotnet build game -c Release -v quiet -nodeReuse:false) || { printf '%s\n' "$report"; fail 'The build failed.'; }
  DRASKEL_ON_VIRTUAL_SCREEN=1 exec xvfb-run -a -s '-screen 0 1280x720x24' "$script" "$folder" "$raid" "$seconds"
fi

# A new player, whose save is thrown away, and a server of his own: others at this machine keep theirs.
home=$(mktemp -d)
mkdir -p "$folder" "$home/Draskel/default"

# His window fills the screen, or the mouse would count from another corner than the game.
echo '{"window_width":1280,"window_height":720}' >"$home/Draskel/default/preferences.json"
exec 3< <(XDG_DATA_HOME=$home exec game/bin/Release/net10.0/Draskel --server "ws://127.0.0.1:$((20000 + RANDOM % 10000))" --advise "$raid" --seconds "$seconds")
game=$!
exec 4> >(xdotool -)
trap 'kill "$game" 2>/dev/null; wait "$game"; rm -rf "$home"' EXIT

# Without a window manager, keys go to the window under the mouse.
echo 'mousemove 640 300' >&4

count=0 pictures=()
while read -r word rest <&3; do
  case $word in
    key* | mouse*) echo "$word $rest" >&4 ;;
    moment)
      printf -v file '%s/%02d %s.png' "$folder" $((++count)) "$rest"
      import -window root "$file" &
      pictures+=($!)
      echo "$file"
      ;;
    out) wait "${pictures[@]}"; exit 0 ;;
  esac
done
fail "No way out of the raid in $seconds seconds."
