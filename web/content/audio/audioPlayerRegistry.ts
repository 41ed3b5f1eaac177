/** One recording of a page is heard at a time. */
let currentPlayer: HTMLAudioElement | null = null

export const AudioPlayerRegistry = {
  /** Pauses the one that was heard before. */
  setCurrentPlayer(player: HTMLAudioElement): void {
    if (currentPlayer !== player) currentPlayer?.pause()
    currentPlayer = player
  },
  unregister(player: HTMLAudioElement): void {
    player.pause()
    if (currentPlayer === player) currentPlayer = null
  },
}
