/** A picture of an attachment that the host keeps as a file. */
export interface CachedImage {
  shortUrl: string
  sourceUrl: string
  localPath: string
  size: number
}

/** The part of the host's live state that every page may read. The host keeps each copy current. */
export interface SharedState {
  theme: string
  system: 'linux' | 'mac' | 'windows' | 'ohos'
  isStoreBuild: boolean
  /** Wayland lets no window stay before the others. */
  canStayOnTop: boolean
  /** By `shortUrl`. Holds only pictures whose file exists. */
  imageCache: Record<string, CachedImage>
}

/** Changed fields; pictures one by one, null for one that is gone. */
export type SharedPatch = Partial<Omit<SharedState, 'imageCache'>> & {
  imageCache?: Record<string, CachedImage | null>
}

export const initialSharedState = (system: SharedState['system']): SharedState => ({
  theme: 'auto',
  system,
  isStoreBuild: false,
  canStayOnTop: true,
  imageCache: {},
})

/** Changes the state in place: its readers hold on to it. */
export function applySharedPatch(state: SharedState, { imageCache = {}, ...fields }: SharedPatch): void {
  Object.assign(state, fields)
  for (const [shortUrl, picture] of Object.entries(imageCache)) {
    if (picture) state.imageCache[shortUrl] = picture
    else delete state.imageCache[shortUrl]
  }
}
