import { isJsonObject, jsonMap } from '../../core/json'
import { type Field, type ModelOf, model } from '../../core/model'
import { parseStoredJson } from '../../core/storage/stored-json'
import { Failure } from '../../platform/failure'

class FilmTextFailure extends Failure {}

const required =
  (key: string): Field<string> =>
  ({ [key]: value }) => {
    if (typeof value !== 'string') throw new FilmTextFailure(`${key} is missing`)
    return value
  }

/** A language that a new reader can choose. */
const OnboardingLang = model(
  {
    code: required('code'),
    /** Its own name for itself. */
    name: required('name'),
    script: required('script'),
    prompt: required('prompt'),
    hint: required('hint'),
  },
  { latin: ({ script }) => script === 'latin' },
)
export interface OnboardingLang extends ModelOf<typeof OnboardingLang> {}

const OnboardingCopy = model({
  next: required('next'),
  prefsTitle: required('prefsTitle'),
  done: required('done'),
  /** Goes before how many interests are chosen; `{n}` in it stands for their number. */
  selected: required('selected'),
})
export interface OnboardingCopy extends ModelOf<typeof OnboardingCopy> {}

const commonCode = 'en'

/** The words of the first minutes, in languages of which the interface itself speaks only a few. */
export class OnboardingFilmText {
  private constructor(
    readonly langs: readonly OnboardingLang[],
    private readonly copy: ReadonlyMap<string, OnboardingCopy>,
  ) {}

  static parse(text: string): OnboardingFilmText {
    const { langs, copy } = jsonMap(parseStoredJson(text))
    if (!Array.isArray(langs) || langs.length === 0 || !isJsonObject(copy)) throw new FilmTextFailure('Not a film text')
    const copies = Object.entries(copy).map(([code, words]) => [code, OnboardingCopy(jsonMap(words))] as const)
    return new OnboardingFilmText(
      langs.map((lang) => OnboardingLang(jsonMap(lang))),
      new Map(copies),
    )
  }

  /** The place of the language that a device speaks. */
  indexForSystem(tag: string): number {
    const lower = tag.toLowerCase()
    const place = (code: string) => this.langs.findIndex((lang) => lang.code === code)
    if (lower.startsWith('zh')) return Math.max(0, place(/hant|-tw|-hk|-mo/.test(lower) ? 'zh-Hant' : 'zh-Hans'))
    const own = place(lower.split(/[-_]/)[0]!)
    return own >= 0 ? own : Math.max(0, place(commonCode))
  }

  copyFor(code: string): OnboardingCopy {
    return this.copy.get(code) ?? this.copy.get(commonCode)!
  }
}
