import { requestPermission } from './media'

/** What a broadcast looks like: upright, sharp enough for small print, and light enough for a phone's network. */
const PICTURE = { width: { ideal: 1280 }, height: { ideal: 720 }, frameRate: { ideal: 15, max: 30 } }

async function open(name: 'camera' | 'microphone', wanted: MediaStreamConstraints): Promise<MediaStreamTrack> {
  if ((await requestPermission(name)) !== 1) throw new Error(`The ${name} was refused`)
  // Browsers hide both from pages without a secure address.
  const stream = await navigator.mediaDevices.getUserMedia(wanted)
  return stream.getTracks()[0]!
}

/** Asks the user if need be; fails when he refuses. Whoever opens it stops it. */
export const openMicrophone = () =>
  open('microphone', { audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true } })

export const openCamera = (front: boolean) =>
  open('camera', { video: { ...PICTURE, facingMode: front ? 'user' : 'environment' } })
