/** The enlarged charts, with the last parts of the keys of their title and description. */
export const CHART_TYPES = {
  tag: { title: 'tags', description: 'tagsDescribe' },
  tagContent: { title: 'tagContent', description: 'labelContentDescribe' },
  words: { title: 'words', description: 'wordCountDescribe' },
  time: { title: 'time', description: 'timeDescribe' },
  platform: { title: 'channel', description: 'platformDescribe' },
  types: { title: 'type', description: 'typeDescribe' },
}

export type ChartType = keyof typeof CHART_TYPES
