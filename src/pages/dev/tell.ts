import { type InjectionKey, inject } from 'vue'

/** Writes on the widgets page what a widget has told its host. */
export type Tell = (event: string, value?: unknown) => void
export const TELL: InjectionKey<Tell> = Symbol('tell')
export const useTell = (): Tell => inject(TELL)!
