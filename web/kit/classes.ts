/** Classes as templates take them: a text, a record of flags, or a list of both. */
export type Classes = string | Record<string, unknown> | (string | Record<string, unknown>)[]
