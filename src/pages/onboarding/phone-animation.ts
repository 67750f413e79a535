import { reducedMotion } from '../../platform/motion-preference'
import { VarnelWebDeferredFonts, waitForLetters } from '../../ui/type/deferred-fonts'
import type { OnboardingLang } from './film-text'
import { glitchTime, paintGlitch } from './glitch'
import type { OnboardingPhone } from './onboarding-phone'
import { paintPhone, sansFace } from './phone-painter'

/** Points of the picture for a unit of the screen: enough for the finest displays on which it fills a phone. */
export const sharpness = 1.5
/** However long a frame took, the phone moves on by no more than this, in seconds. */
const longestStep = 0.05

/** Paints the phone whenever it has changed, frame by frame. Returns a function that ends it. */
export function animatePhone(canvas: HTMLCanvasElement, phone: OnboardingPhone): () => void {
  const pen = canvas.getContext('2d')
  if (!pen) return () => {}
  void loadLetters(phone)
  let [frame, last, sinceOff] = [0, performance.now(), 0]
  let lastPicture: HTMLCanvasElement | null = null
  const draw = (now: number) => {
    frame = requestAnimationFrame(draw)
    const seconds = Math.min(longestStep, Math.max(0, now - last) / 1000)
    last = now
    phone.advance(seconds)
    if (phone.isConfirmed.peek() && !phone.isOn.peek()) {
      if (reducedMotion.peek() || sinceOff >= glitchTime) return
      lastPicture ??= copyOf(canvas)
      sinceOff = Math.min(glitchTime, sinceOff + seconds)
      return paintGlitch(pen, lastPicture, sinceOff)
    }
    const clock = new Date().toTimeString().slice(0, 5)
    if (!phone.hasChanged(`${clock} ${VarnelWebDeferredFonts.stage}`)) return
    pen.setTransform(sharpness, 0, 0, sharpness, 0, 0)
    paintPhone(pen, phone, clock)
    pen.resetTransform()
  }
  frame = requestAnimationFrame(draw)
  return () => cancelAnimationFrame(frame)
}

/** Letters that are painted don't come by themselves as those of a page do. Korean ones come along for every device. */
async function loadLetters({ own, text }: OnboardingPhone): Promise<void> {
  const { ensureForLocaleTag } = VarnelWebDeferredFonts
  const wordsOf = ({ name, code }: OnboardingLang) => name + text.copyFor(code).next
  const loadSans = async () => {
    await import('@fontsource-variable/archivo/standard.css')
    await document.fonts.load(`900 70px ${sansFace}`, text.langs.map(wordsOf).join('') + own.prompt)
  }
  const korean = text.langs.filter(({ code }) => code === 'ko')
  await waitForLetters([
    loadSans(),
    ensureForLocaleTag(own.code, wordsOf(own) + own.prompt + own.hint),
    ...korean.map((lang) => ensureForLocaleTag(lang.code, wordsOf(lang))),
  ])
}

function copyOf(canvas: HTMLCanvasElement): HTMLCanvasElement {
  const copy = document.createElement('canvas')
  copy.width = canvas.width
  copy.height = canvas.height
  copy.getContext('2d')!.drawImage(canvas, 0, 0)
  return copy
}
