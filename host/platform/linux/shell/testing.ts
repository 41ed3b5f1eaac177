/** What only a program started for tests offers. */
import WebKit2 from 'gi://WebKit2?version=4.1'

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
