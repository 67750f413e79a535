/** Where somebody is reading. */
export interface ReadingPosition {
  readonly chapterId: string
  readonly locale: string
  /** How they came there. */
  readonly moveKind: 'jump' | 'page' | 'scroll'
  /** In characters from the start of the chapter. */
  readonly offset: number
  /** Whose reading it is. */
  readonly account: string
}

export interface ReadingSample {
  readonly isVisible: boolean
  /** Something has to be decided before reading can go on. */
  readonly isPaused?: boolean
  /** The reader has just done something. */
  readonly hasInteracted?: boolean
}

/** A stretch of reading, as the server is told of it. */
export interface ReadingSegment {
  readonly event_type: 'reading_segment'
  readonly event_id: string
  readonly work_id: string
  readonly chapter_id: string
  readonly locale: string
  readonly metadata: {
    readonly session_id: string
    readonly seq: number
    /** Since the session began. */
    readonly active_ms_total: number
    readonly anchor_start: number
    readonly anchor_end: number
    readonly navigation_kind: ReadingPosition['moveKind']
  }
}

interface SegmentReceiver {
  /** One after the other, in the order in which they were read. */
  readonly send: (event: ReadingSegment, account: string) => Promise<void>
  /** Told of every stretch of time that counts, in milliseconds. */
  readonly onActive: (chapterId: string, time: number) => void
}

const minute = 60_000
/** Whoever has touched nothing for so long may have fallen asleep over the book. */
const patience = minute
const sessionPause = 30 * minute
const longestStep = 2000
const reportedEvery = 15_000

/** What the server adds up by itself. */
const newSession = () => ({ id: crypto.randomUUID(), sequence: 0, activeTime: 0, sentTime: 0 })

/**
 * Measures how long somebody really reads, and where, from samples taken about once a second: only the time between two
 * samples counts in which they read. It is told in pieces of a quarter of a minute, or shorter when the reading stops.
 */
export class ReadingSegments {
  private session = newSession()
  private position: ReadingPosition | null = null
  private start = 0
  private navigationKind: ReadingPosition['moveKind'] = 'jump'
  private locale: string | null = null
  private sampledAt: number | null = null
  private interactedAt: number | null = null
  private activeAt: number | null = null
  private wasActive = false
  private isClosed = false
  private sending: Promise<void> = Promise.resolve()

  constructor(
    private readonly workId: string,
    private readonly receiver: SegmentReceiver,
  ) {}

  sample(
    position: ReadingPosition | null,
    { isVisible, isPaused = false, hasInteracted = false }: ReadingSample,
  ): void {
    if (this.isClosed) return
    const now = performance.now()
    if (this.activeAt !== null && now - this.activeAt >= sessionPause) {
      this.startSession()
      this.locale = this.activeAt = null
      this.wasActive = false
    }
    if (hasInteracted) this.interactedAt = now
    const isEngaged = this.interactedAt !== null && now - this.interactedAt <= patience
    const elapsed = this.sampledAt === null ? 0 : Math.min(Math.trunc(now - this.sampledAt), longestStep)
    const previous = this.position
    const isReading = isVisible && !isPaused && position !== null
    const isSomebodyElse = position !== null && previous !== null && position.account !== previous.account
    const isOtherText = position !== null && this.locale !== null && position.locale !== this.locale

    // The last step before a stop or before another text still belongs to what was read.
    const endsStretch = previous !== null && !isSomebodyElse && this.wasActive && (!isReading || isOtherText)
    if (endsStretch && isEngaged) {
      this.count(previous.chapterId, elapsed)
      this.activeAt = now
    }
    if (isSomebodyElse || isOtherText) this.startSession()
    else if (previous && previous.chapterId !== position?.chapterId) {
      this.flush()
      this.position = null
    }

    const isActive = isReading && isEngaged
    if (isActive) {
      if (this.wasActive && !endsStretch && !isSomebodyElse) this.count(position.chapterId, elapsed)
      this.activeAt = now
    }
    if (position) this.moveTo(position)
    const untold = this.session.activeTime - this.session.sentTime
    if (untold >= reportedEvery || !(isActive || isPaused)) this.flush()
    this.sampledAt = now
    this.wasActive = isActive
  }

  /** Somebody else has signed in. */
  startOver(): void {
    if (this.isClosed) return
    this.startSession()
    this.locale = this.sampledAt = this.interactedAt = this.activeAt = null
    this.wasActive = false
  }

  /** Ends when everything has been told. */
  close(): Promise<void> {
    if (!this.isClosed) this.flush()
    this.isClosed = true
    return this.sending
  }

  private count(chapterId: string, time: number) {
    if (time <= 0) return
    this.session.activeTime += time
    this.receiver.onActive(chapterId, time)
  }

  private startSession() {
    this.flush()
    this.session = newSession()
    this.position = null
  }

  private moveTo(position: ReadingPosition) {
    const { offset, moveKind } = position
    if (!this.position) {
      this.start = offset
      this.navigationKind = 'jump'
    } else if (offset !== this.position.offset) {
      this.navigationKind = offset < this.position.offset ? 'jump' : moveKind
      this.start = Math.min(this.start, offset)
    }
    this.position = position
    this.locale = position.locale
  }

  private flush() {
    const { position, session } = this
    if (!position || session.activeTime <= session.sentTime) return
    const event: ReadingSegment = {
      event_type: 'reading_segment',
      event_id: crypto.randomUUID(),
      work_id: this.workId,
      chapter_id: position.chapterId,
      locale: position.locale,
      metadata: {
        session_id: session.id,
        seq: ++session.sequence,
        active_ms_total: session.activeTime,
        anchor_start: this.start,
        anchor_end: position.offset,
        navigation_kind: this.navigationKind,
      },
    }
    this.sending = this.sending.then(() => this.receiver.send(event, position.account))
    session.sentTime = session.activeTime
    this.start = position.offset
    this.navigationKind = 'jump'
  }
}
