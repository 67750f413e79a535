import { useLayoutEffect, useRef } from 'preact/hooks'
import { VarnelReaderTranslationWaitText } from '../../../text/groups/reader/reader-text'
import { useText } from '../../../text/use-text'
import { SceneDrawing } from '../../../ui/drawings/scene-drawing'
import { ReaderActions, type ReaderActionsProps } from './reader-message'
import styles from './stage.module.css'

interface ReaderTranslationWaitStageProps extends ReaderActionsProps {
  readonly languageLabel: string
  /** Takes the place of the usual words below the headline. */
  readonly message?: string | null
}

/** Shown while the chapter is being translated. */
export function ReaderTranslationWaitStage({ languageLabel, message, ...actions }: ReaderTranslationWaitStageProps) {
  const text = useText(VarnelReaderTranslationWaitText)
  const language = languageLabel.trim()
  return (
    <div class={styles.wait} data-key="reader-translation-wait">
      <div class={styles.drawing}>
        <SceneDrawing name="moon" width={220} />
      </div>
      <div class={styles.words} role="status">
        {language && <p class={styles.eyebrow}>{text.editionEyebrow({ language })}</p>}
        <Headline text={text.waitingTitle({ language })} />
        <p class={styles.subtitle}>{message ?? text.waitingSubtitle}</p>
      </div>
      <ReaderActions {...actions} />
    </div>
  )
}

const headlineSizes = [22, 20, 18]

/** As large as two lines allow; the smallest size takes as many as it needs. */
function Headline({ text }: { readonly text: string }) {
  const line = useRef<HTMLParagraphElement>(null)
  useLayoutEffect(() => {
    const headline = line.current!
    for (const size of headlineSizes) {
      headline.style.setProperty('--size', `${size}`)
      if (headline.clientHeight < 2.5 * Number.parseFloat(getComputedStyle(headline).lineHeight)) break
    }
  }, [text])
  return (
    <p ref={line} class={styles.headline} data-key="reader-translation-wait-headline">
      {text}
    </p>
  )
}
