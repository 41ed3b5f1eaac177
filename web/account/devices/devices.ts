import dayjs from 'dayjs'

/** The signed-in devices, as the service tells of them. */
export interface DeviceAnswer {
  current_token_id?: number | string
  devices?: {
    token_id?: number | string
    id?: number | string
    device_model?: string
    platform?: string
    created_at?: string
    is_current?: boolean
  }[]
}

export interface Device {
  tokenId: string
  name: string
  signedInAt: string
  isCurrent: boolean
}

const shownTime = (text = '') => (dayjs(text).isValid() ? dayjs(text).format('YYYY/MM/DD HH:mm:ss') : text)

/** Leaves out those that nobody could recognise. */
export const devicesOf = ({ current_token_id = '', devices = [] }: DeviceAnswer): Device[] =>
  devices
    .map(({ token_id, id, device_model, platform, created_at, is_current }) => {
      const tokenId = String(token_id ?? id ?? '')
      return {
        tokenId,
        name: device_model || platform || '',
        signedInAt: shownTime(created_at ?? ''),
        isCurrent: Boolean(is_current) || (tokenId !== '' && tokenId === String(current_token_id)),
      }
    })
    .filter(({ name }) => name)
