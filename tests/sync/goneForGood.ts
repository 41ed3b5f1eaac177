/** Watches what the service replaces or erases without asking who else wrote, as its users wished. */
import type { ServiceMemo } from '@common/service/records'
import type { TestService } from '../support/service'

/** What a memo holds, by which it is found again: its text, and the sizes of its attachments. */
export type Holding = string | number

export class GoneForGood {
  /** What stood in a memo when somebody brought an earlier version back, with the slug: it is a version now. */
  readonly replaced = new Map<Holding, string>()
  /**
   * What went with a memo that was erased: such versions, and what reached the service between the last look of
   * the device that erased it and the erasing itself. What stood there at that look was not to be erased.
   */
  readonly erased = new Set<Holding>()

  constructor(private readonly holdingsOf: (memo: ServiceMemo) => Holding[]) {}

  /** The service as one device reaches it. */
  watch(service: TestService, email: string): Pick<TestService, 'fetch' | 'signIn'> {
    const look = async () =>
      new Map((await service.memos(email)).map((memo) => [memo.slug, this.holdingsOf(memo)]))
    let lastLook: Set<Holding> | null = null
    return {
      signIn: service.signIn,
      fetch: async (address, options) => {
        const path = String(address)
        const isErasing = path.includes('/batch_force_delete')
        const isRestoring = /\/versions\/\d+\/restore/.test(path)
        if (path.includes('/memo/updated/')) lastLook = new Set([...(await look()).values()].flat())
        // The end of a pull. Whoever erases looks once more after it, or answers for all that goes.
        if (path.includes('/tag/updated/')) lastLook = null
        if (!isErasing && !isRestoring) return service.fetch(address, options)

        const before = await look()
        const response = await service.fetch(address, options)
        const after = await look()
        for (const [slug, holdings] of before) {
          const gone = holdings.filter((holding) => !after.get(slug)?.includes(holding))
          if (isRestoring) for (const holding of gone) this.replaced.set(holding, slug)
          else if (gone.length) {
            for (const holding of gone) if (lastLook && !lastLook.has(holding)) this.erased.add(holding)
            for (const [holding, from] of this.replaced) if (from === slug) this.erased.add(holding)
          }
        }
        return response
      },
    }
  }
}
