import { useWindowWidth } from '@web/services'

const AGENT_MOBILE_MAX_WIDTH = 500

/** Whether the agent's sheet fills the window. The chat is then one of its pages, with buttons of its own. */
export const useNarrowViewport = () => useWindowWidth(AGENT_MOBILE_MAX_WIDTH).isMobile
