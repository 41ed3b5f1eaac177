export function makeMemos(count: number): {
  /** HTML */
  content: string
  /** Unix seconds */
  created_at: number
}[]
