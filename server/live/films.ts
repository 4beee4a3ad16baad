import { readFile } from 'node:fs/promises'
import { sendFilm } from '../films.ts'
import { site } from '../site.ts'

/** What stands for every recording and for the lives without a camera: somebody opens a box. The address is signed, as real ones are. */
export const FILM = '/media/live/opening.webm?sign=lumivex&t=1'

const film = () => readFile(new URL('../media/live.webm', import.meta.url))
site.get('/media/live/opening.webm', async (context) => sendFilm(context, await film(), 'video/webm'))
