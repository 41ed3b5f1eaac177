/** Watches what the service replaces or erases without asking who else wrote, as its users wished. */
import type { ServiceMemo } from '@common/service/records'
import type { TestService } from '../support/service'

/** What a memo holds, by which it is found again: its text, and the sizes of its attachments. */
export type Holding = string | number

export class GoneForGood {
  /** What stood in a memo when somebody brought an earlier version back, with the slug: it is a version now. */
  readonly replaced = new Map<Holding, string>()
  /** Such versions of memos that were then erased. */
  readonly erased = new Set<Holding>()
  /** What stood in a memo as it went to the recycle bin. */
  readonly binned = new Set<Holding>()

  constructor(private readonly holdingsOf: (memo: ServiceMemo) => Holding[]) {}

  /** The service as one device reaches it. */
  watch(service: TestService, email: string): Pick<TestService, 'fetch' | 'signIn'> {
    const look = async () =>
      new Map((await service.memos(email)).map((memo) => [memo.slug, this.holdingsOf(memo)]))
    return {
      signIn: service.signIn,
      fetch: async (address, options) => {
        if (options?.method === 'DELETE') {
          const isLive = ({ deleted_at }: ServiceMemo) => !deleted_at
          const live = (await service.memos(email)).filter(isLive).map(({ slug }) => slug)
          const response = await service.fetch(address, options)
          for (const memo of await service.memos(email))
            if (!isLive(memo) && live.includes(memo.slug))
              for (const holding of this.holdingsOf(memo)) this.binned.add(holding)
          return response
        }
        const path = String(address)
        const isErasing = path.includes('/batch_force_delete')
        const isRestoring = /\/versions\/\d+\/restore/.test(path)
        if (!isErasing && !isRestoring) return service.fetch(address, options)

        const before = await look()
        const response = await service.fetch(address, options)
        const after = await look()
        for (const [slug, holdings] of before) {
          const gone = holdings.filter((holding) => !after.get(slug)?.includes(holding))
          if (isRestoring) for (const holding of gone) this.replaced.set(holding, slug)
          else if (gone.length) {
            for (const [holding, from] of this.replaced) if (from === slug) this.erased.add(holding)
          }
        }
        return response
      },
    }
  }
}
