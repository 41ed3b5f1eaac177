import { allHotkeys } from '@common/hotkeys'
import { host, isOhos } from '@web/services'
import { useRootStore } from '@web/store'

/** The hotkeys that do something here. */
export const offeredHotkeys = () =>
  allHotkeys.filter(
    ({ isDesktopOnly, isNotOnOhos, needsAgent }) =>
      !(isDesktopOnly && host.kind !== 'desktop') &&
      !(isNotOnOhos && isOhos()) &&
      !(needsAgent && !useRootStore().aiEnabled),
  )
