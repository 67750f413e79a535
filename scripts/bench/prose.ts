/** Prose of any length that reads like prose to a line breaker: the same at every run. */
export interface Prose {
  readonly tag: 'zh-Hans' | 'en' | 'fr'
  readonly words: readonly string[]
  readonly space: string
  readonly pauses: readonly string[]
  readonly stops: readonly string[]
  /** Characters of a paragraph, from and to. */
  readonly paragraph: readonly [number, number]
}

const split = (text: string) => text.split(' ')

export const chinese: Prose = {
  tag: 'zh-Hans',
  words: split(
    '我们 他们 船夫 渡口 江水 灯 雾 夜里 清晨 忽然 慢慢 记得 说起 那年 冬天 春天 镇上 茶馆 老人 孩子 信 钥匙 抽屉 窗前 雨声 石桥 远处 山影 一只 鸟 沉默 笑了 回头 看见 没有 知道 可是 因为 于是 仍然 已经 从前 以后 也许 什么 地方 时候 声音 颜色 影子 的 了 着 在 是 把 被 从 向 和 与 又 再 才 就 都 很 更 最',
  ),
  space: '',
  pauses: split('， ， ， 、 ；'),
  stops: split('。 。 。 ？ ！'),
  paragraph: [60, 220],
}

export const english: Prose = {
  tag: 'en',
  words: split(
    'the the the of of and and a a to to in in was was he she it they that which had with for on at by from not but so then when while before after again still only even river ferry lamp fog night morning winter letter window garden street bridge harbour mountain silence answer question stranger neighbour daughter captain remembered wondered whispered returned opened walked looked waited extraordinary conversation understanding',
  ),
  space: ' ',
  pauses: split(', , , ; :'),
  stops: split('. . . ? !'),
  paragraph: [200, 800],
}

export const french: Prose = {
  tag: 'fr',
  words: split(
    'le la les un une des de de du et et à à en dans sur pour par avec sans que qui où mais donc rivière passeur lampe brouillard lendemain printemps lettre fenêtre jardin silencieusement extraordinaire conversation compréhension appartement merveilleusement autrefois quelquefois souvenir traversait répondait attendait',
  ),
  space: ' ',
  pauses: split(', , , ;'),
  stops: split('. . . …'),
  paragraph: [200, 800],
}

/** Paragraphs of about so many characters together. */
export function proseParagraphs(prose: Prose, characters: number): readonly string[] {
  let seed = 7
  const below = (limit: number) => {
    seed = (seed * 16807) % 2147483647
    return seed % limit
  }
  const pick = (choices: readonly string[]) => choices[below(choices.length)]!
  const clause = () => Array.from({ length: 4 + below(9) }, () => pick(prose.words)).join(prose.space)
  const paragraph = () => {
    const length = prose.paragraph[0] + below(prose.paragraph[1] - prose.paragraph[0])
    let text = clause()
    while (text.length < length) text += pick(below(3) === 0 ? prose.stops : prose.pauses) + prose.space + clause()
    return text + prose.stops[0]
  }
  const paragraphs: string[] = []
  for (let length = 0; length < characters; length += paragraphs.at(-1)!.length) paragraphs.push(paragraph())
  return paragraphs
}
