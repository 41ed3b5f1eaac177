import dayjs from 'dayjs'
import { mcpServerUrl } from './catalogue'

export function formatTime(time: string | undefined): string {
  if (!time) return '--'
  return dayjs(time).isValid() ? dayjs(time).format('YYYY/MM/DD HH:mm:ss') : time
}

export const formatDate = (time: string | undefined) => formatTime(time).split(' ')[0]

/** Enough of a token's beginning to tell it from others. */
export const formatTokenSuffix = (prefix = '') => prefix && `${prefix.slice(0, prefix.indexOf('_') + 5)}****`

/** What a program is given to reach the server. They differ in how they name the transport. */
export const configText = (token: string, transport: Record<string, string>) =>
  JSON.stringify(
    {
      mcpServers: {
        kovra: { ...transport, url: mcpServerUrl(), headers: { Authorization: `Bearer ${token}` } },
      },
    },
    null,
    2,
  )

const URL_PATTERN = /((?:https?:\/\/|(?<![a-z\d-]|[a-z\d-]\.))(?:[a-z\d-]+\.)+(?:com|cn|ai)(?:\/[\w./-]*)?)/i

/** A step of a guide, in pieces. Those with an address are links: to `webUrl` where there is one. */
export const splitAtAddresses = (text: string, webUrl?: string): { text: string; href?: string }[] =>
  text
    .split(URL_PATTERN)
    .map((piece, place) => ({
      text: piece,
      href: place % 2 ? (webUrl ?? (/^https?:/i.test(piece) ? piece : `https://${piece}`)) : undefined,
    }))
    .filter(({ text }) => text)
