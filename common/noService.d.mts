export const NO_SERVICE: string
