/** Nobody reads tickets here. Each message becomes a file in the outbox, and an automatic reply says so. */
import { escapeText } from '@common/memos/markup'
import { FEEDBACK_TYPES, type FeedbackTicket } from '@common/service/support'
import { fillText } from '@common/texts/define'
import supportTexts from '@common/texts/supportService'
import { accountOf } from '../accounts/accounts'
import { timeZoneOf } from '../accounts/timeZone'
import { Envelope, refuse } from '../http/answers'
import type { AccountCall } from '../http/routes'
import { addNotice } from '../notices/notices'
import { randomCharacters } from '../random'
import { zoneClock } from '../time'
import { readAttachments, withAddresses, type StoredAttachment } from './attachments'

const { texts } = supportTexts

/**
 * Counted in UTF-16 units, while the title's limit below counts code points.
 */
const MOST_CHARACTERS = 20_000
const TITLE_CHARACTERS = 40
const REPEAT_SECONDS = 60 * 60

type Ticket = Pick<FeedbackTicket, 'order_no' | 'title' | 'status'>
/**
 * Both added fields come from the newest chat. `addMessage` writes the automatic reply last, so
 * after it `status_by_role` is "support".
 */
type TicketRow = Ticket & { status_by_role: string; last_chat_at: number }
type ChatRow = { role: string; content: string; files: string; created_at: number }

interface Message {
  content: string
  files: StoredAttachment[]
}

/**
 * The highest chat id stands for the newest message. A ticket without chats drops out of the join,
 * so a ticket and its first chat must be written together. The text ends in its condition so that
 * callers can append "AND" or "ORDER BY"; the account is always the first value.
 */
const TICKETS_OF_ACCOUNT = `
  SELECT ticket.order_no, title, status, role AS status_by_role, created_at AS last_chat_at
  FROM support_tickets ticket
  JOIN support_chats chat ON chat.id = (SELECT max(id) FROM support_chats WHERE order_no = ticket.order_no)
  WHERE account = ?`

const clockOf = ({ backend, session }: AccountCall) => zoneClock(timeZoneOf(backend, session.account))

/** Another user's ticket is as little there as one that nobody has. */
const ownTicket = (handler: (call: AccountCall, ticket: TicketRow) => unknown) => (call: AccountCall) => {
  const values = [call.session.account, call.fields.text('order_no')]
  const ticket = call.backend.database.get<TicketRow>(`${TICKETS_OF_ACCOUNT} AND ticket.order_no = ?`, values)
  return ticket ? handler(call, ticket) : refuse(texts.noTicket[call.language])
}

/**
 * Gives either a checked message or the refusal to answer with, which callers tell apart by
 * `instanceof Envelope`. Trimming only decides whether the text is blank; it is stored as it came.
 * A message without files passes, because an empty list is truthy and only null is refused.
 */
function readMessage(call: AccountCall): Message | Envelope {
  const content = call.fields.text('content')
  if (!content.trim() || content.length > MOST_CHARACTERS) return refuse(texts.badMessage[call.language])
  const files = readAttachments(call)
  return files ? { content, files } : refuse(texts.badFile[call.language])
}

/** The client reads and uploads its logs anew for each try, so only their presence counts. */
const fingerprintOf = (files: StoredAttachment[]) =>
  [...new Set(files.map(({ file_type, path }) => (file_type === 'log' ? 'log' : path)))].sort().join()

/**
 * A message whose answer was lost is sent again. It is known by being the same as the last one that the user wrote,
 * in this ticket or, for a new ticket, in any open one. Answers the ticket that holds it.
 */
function ticketHolding({ backend, session }: AccountCall, message: Message, order_no: string | null) {
  // Only the latest user message counts: after "A" and then "B", another "A" is new. The role must
  // be in the condition, since an automatic reply follows each message. A null `order_no` lifts
  // the limit to one ticket.
  const last = backend.database.get<ChatRow & { order_no: string }>(
    `SELECT chat.* FROM support_chats chat JOIN support_tickets USING (order_no)
     WHERE account = ?1 AND status = 'open' AND role = 'user' AND created_at > ?2 AND (?3 IS NULL OR order_no = ?3)
     ORDER BY chat.id DESC LIMIT 1`,
    [session.account, backend.now() - REPEAT_SECONDS, order_no],
  )
  // Without a recent message `last` is undefined, which differs from every text, so this line also
  // covers that case.
  if (last?.content !== message.content) return undefined
  const files = JSON.parse(last.files) as StoredAttachment[]
  // An image at path p with a log at x matches p with a log at y, in either order; another image
  // path makes it a new message.
  return fingerprintOf(files) === fingerprintOf(message.files) ? last.order_no : undefined
}

/** To be called inside a write: where the file can't be written, nothing claims that it was. */
function addMessage(call: AccountCall, { order_no, title }: Ticket, { content, files }: Message): void {
  const { backend, fields, language, session } = call
  const addChat = (role: string, text: string, attached: StoredAttachment[] = []) =>
    backend.database.run(
      'INSERT INTO support_chats (order_no, role, content, files, created_at) VALUES (?, ?, ?, ?, ?)',
      [order_no, role, text, JSON.stringify(attached), backend.now()],
    )
  // The user's chat goes before the reply, because ids set the order in which `showTicket` lists
  // them.
  addChat('user', content, files)
  addChat('support', fillText(texts.automaticReply[language], { place: escapeText(backend.outbox.place) }))
  const notice = { title: escapeText(title), address: '/mine?source=myFeedback' }
  addNotice(backend, session.account, fillText(texts.notice[language], notice))

  // Facts that the request doesn't carry leave no line in the file.
  const facts = ['feedback_type', 'platform', 'version']
    .filter((name) => fields.has(name))
    .map((name) => `${name}: ${fields.text(name)}`)
  const addresses = withAddresses(call, files).map(({ file_type, file_url }) => `${file_type}: ${file_url}`)
  // Sending comes last, so an insert that throws leaves no file in the outbox.
  backend.outbox.send({
    // In the user's name, so that it is erased with their account.
    to: accountOf(backend, session.account).email,
    subject: fillText(texts.subject[language], { number: order_no }),
    text: [content, '', ...facts, ...addresses].join('\n'),
  })
}

export function createTicket(call: AccountCall) {
  const { backend, fields, language, session } = call
  if (!FEEDBACK_TYPES.some((type) => type === fields.text('feedback_type')))
    return refuse(texts.badType[language])
  const message = readMessage(call)
  if (message instanceof Envelope) return message
  // Looked up before anything is written: a repeat gets the number of the ticket that has the
  // message, and neither a second ticket nor a second file is made.
  const known = ticketHolding(call, message, null)
  if (known) return { order_no: known }
  // Spreading splits by code points, so the cut can't halve a surrogate pair such as an emoji. A
  // text of 40 characters stays whole; with 41, the first 40 are kept and "…" is added.
  const characters = [...message.content.trim().replace(/\s+/g, ' ')]
  const title = characters.slice(0, TITLE_CHARACTERS).join('') + (characters[TITLE_CHARACTERS] ? '…' : '')
  const order_no = randomCharacters(backend, 16, '0123456789')
  // Ticket and first message share one write, so that a failure in `addMessage` doesn't leave a
  // ticket that no query here would find.
  backend.database.write(() => {
    const values = [order_no, session.account, title]
    backend.database.run('INSERT INTO support_tickets (order_no, account, title) VALUES (?, ?, ?)', values)
    addMessage(call, { order_no, title, status: 'open' }, message)
  })
  return { order_no }
}

/**
 * A solved ticket is refused before the message is read. A repeat returns nothing, just as a
 * stored message does, so the client sees the same success both times.
 */
export const answerTicket = ownTicket((call, ticket) => {
  if (ticket.status === 'solved') return refuse(texts.isSolved[call.language])
  const message = readMessage(call)
  if (message instanceof Envelope) return message
  if (ticketHolding(call, message, ticket.order_no)) return
  return call.backend.database.write(() => addMessage(call, ticket, message))
})

/**
 * `ownTicket` has already matched the number with the account, so the number alone is enough here.
 * Solving twice changes nothing.
 */
export const solveTicket = ownTicket(({ backend }, { order_no }) => {
  backend.database.run("UPDATE support_tickets SET status = 'solved' WHERE order_no = ?", order_no)
})

export function listTickets(call: AccountCall): { list: FeedbackTicket[] } {
  const { backend, session } = call
  const clock = clockOf(call)
  // Tickets with the newest message come first, whenever they were opened.
  const rows = backend.database.all<TicketRow>(`${TICKETS_OF_ACCOUNT} ORDER BY chat.id DESC`, session.account)
  return { list: rows.map((row) => ({ ...row, last_chat_at: clock.textOf(row.last_chat_at) })) }
}

/**
 * Chats keep paths, and the addresses of their files are made anew at each showing because
 * addresses expire.
 */
export const showTicket = ownTicket((call, ticket): { detail: FeedbackTicket } => {
  const clock = clockOf(call)
  const chats = call.backend.database
    .all<ChatRow>('SELECT * FROM support_chats WHERE order_no = ? ORDER BY id', ticket.order_no)
    .map(({ role, content, files, created_at }) => ({
      role,
      content,
      files: withAddresses(call, JSON.parse(files) as StoredAttachment[]),
      created_at: clock.textOf(created_at),
    }))
  return { detail: { ...ticket, last_chat_at: clock.textOf(ticket.last_chat_at), chats } }
})
