import { getUrlQuery } from '@web/services/address/query'

/** Whether the phone app shows this page in a frame of its own, with its own title and menus. */
export const isInPhoneApp = () => getUrlQuery(location.href).hide_menu === '1'
