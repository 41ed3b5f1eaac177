/** One line of an insight's progress, with the reasoning below it. */
export interface Step {
  id: string
  title: string
  /** "loading" while it is under way, else the name of an icon. */
  icon: string
  content: string
  /** The content is typed out as it grows. */
  enableTyping?: boolean
  /** Folds the content away. The user can open it again. */
  isCollapsed?: boolean
}
