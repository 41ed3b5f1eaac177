/**
 * Sends the queued changes, one request after another, in the order of `pushQueue.ts`. Between two requests it takes in
 * what was written meanwhile, and now and then what came from other devices. A long pull lets new texts go in between
 * as well.
 *
 * A change leaves the queue when the service has done it, or has refused it often enough. A request that
 * failed on the way says nothing about the change, which stays as it is for the next sync.
 */
import { endOrTimeout } from '@web/services/timers'
import type { MemoActionKind } from '../records'
import { pullMemos } from './pullMemos'
import { pushDeletes, pushForceDeletes } from './pushDeletes'
import { pushCreatedAt, pushCreates, pushEdits, pushPin, pushRestore } from './pushMemo'
import { PushQueue, slugsWithUploads, Turn, type Step, type Waiting } from './pushQueue'
import { pushTagAction } from './pushTags'
import type { SyncRun } from './syncRun'
import { queueForgottenUploads, uploadAttachments } from './uploadAttachments'

/** Who writes on another device doesn't wait for the end of a long push. */
const PULL_EVERY_MS = 3000

/** A long pull stops for new texts this often. To look for them it waits until the last page is stored. */
const SEND_EVERY_MS = 1000

/** So often we look for new texts while pictures are on their way. */
const LOOK_EVERY_MS = 300

const DELETES_PER_REQUEST = 200

const SENDERS = {
  edit_created_at: pushCreatedAt,
  restore: pushRestore,
  pin: pushPin,
  unpin: pushPin,
}

export class Push {
  readonly #run: SyncRun
  readonly #queue: PushQueue
  readonly #triedTags = new Set<number>()
  /** The memo whose pictures are on their way. What else is written in it goes after them, or would lose them. */
  #uploading: string | null = null
  #isPulling = false
  #pulledAt = 0
  /** How many of the pulled memos the lists have heard of. */
  #shown = 0

  constructor(run: SyncRun) {
    this.#run = run
    this.#queue = new PushQueue(run.context.database)
  }

  /** How many changes were queued. */
  get size(): number {
    return this.#queue.size + this.#triedTags.size
  }

  async pull(): Promise<void> {
    this.#isPulling = true
    let sentAt = this.#now()
    const sendTexts = async () => {
      if (Math.abs(this.#now() - sentAt) < SEND_EVERY_MS) return
      await this.#sendUpTo(Turn.Texts)
      sentAt = this.#now()
    }
    try {
      await pullMemos(this.#run, sendTexts)
    } finally {
      this.#isPulling = false
      this.#pulledAt = this.#now()
    }
  }

  async sendAll(): Promise<void> {
    await this.#sendUpTo(Turn.NewOfMany)
    if (await queueForgottenUploads(this.#run)) await this.#sendUpTo(Turn.NewOfMany)
  }

  async #sendUpTo(last: Turn): Promise<void> {
    for (;;) {
      const sincePull = this.#now() - this.#pulledAt
      // A clock that was set back meanwhile would have us wait for hours.
      if (!this.#isPulling && (sincePull > PULL_EVERY_MS || sincePull < 0)) {
        await this.pull()
        this.#showNews()
      }
      await this.#queue.readNews()
      const step = this.#queue.next(last, this.#mostOf)
      if (last > Turn.WithFiles && (!step || step.turn > Turn.WithFiles)) await this.#sendTags(step)
      if (!step) return
      await this.#send(step)
    }
  }

  /** Lists show what came from elsewhere when a sync ends. This one has already taken long. */
  #showNews(): void {
    const { context, updateMemoNum } = this.#run
    if (updateMemoNum > this.#shown) context.tell('memo-list-updated')
    this.#shown = updateMemoNum
  }

  /** How many changes of a kind go together. */
  #mostOf = (turn: Turn, kind: MemoActionKind): number => {
    if (kind === 'force_delete') return Infinity
    if (kind === 'delete') return DELETES_PER_REQUEST
    const isText = kind === 'create' || kind === 'edit'
    const { memosPerRequest = 1 } = this.#run.context.services.environment.configuration
    return isText && turn !== Turn.WithFiles ? memosPerRequest : 1
  }

  async #send({ turn, kind, changes }: Step): Promise<void> {
    switch (kind) {
      case 'force_delete':
        // What is erased can't come back, so first we look again whether somebody has just written to it.
        await this.pull()
        return pushForceDeletes(this.#run, changes)
      case 'delete':
        if (!(await pushDeletes(this.#run, changes))) this.#queue.drop(kind)
        return
      case 'create':
      case 'edit': {
        const ready =
          turn === Turn.WithFiles ? await this.#upload(changes) : await this.#putOff(kind, changes)
        return kind === 'create' ? pushCreates(this.#run, ready) : pushEdits(this.#run, ready)
      }
      default:
        for (const { id } of changes) {
          const action = await this.#run.context.database.memo_actions.get(id)
          if (action) await SENDERS[kind](this.#run, action)
        }
    }
  }

  /** Answers those that can go at once. The others wait until no other text does. */
  async #putOff(kind: 'create' | 'edit', changes: readonly Waiting[]): Promise<Waiting[]> {
    const slugs = changes.map(({ slug }) => slug)
    const late = await slugsWithUploads(this.#run.context.database, slugs)
    const isLate = ({ slug }: Waiting) => late.has(slug) || slug === this.#uploading
    this.#queue.add({ turn: Turn.WithFiles, kind, changes: changes.filter(isLate) })
    return changes.filter((change) => !isLate(change))
  }

  /** Pictures may take minutes. What is written meanwhile doesn't wait for them. */
  async #upload(changes: Waiting[]): Promise<Waiting[]> {
    const { database, services } = this.#run.context
    for (const { id } of changes) {
      // Its memo may have got a slug from the service since.
      const action = await database.memo_actions.get(id)
      if (!action) continue
      let isDone = false
      this.#uploading = action.slug
      const uploading = uploadAttachments(this.#run, action.slug).finally(() => (isDone = true))
      // Heard below, unless something else goes wrong before.
      uploading.catch(() => {})
      while (!isDone) {
        await endOrTimeout(services.environment.clock, uploading, LOOK_EVERY_MS)
        if (!isDone) await this.#sendUpTo(Turn.Texts)
      }
      await uploading
      this.#uploading = null
    }
    return changes
  }

  /** The service learns a tag's new name once the memos have it. What else was done to tags goes before them. */
  async #sendTags(next: Step | null): Promise<void> {
    const { tag_actions } = this.#run.context.database
    for (;;) {
      const action = await tag_actions.toCollection().first()
      // One that was tried and is still here got lost on the way. Those behind it may build on it, and wait with it.
      if (!action || this.#triedTags.has(action.id!)) return
      if (next?.turn === Turn.OfMany && action.rename) return
      this.#triedTags.add(action.id!)
      await pushTagAction(this.#run, action)
    }
  }

  #now = () => this.#run.context.services.environment.clock.now()
}
