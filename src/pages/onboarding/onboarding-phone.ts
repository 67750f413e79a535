import { signal } from '@preact/signals'
import type { OnboardingFilmText, OnboardingLang } from './film-text'
import { easeInOut, LanguageWheel } from './language-wheel'

/** The painted screen is 720 units wide; everything on it is told in these units. */
export const screenUnits = { width: 720, height: (720 * 0.1458) / 0.0668 } as const

/** Where the rows of the wheel lie: on a drum, seen from the front. */
export const drum = { middle: 900, radius: 330, turn: 0.4, reach: 313.5 } as const

/** How long the words take to appear on the screen, and from when on, in seconds. */
const words = { delay: 0.15, duration: 0.6 } as const

/** What was touched on the screen: the button, a row of the wheel or nothing. */
type Hit = 'button' | number | null

/** The phone on the desk, on whose screen a new reader chooses a language. */
export class OnboardingPhone {
  readonly wheel
  /** What the phone itself speaks: its question stays in this language. */
  readonly own: OnboardingLang
  readonly isOn = signal(false)
  readonly isConfirmed = signal(false)
  /** How wide the screen is on the device, in pixels: the button must fit a finger. */
  shownWidth = 390
  private sinceOn = 0
  private sinceConfirmed = 0
  private drawn = ''

  constructor(
    readonly text: OnboardingFilmText,
    readonly systemTag: string,
  ) {
    this.wheel = new LanguageWheel(text.langs.length)
    this.own = text.langs[text.indexForSystem(systemTag)]!
  }

  get systemIndex(): number {
    return this.text.langs.indexOf(this.own)
  }

  get chosen(): OnboardingLang {
    return this.text.langs[this.wheel.selected.value]!
  }

  /** What the button says. */
  get buttonLabel(): string {
    const { name, code } = this.chosen
    return this.isConfirmed.value ? `✓  ${name}` : `${this.text.copyFor(code).next}  →`
  }

  /** How far the words have appeared, from 0 to 1. */
  get clarity(): number {
    return easeInOut(Math.min(1, Math.max(0, (this.sinceOn - words.delay) / words.duration)))
  }

  /** How deep the button is pressed, from 0 to 1. */
  get press(): number {
    return this.isConfirmed.peek() ? Math.max(0, 1 - 4 * this.sinceConfirmed) : 0
  }

  get button() {
    const height = (44 * screenUnits.width) / this.shownWidth
    return { x: 60, y: 1393 - height / 2, width: 600, height }
  }

  turnOn({ atOnce = false } = {}): void {
    this.isOn.value = true
    this.sinceOn = atOnce ? words.delay + words.duration : 0
  }

  advance(seconds: number): void {
    this.wheel.advance(seconds)
    if (this.isOn.peek()) this.sinceOn += seconds
    if (this.isConfirmed.peek()) this.sinceConfirmed += seconds
  }

  /** Whether it looks different than when it was last asked. */
  hasChanged(clock: string): boolean {
    const look = [this.wheel.position, this.clarity, this.press, this.buttonLabel, this.shownWidth, clock].join(' ')
    const isNew = look !== this.drawn
    this.drawn = look
    return isNew
  }

  hit(x: number, y: number): Hit {
    const { button } = this
    const isOnButton = x >= button.x && x < button.x + button.width && y >= button.y && y < button.y + button.height
    if (isOnButton) return 'button'
    const away = y - drum.middle
    if (Math.abs(away) >= drum.reach) return null
    return this.wheel.nearest(this.wheel.position + Math.asin(away / drum.radius) / drum.turn)
  }
}
