# What the desktop's menu runs: "sh open.sh NODE [LINK]". A snap of Node.js, nvm and the like keep it in a folder of its
# version, which an update removes. The user's own shell, which may greet, knows where the present one is.
node=$1
shift
[ -x "$node" ] || node=$("${SHELL:-sh}" -ic 'node -p process.execPath' </dev/null 2>/dev/null | grep ^/ | tail -n 1)
exec "${node:-node}" "$(dirname "$0")/start.mjs" "$@"
