/** The names of the client's desktop files, by which desktops know it. */
export const OWN_NAME = 'kovra'

/** GNOME hears keys only for programs whose name has a dot. KDE keeps the keys under the other name. */
export const NAME_FOR_GNOME = 'org.kovra.Kovra'

/** In GNOME, the icon of a program brings a minimised window back only while it has no other. So pinned memos have one of their own. */
export const NAME_OF_PINNED_MEMOS = 'org.kovra.PinnedMemos'

export const isGnome = (desktop: string | null | undefined): boolean => /\bGNOME\b/.test(desktop ?? '')
