import { useRef } from 'preact/hooks'
import { openSignIn } from '../../../common/guest/guest-gate'
import { AuthLoginRedirect } from '../../../common/route-arguments/auth-login-redirect'
import { ReaderRouteArgs } from '../../../common/route-arguments/reader-route-args'
import { bookshelfSession } from '../../../common/shelf/bookshelf-session'
import { isGuest } from '../../../core/present-account'
import { find } from '../../../core/registry'
import { navigator } from '../../../navigation/navigator'
import { destination } from '../../../navigation/route'
import { VarnelReaderTrialEndText } from '../../../text/groups/reader/chapter-end-text'
import { VarnelCoinRechargePageText } from '../../../text/groups/wallet/coin-recharge-text'
import { useText } from '../../../text/use-text'
import { VarnelButton } from '../../../ui/controls/varnel-button'
import type { ReaderController } from '../../session/reader-controller'
import { ReaderCoinUnlock } from './coin-unlock'
import styles from './trial-end-overlay.module.css'

interface Props {
  readonly controller: ReaderController
}

/** Lies over the page where the reader may not read on, and offers what there is to do. */
export function ReaderTrialEndOverlay({ controller }: Props) {
  const { core, trial, coins } = controller
  const text = useText(VarnelReaderTrialEndText)
  const { locked } = useText(VarnelCoinRechargePageText)
  const touchedAt = useRef<Touch | null>(null)
  if (!core.barrier.value) return null
  const isForSale = coins.target.value !== null
  const isFinished = trial.isWholeWorkFinished.value
  // What is being paid for opens in a moment, and would take the reader away from where they had turned to.
  const goBack = trial.canReturn.value && !coins.isUnlocking.value ? trial.return : undefined
  // On a closed chapter there is no text below that a tap beside the buttons could mean.
  const turnAway = trial.isLockedLanding.value ? undefined : goBack
  const title = isForSale ? locked : isFinished ? text.fullWorkFinishedTitle : text.title
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the button below does the same.
    // biome-ignore lint/a11y/noStaticElementInteractions: the same.
    <div
      class={styles.overlay}
      data-key="reader-trial-end-overlay"
      onClick={(event) => event.target === event.currentTarget && turnAway?.()}
      onTouchStart={(event) => {
        touchedAt.current = event.touches[0] ?? null
      }}
      onTouchEnd={(event) => {
        const [from, to] = [touchedAt.current, event.changedTouches[0]]
        if (!from || !to) return
        const across = Math.abs(to.clientX - from.clientX)
        if (across > 40 && across > Math.abs(to.clientY - from.clientY)) turnAway?.()
      }}
    >
      <section class={styles.column} aria-label={title}>
        <h2 class={styles.title}>{title}</h2>
        {isForSale && <ReaderCoinUnlock coins={coins} />}
        {!isForSale && !isFinished && <WayOn controller={controller} />}
        {trial.canReturn.value && (
          <VarnelButton
            label={text.backToTrial}
            variant="plain"
            size="small"
            onPressed={goBack}
            data-key="reader-trial-end-back"
          />
        )}
      </section>
    </div>
  )
}

/** Nothing is for sale: a guest can sign in and read on there, others can keep the work. */
function WayOn({ controller }: Props) {
  const text = useText(VarnelReaderTrialEndText)
  const { core, trial } = controller
  if (isGuest()) {
    const signIn = () => {
      const nextAnchor = core.pages.chapters.peek().at(-1)?.item.nextAnchor ?? undefined
      const contentLocale = core.edition.peek().locale ?? undefined
      const target = new ReaderRouteArgs(core.workId, { nextAnchor, contentLocale })
      // Who comes back without an account finds the text.
      if (!trial.isLockedLanding.peek()) trial.return()
      // Who reads on does so in a new reader, and doesn't come back to this one.
      const onSignedIn = () => navigator.closePageOf(controller)
      openSignIn(new AuthLoginRedirect(destination('/reader', target), { onSignedIn }))
    }
    return (
      <>
        <p class={styles.subtitle}>{text.guestSubtitle}</p>
        <VarnelButton
          label={text.loginContinue}
          size="large"
          onPressed={signIn}
          data-key="reader-trial-end-login-continue"
        />
      </>
    )
  }
  const shelf = find(bookshelfSession)
  const isKept = core.work.value?.inBookshelf ?? false
  const isSaved = shelf.isInBookshelf(core.workId, isKept)
  return (
    <>
      <p class={styles.subtitle}>{text.paidUpcomingSubtitle}</p>
      <VarnelButton
        label={isSaved ? text.inShelf : text.addToShelf}
        size="large"
        onPressed={() => void shelf.toggle(core.workId, isKept)}
        data-key="reader-trial-end-bookshelf"
      />
    </>
  )
}
