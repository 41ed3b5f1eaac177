/** What a window is for. It decides which page the window shows and what that page may ask of the host. */
export type WindowRole = 'main' | 'loader' | 'recovery' | 'quick-note' | 'pinned-memo' | 'agent'
