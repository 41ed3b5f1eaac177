/** Message boxes and file dialogs. They never block: the client goes on behind them. */
import type Gdk from 'gi://Gdk?version=3.0'
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'
import type { Handlers } from '../link'
import type { FileDialogSetup, MessageBoxSetup, ShellMessages } from '../protocol'

const KINDS = {
  info: Gtk.MessageType.INFO,
  warning: Gtk.MessageType.WARNING,
  error: Gtk.MessageType.ERROR,
  question: Gtk.MessageType.QUESTION,
}

const ACTIONS = {
  file: Gtk.FileChooserAction.OPEN,
  files: Gtk.FileChooserAction.OPEN,
  folder: Gtk.FileChooserAction.SELECT_FOLDER,
  save: Gtk.FileChooserAction.SAVE,
}

const titles: Partial<Record<FileDialogSetup['kind'], string>> = {}

export function dialogHandlers(
  parentOf: (id: number | null) => Gtk.Window | null,
  sharedKey: (event: Gdk.Event) => boolean,
) {
  return {
    'dialog.titles': (given) => void Object.assign(titles, given),
    'dialog.message': (box) => showMessage(box, parentOf(box.parent), sharedKey),
    'dialog.files': (setup) => chooseFiles(setup, parentOf(setup.parent)),
  } satisfies Partial<Handlers<ShellMessages>>
}

function showMessage(
  box: MessageBoxSetup,
  parent: Gtk.Window | null,
  sharedKey: (event: Gdk.Event) => boolean,
): Promise<{ button: number; isChecked: boolean }> {
  const dialog = new Gtk.MessageDialog({
    title: box.title ?? '',
    modal: parent !== null,
    message_type: KINDS[box.kind ?? 'info'],
    text: box.message,
    secondary_text: box.detail ?? '',
  })
  dialog.set_transient_for(parent)
  box.buttons.forEach((label, index) => dialog.add_button(label, index))
  dialog.set_default_response(box.defaultButton ?? 0)
  const check =
    box.checkbox && new Gtk.CheckButton({ label: box.checkbox.label, active: box.checkbox.isChecked })
  if (check) {
    ;(dialog.get_message_area() as Gtk.Box).add(check)
    check.show()
  }
  // Where the desktop doesn't hear the keys of a new note, what is typed after them would answer the question.
  dialog.connect('key-press-event', (_dialog, event: Gdk.Event) => sharedKey(event))
  return new Promise((resolve) => {
    dialog.connect('response', (_dialog, response) => {
      const closed = box.cancelButton ?? box.buttons.length - 1
      resolve({ button: response >= 0 ? response : closed, isChecked: check?.active ?? false })
      dialog.destroy()
    })
    dialog.show()
  })
}

/** A file dialog that nobody holds goes with the next garbage, and never answers. */
const shownFileDialogs = new Set<Gtk.FileChooserNative>()

function chooseFiles(setup: FileDialogSetup, parent: Gtk.Window | null): Promise<string[]> {
  // The native kind speaks the user's language and shows the places they know.
  const dialog = new Gtk.FileChooserNative({
    title: setup.title ?? titles[setup.kind] ?? '',
    modal: parent !== null,
    action: ACTIONS[setup.kind],
    select_multiple: setup.kind === 'files',
    do_overwrite_confirmation: true,
  })
  dialog.set_transient_for(parent)
  if (setup.button) dialog.set_accept_label(setup.button)
  if (setup.name) dialog.set_current_name(setup.name)
  // Left to itself it begins where the client was started: in the program's own folder.
  dialog.set_current_folder(setup.folder ?? GLib.get_home_dir())
  for (const { name, extensions } of setup.filters ?? []) {
    const filter = new Gtk.FileFilter()
    filter.set_name(name)
    for (const extension of extensions) filter.add_pattern(extension === '*' ? '*' : `*.${extension}`)
    dialog.add_filter(filter)
  }
  return new Promise((resolve) => {
    dialog.connect('response', (_dialog, response) => {
      resolve(response === Gtk.ResponseType.ACCEPT ? dialog.get_filenames() : [])
      shownFileDialogs.delete(dialog)
      dialog.destroy()
    })
    shownFileDialogs.add(dialog)
    dialog.show()
  })
}
