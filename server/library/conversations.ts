import { dataOf, namesIn } from './files'
import { chancesOf, idOf, pick } from './ids'
import { photoOf } from './media'
import { type Person, personOf } from './people'
import { daysAgo } from './times'

interface Line {
  readonly me?: boolean
  readonly text?: string
  /** The name of one in `pictures/`, sent in place of a text. */
  readonly picture?: string
}

/** By the file of the other person. */
type MessagesFile = Readonly<
  Record<
    string,
    {
      readonly request?: 'incoming' | 'outgoing'
      readonly unread?: number
      readonly days_ago: number
      /** How many lines they had exchanged before those. */
      readonly older?: number
      readonly lines: readonly Line[]
    }
  >
>

export interface Message {
  readonly id: string
  readonly seq: number
  readonly senderId: string
  readonly text: string | null
  readonly imageId: string | null
  readonly sentAt: string
  readonly clientId: string | null
}

/** What two people write to each other. */
export interface Conversation {
  readonly id: string
  readonly people: readonly [string, string]
  readonly messages: readonly Message[]
  /** How far each of them has read. */
  readonly read: Readonly<Record<string, number>>
}

export const conversationId = (one: string, other: string): string =>
  idOf('conversation', [one, other].sort().join('/'))

/** What two people have said of books over the months. */
function smallTalk(me: Person, other: Person, count: number): readonly Line[] {
  const chance = chancesOf(`${me.slug} and ${other.slug}`)
  return Array.from({ length: count }, () => {
    const isMe = chance() < 0.5
    const { remarks = [], replies = [] } = isMe ? me : other
    return { me: isMe, text: pick([...remarks, ...replies, '……'], chance) }
  })
}

/** What had been written before the server started. */
export const firstConversations = (): readonly Conversation[] =>
  namesIn('messages').flatMap((file) => {
    const me = personOf(file.replace('.yaml', ''))
    const written = dataOf<MessagesFile>('messages', file) ?? {}
    return Object.entries(written).flatMap(([slug, written]): readonly Conversation[] => {
      const { unread = 0, days_ago, older = 0 } = written
      const other = personOf(slug)
      if (!me || !other) return []
      const id = conversationId(me.id, other.id)
      const lines = [...smallTalk(me, other, older), ...written.lines]
      const messages = lines.map((line, index) => ({
        id: idOf('message', `${id}/${index}`),
        seq: index + 1,
        senderId: line.me ? me.id : other.id,
        text: line.text ?? null,
        imageId: line.picture ? photoOf(line.picture) : null,
        sentAt: daysAgo(days_ago + (lines.length - 1 - index) / 50),
        clientId: null,
      }))
      return [
        { id, people: [me.id, other.id], messages, read: { [me.id]: lines.length - unread, [other.id]: lines.length } },
      ]
    })
  })
