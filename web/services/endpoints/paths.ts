/**
 * Gives the path '/electron/latest' one name that other modules can import.
 */
export const LATEST_VERSION_PATH = '/electron/latest'
