/** What the phone app puts into the pages that it shows. Every page asks for it at its start, so this is all. */
export type PhonePlatform = 'ios' | 'android'

interface PhoneBridge {
  postMessage(message: unknown): void
}

interface PhoneWindow {
  webkit?: { messageHandlers?: { nativeBridge?: PhoneBridge } }
  nativeBridge?: PhoneBridge
  nativeBridgeWebDispatch?: (message: unknown) => void
}

export const phoneWindow = () => window as unknown as PhoneWindow

export function detectNativePlatform(): PhonePlatform | '' {
  if (phoneWindow().webkit?.messageHandlers?.nativeBridge) return 'ios'
  return phoneWindow().nativeBridge ? 'android' : ''
}

export const hasNativeBridge = (): boolean => detectNativePlatform() !== ''
