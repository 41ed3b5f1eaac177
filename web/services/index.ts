/**
 * The services of the page that is open, under the names that every view uses. They are bound once,
 * when the page starts; tests make as many clients as they like and pass them by hand.
 */
export type * from './environment'
