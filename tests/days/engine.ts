/** What a day needs of the program that it is played in. Chromium and the client's own windows both give it. */
import type { Keyboard } from './day'

/** A page as its user has it. Places are in the page's own pixels. */
export interface UserPage {
  /** Runs a function in the page and answers what it answers, promises included. It knows nothing but its arguments. */
  run<Args extends readonly unknown[], Answer>(
    script: (...args: Args) => Answer,
    ...args: Args
  ): Promise<Awaited<Answer>>
  /** Presses real keys one after another, by the names that pages know: 'Control+Enter'. */
  press(...keys: string[]): Promise<void>
  /** Presses a real key for each letter. */
  type(text: string): Promise<void>
  /** Moves the pointer to a place of which the page hears. */
  point(x: number, y: number): Promise<void>
  /** Moves it while a button is held. */
  movePointer(x: number, y: number): Promise<void>
  pressMouse(): Promise<void>
  releaseMouse(): Promise<void>
  click(x: number, y: number): Promise<void>
  /** Turns the wheel, down the page when the way is positive. */
  turnWheel(pixels: number): Promise<void>
  /** Loads the page anew, with all that it kept. */
  reload(): Promise<void>
}

/** What only a desktop has. Whoever writes can go on writing afterwards. */
export interface Desktop {
  /** Carries the window away as those do who hold Alt for that. */
  moveWindow(): Promise<void>
  /** Presses a key together with Alt, and lets go of Alt first. */
  pressWithAlt(key: string): Promise<void>
  /** Writes a quick note while another program has the keys. */
  writeQuickNote(text: string): Promise<void>
  /** Leaves the window of a single memo for the main one. */
  comeHome(): Promise<void>
  /** Ends the process of the main page, as a crash does, and later the client itself. It is started again. */
  crash(): Promise<void>
}

/** One device of the user, with its pages. */
export interface Device {
  readonly desktop: Desktop | null
  /** The page in front. */
  readonly page: UserPage
  /**
   * Goes to the user's other page, and opens it first when there is none. On a desktop that is the window of a single
   * memo, by default the first one.
   */
  changePage(slug?: string): Promise<void>
  /** All errors that no code caught. */
  errors(): Promise<string[]>
  /** Makes the window with the page in front so large, in the page's own pixels. */
  resize(width: number, height: number): Promise<void>
  /** Closes all pages but one, and loads that anew, so high that nothing has to be scrolled into sight. */
  beginAnew(): Promise<void>
  close(): Promise<void>
}

/** Starts the devices of many days, one after the other. */
export interface Engine {
  /** A new device with the home page of a signed-in account. */
  openAs(email: string, keyboard: Keyboard): Promise<Device>
  close(): Promise<void>
}
