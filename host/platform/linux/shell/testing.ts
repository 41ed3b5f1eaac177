/** What only a program started for tests offers: a driver for its pages, and hands for its native parts. */
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'
import System from 'system'
import type { Handlers } from '../link'
import type { ShellMessages } from '../protocol'
import type { ShownMessage, TestMessages } from '../testMessages'
import type { Windows } from './windows'

/** Lets a WebDriver control the pages. Must be called in the same turn in which the context was made. */
export function allowDriver(context: WebKit2.WebContext, firstView: () => WebKit2.WebView): void {
  context.set_automation_allowed(true)
  context.connect('automation-started', (_context, session) => {
    const application = new WebKit2.ApplicationInfo()
    application.set_name('kovra')
    application.set_version(1, 0, 0)
    session.set_application_info(application)
    session.connect('create-web-view', firstView)
  })
}

/** Answers the test's questions, and file dialogs in its place. */
export function testHandlers(
  windows: Windows,
  chooseFiles: Handlers<ShellMessages>['dialog.files'],
): Pick<Handlers<ShellMessages>, 'test' | 'dialog.files'> {
  const chosenFiles: string[][] = []
  const handlers: Handlers<TestMessages> = {
    windows: () => windows.list(),
    menu: (menu) => labels(menuItems(windows, menu)),
    'menu.choose': ({ menu, label }) => {
      const item = allItems(menuItems(windows, menu)).find((candidate) => candidate.label === label)
      if (!item) throw new Error(`no item "${label}" in:\n${labels(menuItems(windows, menu)).join('\n')}`)
      if (!item.sensitive) throw new Error(`"${label}" is disabled`)
      // As a click does: the menu is closed before anything else happens.
      ;(item.get_parent() as Gtk.MenuShell).activate_item(item, true)
      return null
    },
    messages: () => messageBoxes().map(readMessage),
    'message.answer': (button) => {
      const [front] = messageBoxes()
      if (!front) throw new Error('no message box')
      front.response(button)
      return null
    },
    'files.answer': (paths) => {
      chosenFiles.push(paths)
      return null
    },
    'garbage.collect': () => {
      System.gc()
      return null
    },
    'page.crash': ({ window }) => {
      windows.get(window).view.terminate_web_process()
      return null
    },
  }
  return {
    test: ({ name, payload }) => handlers[name as keyof TestMessages](payload as never),
    'dialog.files': (setup) => chosenFiles.shift() ?? chooseFiles(setup),
  }
}

function menuItems(windows: Windows, menu: TestMessages['menu']['payload']): Gtk.MenuItem[] {
  const bar = menu === 'popup' ? null : windows.get(menu.window).menuBar
  bar?.build()
  const shell = menu === 'popup' ? popUpMenu() : bar?.widget
  if (!shell) throw new Error(menu === 'popup' ? 'no menu is open' : 'the window has no menu')
  return shell.get_children() as Gtk.MenuItem[]
}

function popUpMenu(): Gtk.Menu | undefined {
  return Gtk.Window.list_toplevels()
    .filter((window) => window.visible)
    .map((window) => (window as Gtk.Window).get_child())
    .find((child): child is Gtk.Menu => child instanceof Gtk.Menu)
}

const itemsBelow = (item: Gtk.MenuItem) =>
  ((item.get_submenu() as Gtk.Menu | null)?.get_children() ?? []) as Gtk.MenuItem[]

const allItems = (items: Gtk.MenuItem[]): Gtk.MenuItem[] =>
  items.flatMap((item) => [item, ...allItems(itemsBelow(item))])

const labels = (items: Gtk.MenuItem[]): string[] =>
  items.flatMap((item) => [item.label || '-', ...labels(itemsBelow(item)).map((label) => ` ${label}`)])

const messageBoxes = () =>
  Gtk.Window.list_toplevels().flatMap((window: unknown) =>
    window instanceof Gtk.MessageDialog && window.visible ? [window] : [],
  )

function readMessage(dialog: Gtk.MessageDialog): ShownMessage {
  const buttons: string[] = []
  for (let index = 0; ; index++) {
    const button = dialog.get_widget_for_response(index) as Gtk.Button | null
    if (!button) break
    buttons.push(button.label)
  }
  return { title: dialog.title ?? '', message: dialog.text, detail: dialog.secondary_text ?? '', buttons }
}
