/** Prints a web page into a PDF file, without a window and without a dialog. */
import Gio from 'gi://Gio'
import GLib from 'gi://GLib'
import Gtk from 'gi://Gtk?version=3.0'
import WebKit2 from 'gi://WebKit2?version=4.1'

/** The page is a print of what it holds itself: it runs nothing, and loads neither files nor addresses. */
const POLICY = "default-src 'none'; img-src data:; style-src 'unsafe-inline'"

const MARGIN_MM = 16
/** The page has 5 mm of its own beside its text, where numbers of lists stand. */
const SIDE_MARGIN_MM = 11

/** Nobody else holds them while they work. */
const working = new Set<object>()

export async function printPdf({ page, target }: { page: string; target: string }): Promise<void> {
  const view = new WebKit2.WebView({
    web_context: WebKit2.WebContext.new_ephemeral(),
    settings: new WebKit2.Settings({ enable_javascript: false, print_backgrounds: true }),
    default_content_security_policy: POLICY,
  })
  const operation = new WebKit2.PrintOperation({
    web_view: view,
    print_settings: settingsFor(target),
    page_setup: pageSetup(),
  })
  working.add(operation)
  try {
    await new Promise<void>((resolve, reject) => {
      view.connect('web-process-terminated', () => reject(new Error('The page was too large to print')))
      view.connect('load-changed', (_view, step) => {
        if (step === WebKit2.LoadEvent.FINISHED) operation.print()
      })
      // "finished" follows a failure too.
      operation.connect('failed', (_operation, error) =>
        reject(new Error(error.message ?? 'Printing failed')),
      )
      operation.connect('finished', () => resolve())
      view.load_bytes(Gio.File.new_for_path(page).load_bytes(null)[0], 'text/html', 'utf-8', 'about:blank')
    })
  } finally {
    working.delete(operation)
    view.destroy()
  }
}

function settingsFor(target: string): Gtk.PrintSettings {
  const settings = new Gtk.PrintSettings()
  // The printer goes by its name in the user's language.
  settings.set_printer(GLib.dgettext('gtk30', 'Print to File'))
  settings.set(Gtk.PRINT_SETTINGS_OUTPUT_FILE_FORMAT, 'pdf')
  settings.set(Gtk.PRINT_SETTINGS_OUTPUT_URI, Gio.File.new_for_path(target).get_uri())
  return settings
}

function pageSetup(): Gtk.PageSetup {
  const setup = new Gtk.PageSetup()
  setup.set_paper_size(Gtk.PaperSize.new(Gtk.PAPER_NAME_A4))
  setup.set_top_margin(MARGIN_MM, Gtk.Unit.MM)
  setup.set_bottom_margin(MARGIN_MM, Gtk.Unit.MM)
  setup.set_left_margin(SIDE_MARGIN_MM, Gtk.Unit.MM)
  setup.set_right_margin(SIDE_MARGIN_MM, Gtk.Unit.MM)
  return setup
}
