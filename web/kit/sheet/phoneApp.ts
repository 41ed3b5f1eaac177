/**
 * Whether the phone app shows this page in a frame of its own, with its own menus. It says so in the
 * page's address, before the "#" or behind it.
 */
export const isInPhoneApp = () => /[?&]hide_menu=1(?![^&#])/.test(location.href)

/** The address without a parameter, wherever that stands. */
export const withoutParameter = (address: string, name: string) =>
  address.replace(new RegExp(`([?&])${name}=[^&#]*(&|(?=#|$))`, 'g'), (_, before: string, after: string) =>
    after ? before : '',
  )
