import { PACK_CONFIG } from '@/config/app'

/** Opens the reveal of team cards. */
export const FILM = `${PACK_CONFIG.resourcePrefix}video/animation_open_card_video.mp4`

/** Brings it into the browser's cache. */
export const fetchFilm = () =>
  void Object.assign(document.createElement('video'), { preload: 'auto', muted: true, src: FILM })
