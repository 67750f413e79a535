import { openSignIn } from '../../../common/guest/guest-gate'
import { VarnelReaderAnnotationText } from '../../../text/groups/reader/annotation-text'
import { VarnelReaderExplainText } from '../../../text/groups/reader/explain-text'
import { useText } from '../../../text/use-text'
import { VarnelSkeleton } from '../../../ui/states/varnel-skeleton'
import { VarnelSkeletonGroup } from '../../../ui/states/varnel-skeleton-group'
import { VarnelTypographyLocale } from '../../../ui/type/typography-locale'
import type { ReaderExplainSession } from '../../session/explain/explain-session'
import styles from './term-explanation.module.css'

/** In the card of a term, for a guest who could ask about it with an account. */
export const ReaderTermSignIn = () => (
  <button type="button" class={styles.link} onClick={() => openSignIn()} data-key="reader-term-explain-login">
    {useText(VarnelReaderAnnotationText).termExplainLogin}
  </button>
)

/** What a term means, in its card. */
export function ReaderTermExplanation({ session }: { readonly session: ReaderExplainSession }) {
  const text = useText(VarnelReaderExplainText)
  const { termExplainSlow } = useText(VarnelReaderAnnotationText)
  const { phase = 'loading', canRetry, explanation } = session.shown.value ?? {}
  if (phase === 'loading') {
    return (
      <VarnelSkeletonGroup>
        <div class={styles.waiting} data-key="reader-term-explain-skeleton">
          <VarnelSkeleton height={10} />
          <VarnelSkeleton height={10} width="60%" />
        </div>
      </VarnelSkeletonGroup>
    )
  }
  if (phase === 'ready') {
    const { explainLocale, explanation: words } = explanation ?? {}
    return (
      <div class={styles.ready}>
        <p
          lang={explainLocale ?? undefined}
          dir={VarnelTypographyLocale.directionOfTag(explainLocale)}
          data-key="reader-term-explain-text"
        >
          {words}
        </p>
        <p class={styles.status}>{text.notice}</p>
      </div>
    )
  }
  const words = phase === 'slow' ? termExplainSlow : phase === 'contentChanged' ? text.contentChanged : text.unavailable
  return (
    <p class={styles.status} role="status">
      {words}{' '}
      {canRetry && (
        <button type="button" class={styles.link} onClick={session.retry} data-key="reader-term-explain-retry">
          {text.retry}
        </button>
      )}
    </p>
  )
}
