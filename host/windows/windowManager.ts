import { MainWindowController, type MainWindowNeeds } from './mainWindow'
import { TrayWindowController } from './quickNoteWindow'
import { WindowRegistry } from './windowRegistry'

/** Holds the controller of each kind of window. */
export class WindowManager {
  readonly registry: WindowRegistry
  readonly mainWindow: MainWindowController
  readonly trayWindow: TrayWindowController

  constructor(needs: MainWindowNeeds) {
    this.registry = new WindowRegistry(needs.store)
    this.mainWindow = new MainWindowController(needs)
    this.trayWindow = new TrayWindowController({ ...needs, mainWindow: this.mainWindow })
  }

  createAllWindows(): void {
    this.mainWindow.showLoaderWindow()
  }
}
