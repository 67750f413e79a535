import { computed, effect, type ReadonlySignal, signal } from '@preact/signals'
import { find } from '../../core/registry'
import { hasLetter } from '../../platform/device-letters'
import { inSpareFrame } from '../../platform/spare-frames'
import { within } from '../../platform/within'
import { i18nService } from '../../text/i18n-service'
import { VarnelWebDeferredFonts } from './deferred-fonts'
import { type Face, type SerifFace, serifFaces } from './serif-faces'
import { VarnelTypographyLocale } from './typography-locale'

const current = signal(VarnelTypographyLocale.resolveTag('zh-Hans-CN'))
let isFollowed = false

/** A start that leads elsewhere than to the first tab may never have its first words. */
const patience = 3000

/** The value of `font-family`. The device's own serif comes last; "Latin stand-in" is declared in `typography.css`. */
const stack = (faces: readonly SerifFace[]) => {
  const standIn = faces[0] === 'VarnelSerifLatin' ? ['"Latin stand-in"'] : []
  return [...faces.map((it) => `"${serifFaces[it].family}"`), ...standIn, 'serif'].join(', ')
}

/** The serif families of the current language. */
const serifFamily = computed(() => stack(VarnelTypographyLocale.serifFaces(current.value)))

/** A letter of each script that an interface is written in. */
const scripts = [...'中가กاאहမកລa']

/**
 * Lends the interface letters that the device lacks. Phones lack none, and it stays null: as long as a face is named, each slice
 * of it that arrives lays out all texts anew.
 */
let lentFace: Face | null = null

function dress(page: HTMLElement) {
  const { locale, direction, lineHeightClass } = current.value
  page.lang = locale
  page.dir = direction
  page.dataset.lines = lineHeightClass
  const face = serifFaces[current.value.serifFamily]
  lentFace = hasLetter(scripts.find((letter) => face.letters.test(letter))!) ? null : face
  page.style.setProperty('--lent-face', lentFace && `"${lentFace.family}", system-ui`)
  page.style.setProperty('--serif-face', serifFamily.value)
}

/** Lets the page know the faces' names. What it then shows in them is fetched by the browser, slice by slice. */
function declareFaces(firstWords: Promise<unknown>) {
  const faces = VarnelTypographyLocale.serifFaces(current.value)
  const declare = (face: SerifFace) => serifFaces[face].declare().catch(() => {})
  void VarnelWebDeferredFonts.released.then(() => declare(faces[0]!))
  // The others are seldom needed. Each lays out every text in sight again, of which there are few at first.
  const letters = within(patience, firstWords).then(() => document.fonts.ready)
  void letters.then(() => inSpareFrame(() => faces.forEach(declare)))
}

/** The typography of the interface language, for the whole page. */
export const VarnelTypographyState = {
  get locale(): ReadonlySignal<VarnelTypographyLocale> {
    return current
  },

  get serifFamily(): ReadonlySignal<string> {
    return serifFamily
  },

  get lentFace(): Face | null {
    return lentFace
  },

  useTag(tag: string) {
    const wanted = VarnelTypographyLocale.resolveTag(tag)
    const { tag: knownTag, locale } = current.peek()
    if (wanted.tag !== knownTag || wanted.locale !== locale) current.value = wanted
  },

  /** Dresses the page for the interface language from now on. Start-up calls it when that language is loaded. */
  follow(firstWords: Promise<unknown> = Promise.resolve()) {
    if (isFollowed) return
    isFollowed = true
    effect(() => VarnelTypographyState.useTag(find(i18nService).localeTag.value))
    effect(() => dress(document.documentElement))
    effect(() => declareFaces(firstWords))
  },
}
