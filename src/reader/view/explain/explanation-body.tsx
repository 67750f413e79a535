import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { useText } from '../../../text/use-text'
import { VarnelPageState } from '../../../ui/states/varnel-page-state'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import type { ReaderExplainSession } from '../../session/explain/explain-session'
import styles from '../sheets/reader-sheet.module.css'

interface ExplanationBodyProps {
  readonly session: ReaderExplainSession
  readonly onReload: () => void
}

/** The explanation, or why there is none. */
export function ExplanationBody({ session, onReload }: ExplanationBodyProps) {
  const text = useText(VarnelReaderExplainText)
  // Nothing is left where the reader has lost the text, or their account, meanwhile.
  const { phase = 'unavailable', canRetry, explanation } = session.shown.value ?? {}
  const message = (words: string) => (
    <p class={styles.message} role="status" data-key="reader-explain-message">
      {words}
    </p>
  )
  switch (phase) {
    case 'loading':
      return (
        <VarnelSkeletonGroup>
          <div class={styles.waiting} data-key="reader-explain-skeleton">
            {['100%', '100%', '100%', '60%'].map((width, line) => (
              <VarnelSkeleton key={line} height={10} width={width} />
            ))}
          </div>
        </VarnelSkeletonGroup>
      )
    case 'ready': {
      const { explainLocale, explanation: words } = explanation ?? {}
      return (
        <p
          class={styles.text}
          lang={explainLocale ?? undefined}
          dir={VarnelTypographyLocale.directionOfTag(explainLocale)}
          data-key="reader-explain-text"
        >
          {words}
        </p>
      )
    }
    case 'slow':
      return message(text.slow)
    case 'dailyLimit':
      return message(text.dailyLimit(session.quota.value?.dailyFreeUses ?? 10))
    case 'unavailable':
      if (!canRetry) return message(text.unavailable)
      return (
        <VarnelPageState
          compact
          title={text.unavailable}
          action={{ label: text.retry, onPress: session.retry, 'data-key': 'reader-explain-retry' }}
        />
      )
    case 'contentChanged':
      return (
        <VarnelPageState
          compact
          title={text.contentChanged}
          action={{ label: text.reloadChapter, onPress: onReload, 'data-key': 'reader-explain-reload' }}
        />
      )
  }
}
