/** One line of an insight's progress, with the reasoning below it. */
export interface Step {
  id: string
  title: string
  /** The name of an icon; none while it is under way. */
  icon: string | null
  content: string
  /** The content is typed out as it grows. */
  enableTyping?: boolean
  /** Folds the content away. The user can open it again. */
  isCollapsed?: boolean
}
