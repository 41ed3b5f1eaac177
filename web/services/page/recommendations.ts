import { servicePath } from '../api/addresses'
import { ApiClient, environment } from '../pageServices'

/** The memos that the service finds related to one. A stored "type" chooses another way of finding them. */
export const getRecommended = ({ slug, no_same_tag }: { slug: string; no_same_tag: 0 | 1 }) =>
  ApiClient.get(servicePath`/memo/${slug}/recommended`, {
    type: environment.storage.getItem('type') ?? 1,
    no_same_tag,
  })
