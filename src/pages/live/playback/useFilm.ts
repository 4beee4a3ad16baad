/*
 * Mirrors a video element's time, length and state in refs, and steers it through `rate`, `seek`
 * and `again`. It pauses when the page hides or the scope ends.
 */
import { onScopeDispose, type Ref, ref, watch } from 'vue'
import { onHide, onShow } from '@/platform/pages'

/** A film that only plays while somebody looks. */
export function useFilm(film: Readonly<Ref<HTMLVideoElement | null | undefined>>) {
  const time = ref(0)
  const duration = ref(0)
  const rate = ref(1)
  const state = ref<'waiting' | 'playing' | 'failed'>('waiting')

  watch(film, (video) => {
    if (!video) return
    video.ontimeupdate = () => {
      time.value = video.currentTime
    }
    video.ondurationchange = () => {
      // The length is NaN before it is known and Infinity for an endless stream; both become 0.
      duration.value = Number.isFinite(video.duration) ? video.duration : 0
    }
    video.onwaiting = () => {
      state.value = 'waiting'
    }
    video.onplaying = () => {
      state.value = 'playing'
    }
    video.onerror = () => {
      state.value = 'failed'
    }
  })
  watch(rate, (wanted) => {
    if (film.value) film.value.playbackRate = wanted
  })

  const play = () => film.value?.play().catch(() => {})
  // At `readyState` 0 nothing has loaded yet, so showing the page doesn't start the film.
  onShow(() => void (film.value?.readyState && play()))
  onHide(() => film.value?.pause())
  onScopeDispose(() => film.value?.pause())

  return {
    time,
    duration,
    rate,
    state,
    seek(seconds: number) {
      if (!film.value) return
      film.value.currentTime = seconds
      // Set at once, without waiting for the next `timeupdate`.
      time.value = seconds
      void play()
    },
    again() {
      state.value = 'waiting'
      // `load` resets the element, which makes another try possible after an error.
      film.value?.load()
      void play()
    },
  }
}
