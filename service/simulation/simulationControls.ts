/*
 * Builds the control handlers that move the clock, set the pace and scripts of simulated AI, and
 * play moves of outside parties. The states of all parties are gathered into one map when the
 * handlers are built, and each outside move is looked up there. A bad request throws before it
 * changes anything.
 */
import { knownAccount, type Controls } from '../control/controls'
import { addScript, setPace, type AiScript } from './ai'
import type { OutsideMove, Party } from './outside'

/** The control requests by which tests play what the service has not got: time passing, a model, other companies. */
export function simulationControls(
  parties: readonly Party[],
  passTime: (duration: number) => void,
): Controls {
  const moves = new Map<string, Party['states'][string]>()
  for (const { name, states } of parties)
    for (const [state, play] of Object.entries(states)) {
      // Several entries may share a party's name, but a state claimed twice would silently replace
      // the first, so building fails instead.
      if (moves.has(`${name} ${state}`)) throw new Error(`Two parties claim "${state}" of ${name}`)
      moves.set(`${name} ${state}`, play)
    }

  return {
    'POST clock': ({ backend, body }) => {
      const { advance } = body as { advance: number }
      if (!Number.isFinite(advance) || advance < 0) throw new Error('`advance` must be milliseconds')
      passTime(advance)
      return { now: backend.clock.now() }
    },

    'POST ai': ({ backend, body }) => {
      const { email, pace, ...script } = body as AiScript & { email: string; pace?: number | null }
      const { id } = knownAccount(backend, email)
      // Null goes through and restores the natural pace; a missing `pace` leaves the present one.
      if (pace !== undefined) setPace(backend, id, pace)
      if (Object.keys(script).length > 0) addScript(backend, id, script)
    },

    'POST outside': ({ backend, body }) => {
      const move = body as OutsideMove
      if (!parties.some(({ name }) => name === move.party)) throw new Error(`Nobody plays ${move.party}`)
      const play = move.state === undefined ? () => ({}) : moves.get(`${move.party} ${move.state}`)
      if (!play) throw new Error(`${move.party} has no state "${move.state}"`)
      // Marked before `play` runs, so the party already counts as played inside it.
      backend.playedParties.add(move.party)
      return play({ backend, account: move.email ? knownAccount(backend, move.email) : null, move })
    },
  }
}
