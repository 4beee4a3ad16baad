/** What a tap on a question mark or a cut line shows in full; contents may be the server's HTML. */
export interface Note {
  title: string
  parts: { title?: string; content?: string }[]
}
