import type { InjectionKey, Ref } from 'vue'

/** Where the first page of a sheet says which element holds its title. */
export const sheetTitle: InjectionKey<Ref<string | undefined>> = Symbol('title of the sheet')
