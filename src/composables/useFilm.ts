/*
 * Mirrors a video element's position, length and errors into refs, and passes speed, seeks and
 * retries back to whichever element `film` holds by then.
 */
import { onScopeDispose, type Ref, ref, watch } from 'vue'
import { onHide, onShow } from '@/platform/pages'

/** A film that only plays while somebody looks, and goes on at his return if it `mayPlay`. */
export function useFilm(film: Readonly<Ref<HTMLVideoElement | null | undefined>>, mayPlay = () => true) {
  const time = ref(0)
  const duration = ref(0)
  const rate = ref(1)
  const hasFailed = ref(false)

  watch(film, (video) => {
    if (!video) return
    video.ontimeupdate = () => {
      time.value = video.currentTime
    }
    video.ondurationchange = () => {
      // NaN before the metadata and Infinity for an endless stream both become 0.
      duration.value = Number.isFinite(video.duration) ? video.duration : 0
    }
    video.onerror = () => {
      hasFailed.value = true
    }
  })
  watch(rate, (wanted) => {
    if (film.value) film.value.playbackRate = wanted
  })

  // The promise rejects when the browser blocks autoplay or a pause cuts in; `hasFailed` stays
  // untouched.
  const play = () => film.value?.play().catch(() => {})
  // `readyState` is 0 until the metadata has loaded.
  onShow(() => void (film.value?.readyState && mayPlay() && play()))
  onHide(() => film.value?.pause())
  onScopeDispose(() => film.value?.pause())

  return {
    time,
    duration,
    rate,
    hasFailed,
    seek(seconds: number) {
      if (!film.value) return
      film.value.currentTime = seconds
      // Set at once, as `timeupdate` follows later.
      time.value = seconds
      void play()
    },
    again() {
      hasFailed.value = false
      // After an error, only a fresh load lets the element play again.
      film.value?.load()
      void play()
    },
  }
}
