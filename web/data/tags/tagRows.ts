import type { ChangedRows } from '../changes'
import type { LocalDatabase } from '../database'
import type { Tag } from '../records'

/** Beyond so many changed rows it is quicker to read all of them. */
const MOST_SINGLE_ROWS = 500

/**
 * How much each tag is used, read once and kept current by every write. Reading and sorting thousands of tags
 * takes much longer than writing a memo, after which several views ask for them.
 */
export class TagRows {
  readonly #database: LocalDatabase
  #rows: Tag[] = []
  #changed: ChangedRows = 'all'
  #reading: Promise<unknown> = Promise.resolve()

  constructor(database: LocalDatabase) {
    this.#database = database
    database.changes.listen(({ tables, tags }) => {
      if (!tables.has('tags')) return
      const isAll = tags === 'all' || this.#changed === 'all'
      this.#changed = isAll ? 'all' : new Set([...(this.#changed as Set<number>), ...tags])
    })
  }

  /**
   * The rows as they are now. They belong to all who ask: sort the list in place, which makes the next sorting
   * quick, and change nothing else.
   */
  read(): Promise<Tag[]> {
    const reading = this.#reading.then(() => this.#catchUp())
    this.#reading = reading.catch(() => (this.#changed = 'all'))
    return reading
  }

  async #catchUp(): Promise<Tag[]> {
    const changed = this.#changed
    if (changed !== 'all' && !changed.size) return this.#rows
    // What is written from here on is read the next time.
    this.#changed = new Set()
    const { tags } = this.#database
    if (changed === 'all' || changed.size > MOST_SINGLE_ROWS) this.#rows = await tags.toArray()
    else {
      const found = (await tags.bulkGet([...changed])).filter((row) => row !== undefined)
      this.#rows = [...this.#rows.filter(({ id }) => !changed.has(id!)), ...found]
    }
    return this.#rows
  }
}
