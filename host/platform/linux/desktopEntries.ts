/**
 * The files by which a Linux desktop knows the client: one starts it with the user's session, the other
 * names it as the program that opens `kovra:` links.
 */
import { execFile } from 'node:child_process'
import { existsSync } from 'node:fs'
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import pinWindowTexts from '@common/texts/pinWindow'
import { NAME_FOR_GNOME, NAME_OF_PINNED_MEMOS, OWN_NAME } from './ownNames'

/** The program and the arguments that start the client. */
export type StartCommand = readonly string[]

const userFolder = (variable: string, standard: string) => process.env[variable] || join(homedir(), standard)
const loginFile = () => join(userFolder('XDG_CONFIG_HOME', '.config'), 'autostart', `${OWN_NAME}.desktop`)
const applicationFile = (name: string) =>
  join(userFolder('XDG_DATA_HOME', '.local/share'), 'applications', `${name}.desktop`)

export const startsAtLogin = () => existsSync(loginFile())

export async function setStartsAtLogin(isOn: boolean, command: StartCommand): Promise<void> {
  if (isOn) await writeEntry(loginFile(), atLogin(command), [])
  else await rm(loginFile(), { force: true })
}

const atLogin = (command: StartCommand): StartCommand => [...command, '--open-at-login']

/** The client's folder, or Node.js, may have moved since the user asked for it. All else in the file is theirs. */
export async function renewLoginCommand(command: StartCommand): Promise<void> {
  if (!startsAtLogin()) return
  const text = await readFile(loginFile(), 'utf8')
  const renewed = text.replace(/^Exec=.*$/m, () => `Exec=${execLine(atLogin(command))}`)
  if (renewed !== text) await writeFile(loginFile(), renewed)
}

/**
 * Gives the client its place among the programs of the desktop, and makes it the one that opens `kovra:` links, of the
 * browser for instance.
 */
export async function openLinksWith(command: StartCommand, icon: string): Promise<void> {
  const file = applicationFile(OWN_NAME)
  const more = ['MimeType=x-scheme-handler/kovra;', `Icon=${icon}`, 'Categories=Office;']
  const isNew = await writeEntry(file, [...command, '%u'], more)
  if (!isNew) return
  // Without this tool the desktop learns of the file at the next login.
  await new Promise((resolve) => execFile('update-desktop-database', [dirname(file)], resolve))
}

/** With this GNOME asks its user whether the client may have its keys. The client has its place by the other file. */
export async function introduceToGnome(command: StartCommand, icon: string): Promise<void> {
  const unlisted = [`Icon=${icon}`, 'NoDisplay=true']
  await writeEntry(applicationFile(NAME_FOR_GNOME), command, unlisted)
  const { zh, en, 'zh-TW': taiwanese } = pinWindowTexts.texts.pinnedMemos
  const names = [`Name[en]=${en}`, `Name[zh_CN]=${zh}`, `Name[zh_TW]=${taiwanese}`]
  await writeEntry(applicationFile(NAME_OF_PINNED_MEMOS), command, [...unlisted, ...names])
}

/** Answers false when the file says so already. */
async function writeEntry(file: string, command: StartCommand, more: readonly string[]): Promise<boolean> {
  const lines = ['[Desktop Entry]', 'Type=Application', 'Name=kovra', `Exec=${execLine(command)}`, ...more]
  const text = `${lines.join('\n')}\n`
  if (existsSync(file) && (await readFile(file, 'utf8')) === text) return false
  await mkdir(dirname(file), { recursive: true })
  await writeFile(file, text)
  return true
}

/** Quoted twice: once as the command line wants it, once as the file does. */
export const execLine = (command: StartCommand) =>
  command
    .map((part) => {
      if (part === '%u' || /^[\w./=-]+$/.test(part)) return part
      const quoted = part.replace(/["`$\\]/g, '\\$&').replaceAll('%', '%%')
      return `"${quoted.replaceAll('\\', '\\\\')}"`
    })
    .join(' ')
